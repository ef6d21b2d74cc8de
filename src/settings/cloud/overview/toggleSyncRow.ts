import type { SyncCategory } from '../../../../common/types/sync/syncService';
import type { CalDAVConfig, GoogleCalendarConfig } from '../../../../common/types/todos/calendar';
import { askChannel, invokeChannel } from '../../../api/bridge';
import { dataOf } from '../../../api/requireData';
import { notifyInfo } from '../../../ui/notify/notify';
import { readStored, writeStored } from '../../../utils/pageStorage';
import type { ProviderId, SyncCategoryRow } from './syncRows';

/**
 * "not-set-up": the service can't be switched on before the user has been to its page. "by-webdav": the todos have returned there
 * from a calendar.
 */
type Outcome = 'not-set-up' | 'by-webdav' | undefined;

/**
 * `makeWay` comes once nothing is missing and the calendar has answered: who only looks at a service, or has an account there
 * that no longer works, keeps the way that they have.
 */
type Switch = (isOn: boolean, category: SyncCategory, makeWay?: () => Promise<void>) => Promise<Outcome>;

/** Whether a calendar has taken the todos from there. */
const BY_WEBDAV = 'Zezar-todos-by-webdav';

const SWITCHES: Readonly<Record<ProviderId, Switch>> = {
  nutcloud: switchWebDav,
  'google-calendar': switchGoogle,
  caldav: switchCalDav,
};

/** Switches a kind of data on or off. The todos travel with one service only, so the others go off first. */
export async function toggleSyncRow(row: SyncCategoryRow): Promise<Outcome> {
  const { category, selectedProvider, enabled } = row;
  const isNewWay = !enabled && category === 'todos';
  const makeWay = isNewWay ? () => switchOffOtherWays(selectedProvider) : undefined;
  const outcome = await SWITCHES[selectedProvider](!enabled, category, makeWay);
  const isCalendarOff = enabled && selectedProvider !== 'nutcloud';
  return isCalendarOff && (await returnToFormerWay()) ? 'by-webdav' : outcome;
}

/** Before the todos go one way: what travels two ways comes back as new todos, again and again. */
export async function switchOffOtherWays(way: ProviderId): Promise<void> {
  if (way === 'nutcloud') writeStored(BY_WEBDAV, false);
  const webDav = (await appBridge.sync.getStatus().catch(() => undefined))?.v3;
  if (way !== 'nutcloud' && webDav?.enabled && webDav.config.syncCategories.includes('todos')) {
    writeStored(BY_WEBDAV, true);
    notifyInfo('待办改由日历同步，不再经 WebDAV 传到其他电脑');
  }
  const others = Object.entries(SWITCHES).filter(([provider]) => provider !== way);
  await Promise.all(others.map(([, switchTo]) => switchTo(false, 'todos')));
}

/** After a calendar was switched off: or the todos would reach no other computer any more. Answers whether they do so again. */
export async function returnToFormerWay(): Promise<boolean> {
  if (!readStored(BY_WEBDAV) || (await isCalendarOn())) return false;
  const { enabled, config } = (await appBridge.sync.getStatus()).v3;
  // An account that was paused stays so, and takes them back when it is resumed. One that carries nothing else has gone off by itself.
  if (!config.username || (!enabled && config.syncCategories.length > 0)) return false;
  await appBridge.sync.enableCategory('todos');
  writeStored(BY_WEBDAV, false);
  notifyInfo('待办改回由 WebDAV 同步');
  return true;
}

/** One without its account carries nothing, whatever its switch says. */
export async function isCalendarOn(): Promise<boolean> {
  const google = dataOf(await askChannel('google-calendar:get-config'));
  if (google?.enabled && isGoogleComplete(google)) return true;
  const calDav = dataOf(await askChannel('caldav:get-config'));
  return Boolean(calDav?.enabled && isCalDavComplete(calDav));
}

/** Addresses that came with the synchronised settings have no password yet: the user is to see them first. */
export function isCalDavComplete({ serverUrl, username, password, calendarUrl }: CalDAVConfig): boolean {
  return [serverUrl, username, password, calendarUrl].every(Boolean);
}

export function isGoogleComplete({ connected, calendarId }: GoogleCalendarConfig): boolean {
  return connected && calendarId !== '';
}

async function switchWebDav(...[isOn, category, makeWay]: Parameters<Switch>): Promise<Outcome> {
  const { sync } = appBridge;
  if (isOn && !(await sync.getStatus()).v3.config.username) return 'not-set-up';
  await makeWay?.();
  await (isOn ? sync.enableCategory(category) : sync.disableCategory(category));
}

async function switchGoogle(...[enabled, , makeWay]: Parameters<Switch>): Promise<Outcome> {
  const config = dataOf(await askChannel('google-calendar:get-config'));
  if (!config) return void console.error('获取 Google Calendar 配置失败');
  if (enabled && !isGoogleComplete(config)) return 'not-set-up';
  if (!enabled && !config.enabled) return;
  if (makeWay) await invokeChannel('google-calendar:list-calendars');
  await makeWay?.();
  await invokeChannel('google-calendar:save-config', { ...config, enabled });
}

async function switchCalDav(...[enabled, , makeWay]: Parameters<Switch>): Promise<Outcome> {
  const config = dataOf(await askChannel('caldav:get-config'));
  if (!config) return void console.error('获取 CalDAV 配置失败');
  if (enabled && !isCalDavComplete(config)) return 'not-set-up';
  if (!enabled && !config.enabled) return;
  if (makeWay) await invokeChannel('caldav:test-connection', config);
  await makeWay?.();
  await invokeChannel('caldav:save-config', { ...config, enabled });
}
