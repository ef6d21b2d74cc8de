import { MEMORY_USER_ID } from '../../../common/memoryUser';
import { getInstance as getLogger } from '../../services/LoggerService';
import { HistoricalDataMigrationService } from '../../services/memory/HistoricalDataMigrationService';
import { Mem0Service } from '../../services/memory/Mem0Service';
import type { ServiceTable } from '../../services/serviceTable';
import { createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';

const WINDOW_WAIT_MS = 5000;

/** Opens nothing and fetches nothing: that is for `startMemory`. */
export function wireMemory({ services, shell }: Core): void {
  const { dbManager, aiService } = services;
  if (!dbManager) return;
  const db = dbManager.getDatabase();
  const memory = new Mem0Service(db.name, shell.program.getPath('userData'), {
    autoReindex: true,
    downloadBaseModel: true,
    openConnection: () => dbManager.openConnection(),
  });
  const indexer = new HistoricalDataMigrationService(memory, aiService, db);
  const broadcast = createBroadcast(shell);
  let wasReady = false;
  memory.on('status', (status) => {
    broadcast('mem0:status-changed', status);
    // However it got ready: also a switch of the model mends a failed start.
    if (wasReady || status.state !== 'ready') return;
    wasReady = true;
    indexer.startAutoMigration(MEMORY_USER_ID);
  });
  services.mem0Service = memory;
  services.migrationService = indexer;
}

/** The first start is a download, so the proxy comes before it. So does the window, which waits for nothing here. */
export async function startMemory({ services, mainWindow, shell }: Core): Promise<void> {
  await new Promise<void>((resolve) => {
    mainWindow.current?.once('show', resolve);
    setTimeout(resolve, WINDOW_WAIT_MS).unref();
  });
  try {
    const answer = await services.mem0Service?.initialize();
    // A start that the quit has cut short is no failure.
    if (!answer || shell.program.isQuiting) return;
    if (answer.success) getLogger().info('Main', 'Mem0 service initialized');
    else getLogger().warn('Main', `Mem0 service initialization failed: ${answer.error}`);
  } catch (error) {
    getLogger().error('Main', 'Mem0 service error', error);
  }
}

export async function stopMemory({ mem0Service, migrationService }: ServiceTable): Promise<void> {
  migrationService?.close();
  await mem0Service?.close();
}
