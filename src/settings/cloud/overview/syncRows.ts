import type { SyncCategory, SyncServiceStatus } from '../../../../common/types/sync/syncService';
import { ImagesIcon, NotesIcon, WidgetsIcon } from '../../../icons/cloudIcons';
import { AttachIcon } from '../../../icons/composerIcons';
import type { AppIcon } from '../../../icons/createAppIcon';
import { SECTION_ICONS } from '../../sectionIcons';
import { DEFAULT_WEBDAV_URL, providerLabel } from '../webDavProvider';
import type { SyncBackends } from './syncBackends';

/** A service that carries data, and the page on which it is set up. "nutcloud" is any WebDAV server. */
export type ProviderId = 'nutcloud' | 'google-calendar' | 'caldav';

/** How one kind of data stands with the service that is chosen for it. */
interface ProviderState {
  /** It takes part now. */
  readonly enabled: boolean;
  /**
   * For WebDAV this is the account as a whole, while enabled is about the one category. Calendars
   * always say true here, so their rows are never locked.
   */
  readonly serviceEnabled: boolean;
  readonly accountConfigured: boolean;
  /** Only Google tells it. */
  readonly connected?: boolean;
  readonly status: SyncServiceStatus['status'];
  readonly lastSync?: number | string | null;
  readonly error?: string | null;
}

export interface SyncCategoryRow extends ProviderState {
  readonly category: SyncCategory;
  readonly name: string;
  readonly icon: AppIcon;
  readonly selectedProvider: ProviderId;
  readonly availableProviders: readonly { readonly id: ProviderId; readonly name: string }[];
  /**
   * True while the service is off, except when no category is left: an account paused with notes
   * listed is locked, one with an empty list is not. Before loading, the list is undefined, which
   * is not 0, so WebDAV rows are locked.
   */
  readonly controlDisabled: boolean;
}

const CATEGORIES = [
  { category: 'notes', name: '笔记', icon: NotesIcon },
  { category: 'images', name: '图片', icon: ImagesIcon },
  { category: 'attachments', name: '附件', icon: AttachIcon },
  { category: 'settings', name: '设置项', icon: SECTION_ICONS.general },
  { category: 'widgets', name: '组件与组件数据', icon: WidgetsIcon },
  { category: 'todos', name: '待办', icon: SECTION_ICONS.todo },
] as const;

const CALENDAR_PROVIDERS = [
  { id: 'google-calendar', name: 'Google Calendar' },
  { id: 'caldav', name: 'CalDAV' },
] as const;

export function buildSyncRows(backends: SyncBackends, todoProvider: ProviderId): SyncCategoryRow[] {
  // An unset address falls back to the default one, so the rows have a service name in any case.
  const name = providerLabel(backends.nutcloud?.config.baseUrl || DEFAULT_WEBDAV_URL);
  const webDav = { id: 'nutcloud', name } as const;
  // It went off with the last kind of data, and comes on again with the next.
  const carriesNothing = backends.nutcloud?.config.syncCategories.length === 0;
  return CATEGORIES.map((entry) => {
    const hasChoice = entry.category === 'todos';
    const selectedProvider = hasChoice ? todoProvider : 'nutcloud';
    const state = readState(backends, selectedProvider, entry.category);
    const availableProviders = hasChoice ? [webDav, ...CALENDAR_PROVIDERS] : [webDav];
    return {
      ...entry,
      ...state,
      selectedProvider,
      availableProviders,
      controlDisabled: !state.serviceEnabled && !carriesNothing,
    };
  });
}

/** The service that carries the todos now. */
export function deriveTodoProvider({ nutcloud, googleCal, caldav, caldavStatus }: SyncBackends): ProviderId {
  if (nutcloud?.enabled && nutcloud.config.syncCategories.includes('todos')) return 'nutcloud';
  if (googleCal?.enabled) return 'google-calendar';
  // Either the config or the status is enough, since one of them may be missing. With nothing
  // enabled the choice falls to WebDAV.
  return caldav?.enabled || caldavStatus?.enabled ? 'caldav' : 'nutcloud';
}

export function selectedProviderName({ availableProviders, selectedProvider }: SyncCategoryRow): string {
  return availableProviders.find(({ id }) => id === selectedProvider)?.name ?? 'WebDAV';
}

export function isUnconfigured(row: SyncCategoryRow): boolean {
  // A calendar row counts as set up once it is connected or enabled. CalDAV never tells connected,
  // so there enabled alone decides.
  return row.selectedProvider === 'nutcloud' ? !row.accountConfigured : !row.connected && !row.enabled;
}

function readState(backends: SyncBackends, provider: ProviderId, category: SyncCategory): ProviderState {
  const { nutcloud, googleCal, googleCalStatus, caldav, caldavStatus } = backends;
  if (provider === 'nutcloud') {
    return {
      enabled: Boolean(nutcloud?.enabled && nutcloud.config.syncCategories.includes(category)),
      serviceEnabled: Boolean(nutcloud?.enabled),
      accountConfigured: Boolean(nutcloud?.accountConfigured),
      status: nutcloud?.status ?? 'idle',
      lastSync: nutcloud?.lastSyncTime,
      error: nutcloud?.lastError,
    };
  }
  const isGoogle = provider === 'google-calendar';
  // Both calendars have the same shape from here on. Either part may be undefined, and the row
  // then reads as off and idle.
  const [config, status] = isGoogle ? [googleCal, googleCalStatus] : [caldav, caldavStatus];
  return {
    // Its switch may have come with the settings of another computer. It waits while WebDAV carries the todos here.
    enabled: Boolean(config?.enabled || status?.enabled) && deriveTodoProvider(backends) !== 'nutcloud',
    serviceEnabled: true,
    accountConfigured: true,
    connected: isGoogle ? Boolean(googleCal?.connected) : undefined,
    status: status?.syncing ? 'syncing' : 'idle',
    lastSync: status?.lastSync,
    error: status?.error,
  };
}
