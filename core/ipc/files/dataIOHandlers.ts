import type { VaultImportResult } from '../../../common/types/files/obsidian';
import type { ResultEnvelope } from '../../../common/types/result';
import { attempt, attemptData } from '../../services/attempt';
import type { ServiceTable } from '../../services/serviceTable';
import type { DataImportService } from '../../services/transfer/DataImportService';
import { getShell } from '../../shell';
import { requireService } from '../failures';
import {
  createPassthroughEntries,
  createTryCatchHandler,
  type PassthroughTable,
  registerIpcHandlers,
} from '../helpers';

const DATA_PASSTHROUGH: PassthroughTable<DataImportService> = {
  'data:export-notes': 'exportNotes',
  'data:export-settings': 'exportSettings',
  'data:import-notes': 'importNotes',
  'data:import-settings': 'importSettings',
  'data:import-folder': 'importFolder',
  'data:get-supported-formats': 'getSupportedFormats',
  'data:get-stats': 'getStats',
  'data:select-file': 'selectFile',
};

/** Notes and settings to and from files, and Obsidian vaults. */
export function registerDataIOHandlers(services: ServiceTable): void {
  const { channels } = getShell();
  registerIpcHandlers(createPassthroughEntries(() => services.dataImportService, DATA_PASSTHROUGH));
  const importVault = createTryCatchHandler(
    services,
    'dataImportService',
    'importObsidianVault',
    '导入 Obsidian vault 失败',
  );
  channels.handle('data:import-obsidian-vault', async (...request) =>
    leaveOutTexts(await importVault(...request)),
  );
  channels.handle(
    'data:export-to-obsidian',
    createTryCatchHandler(services, 'dataImportService', 'exportToObsidian', '导出到 Obsidian 失败'),
  );
  registerConfigs(services);
}

/** The pages know each new note already, and packing all texts of a large vault at once would hold up every window. */
function leaveOutTexts(answer: ResultEnvelope<VaultImportResult>): ResultEnvelope<VaultImportResult> {
  if (!answer.success || !answer.data) return answer;
  const results = answer.data.results.map((file) =>
    file.success ? { ...file, data: { ...file.data, content: undefined } } : file,
  );
  return { ...answer, data: { ...answer.data, results } };
}

/** The settings with which vaults are read and written. */
function registerConfigs(services: ServiceTable): void {
  const { channels } = getShell();
  const transfer = () => requireService(services.dataImportService);

  channels.handle('data:get-importer-config', (_sender, name) =>
    attemptData('获取导入器配置', () => transfer().getImporterConfig(name)),
  );
  channels.handle('data:update-importer-config', (_sender, update) =>
    attempt('更新导入器配置', () => {
      const isKnown = transfer().updateImporterConfig(update.importerName, update.config);
      return { success: isKnown, data: isKnown };
    }),
  );
  channels.handle('data:get-exporter-config', (_sender, name) =>
    attemptData('获取导出器配置', () => transfer().getExporterConfig(name)),
  );
  channels.handle('data:update-exporter-config', (_sender, update) =>
    attempt('更新导出器配置', () => {
      const isKnown = transfer().updateExporterConfig(update.exporterName, update.config);
      return { success: isKnown, data: isKnown };
    }),
  );
  channels.handle('data:get-available-importers-exporters', () =>
    attemptData('获取可用导入导出器', () => transfer().getAvailableImportersAndExporters()),
  );
}
