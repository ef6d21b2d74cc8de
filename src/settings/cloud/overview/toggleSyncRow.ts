import type { SyncCategory } from '../../../../common/types/sync/syncService';
import { askChannel, invokeChannel } from '../../../api/bridge';
import { dataOf } from '../../../api/requireData';
import type { ProviderId, SyncCategoryRow } from './syncRows';

/** "not-set-up": the service can't be switched on before the user has been to its page. */
type Outcome = 'not-set-up' | undefined;

const SWITCHES: Readonly<Record<ProviderId, (isOn: boolean, category: SyncCategory) => Promise<Outcome>>> = {
  nutcloud: switchWebDav,
  'google-calendar': switchGoogle,
  caldav: switchCalDav,
};

/** Switches a kind of data on or off. The todos travel with one service only, so the others go off first. */
export async function toggleSyncRow({
  category,
  selectedProvider,
  enabled,
}: SyncCategoryRow): Promise<Outcome> {
  if (!enabled && category === 'todos') await switchOffOtherWays(selectedProvider);
  return SWITCHES[selectedProvider](!enabled, category);
}

/** Before the todos go one way: what travels two ways comes back as new todos, again and again. */
export async function switchOffOtherWays(way: ProviderId): Promise<void> {
  const others = Object.entries(SWITCHES).filter(([provider]) => provider !== way);
  await Promise.all(others.map(([, switchTo]) => switchTo(false, 'todos')));
}

export async function isCalendarOn(): Promise<boolean> {
  const google = dataOf(await askChannel('google-calendar:get-config'));
  return Boolean(google?.enabled || dataOf(await askChannel('caldav:get-config'))?.enabled);
}

async function switchWebDav(isOn: boolean, category: SyncCategory): Promise<Outcome> {
  const { sync } = appBridge;
  if (isOn && !(await sync.getStatus()).v3.config.username) return 'not-set-up';
  await (isOn ? sync.enableCategory(category) : sync.disableCategory(category));
}

async function switchGoogle(enabled: boolean): Promise<Outcome> {
  const config = dataOf(await askChannel('google-calendar:get-config'));
  if (!config) return void console.error('获取 Google Calendar 配置失败');
  if (enabled && !(config.connected && config.calendarId)) return 'not-set-up';
  if (!enabled && !config.enabled) return;
  await invokeChannel('google-calendar:save-config', { ...config, enabled });
}

async function switchCalDav(enabled: boolean): Promise<Outcome> {
  const config = dataOf(await askChannel('caldav:get-config'));
  if (!config) return void console.error('获取 CalDAV 配置失败');
  // Addresses that came with the synchronised settings have no password yet: the user is to see them first.
  const isComplete = config.serverUrl && config.username && config.password && config.calendarUrl;
  if (enabled && !isComplete) return 'not-set-up';
  if (!enabled && !config.enabled) return;
  await invokeChannel('caldav:save-config', { ...config, enabled });
}
