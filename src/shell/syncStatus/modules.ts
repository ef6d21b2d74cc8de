import type { SyncServiceStatus } from '../../../common/types/sync/syncService';
import { translate } from '../../i18n/translate';

const MODULE_NAMES = ['notes', 'images', 'attachments', 'settings', 'todos'] as const;
type ModuleName = (typeof MODULE_NAMES)[number];

export type CalendarProvider = 'google-calendar' | 'caldav';
/** "nutcloud" is the WebDAV folder. Only todos can go another way. */
type Provider = 'nutcloud' | CalendarProvider;

/** One kind of data that is being synchronised. */
export interface SyncModuleStatus {
  readonly name: ModuleName;
  readonly provider: Provider;
  readonly syncing: boolean;
  readonly lastSync: Date | null;
  readonly error: string | null;
}

/** Those that are switched on, in the order in which they are shown. */
export type SyncModules = readonly SyncModuleStatus[];

export type OverallStatus = 'disabled' | 'syncing' | 'error' | 'warning' | 'success';

export function readFolderModules(folder: SyncServiceStatus): SyncModules {
  // Off with an error is not the user's choice: the server could not be reached at the start.
  if (!folder.enabled && folder.status !== 'error') return [];
  return MODULE_NAMES.filter((name) => folder.config.syncCategories.includes(name)).map((name) => ({
    name,
    provider: 'nutcloud',
    syncing: folder.status === 'syncing',
    lastSync: folder.lastSyncTime ? new Date(folder.lastSyncTime) : null,
    error: folder.lastError,
  }));
}

export function overallSyncStatus(modules: SyncModules): OverallStatus {
  if (modules.length === 0) return 'disabled';
  if (modules.some(({ syncing }) => syncing)) return 'syncing';
  if (modules.every(({ error }) => error)) return 'error';
  return modules.some(({ error }) => error) ? 'warning' : 'success';
}

export function moduleState({ syncing, error }: SyncModuleStatus): 'syncing' | 'error' | 'ready' {
  if (syncing) return 'syncing';
  return error ? 'error' : 'ready';
}

export function syncStatusSummary(modules: SyncModules): string {
  if (modules.length === 0) return translate('cloudSync.syncNotEnabled');
  if (overallSyncStatus(modules) === 'success') return translate('cloudSync.allReady');
  return modules
    .map(
      (module) =>
        `${translate(`cloudSync.${module.name}`)}: ${translate(`cloudSync.${moduleState(module)}`)}`,
    )
    .join(' | ');
}
