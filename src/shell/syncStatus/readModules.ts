import { invokeChannel, requireBridge } from '../../api/bridge';
import { readFolderModules, type SyncModuleStatus, type SyncModules } from './modules';

/** Asks the core. Todos that go through the folder hide a calendar. */
export async function readModules(): Promise<SyncModules> {
  const modules = readFolderModules((await requireBridge().sync.getStatus()).v3);
  if (modules.some(({ name }) => name === 'todos')) return modules;
  const todos = await readCalendarTodos();
  return todos ? [...modules, todos] : modules;
}

async function readCalendarTodos(): Promise<SyncModuleStatus | undefined> {
  for (const provider of ['google-calendar', 'caldav'] as const) {
    // A calendar that cannot tell how it stands counts as off.
    const status = await invokeChannel(`${provider}:get-status`).catch(() => undefined);
    if (!status?.enabled) continue;
    return {
      name: 'todos',
      provider,
      syncing: status.syncing,
      lastSync: status.lastSync ? new Date(status.lastSync) : null,
      error: status.error,
    };
  }
  return undefined;
}
