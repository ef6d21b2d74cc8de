import { errorMessage } from '../../../../common/errorMessage';
import { CATEGORIES_ARE_IN_USE, type SyncCategory } from '../../../../common/types/sync/syncService';
import type { CalDAVConfig, GoogleCalendarConfig } from '../../../../common/types/todos/calendar';
import { askChannel, invokeChannel } from '../../../api/bridge';
import { dataOf } from '../../../api/requireData';
import { notifyFailure, notifyInfo } from '../../../ui/notify/notify';
import { readStored, writeStored } from '../../../utils/pageStorage';
import { pause } from '../../../utils/time/pause';
import { readSyncBackends } from './syncBackends';
import { deriveTodoProvider, type ProviderId, type SyncCategoryRow } from './syncRows';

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
const LOOK_AGAIN_MS = 1000;

const SWITCHES: Readonly<Record<ProviderId, Switch>> = {
  nutcloud: switchWebDav,
  'google-calendar': switchGoogle,
  caldav: switchCalDav,
};

/** Switches a kind of data on or off. The todos travel with one service only, so the others go off. */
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
  else await takeFromWebDav();
  const calendars = (['google-calendar', 'caldav'] as const).filter((provider) => provider !== way);
  await Promise.all(calendars.map((provider) => SWITCHES[provider](false, 'todos')));
}

/** First of all, because a pass that runs there refuses it, and then everything is to stay as it is. */
async function takeFromWebDav(): Promise<void> {
  const webDav = (await appBridge.sync.getStatus().catch(() => undefined))?.v3;
  const hasThem = webDav?.enabled && webDav.config.syncCategories.includes('todos');
  if (hasThem) writeStored(BY_WEBDAV, true);
  try {
    await switchWebDav(false, 'todos');
  } catch (error) {
    if (hasThem) writeStored(BY_WEBDAV, false);
    throw error;
  }
  if (hasThem) notifyInfo('待办改由日历同步，不再经 WebDAV 传到其他电脑');
}

let isReturning: Promise<boolean> | undefined;

/**
 * After a calendar was switched off: or the todos would reach no other computer any more. Answers whether they do so again, once
 * no pass stands in the way.
 */
export function returnToFormerWay(): Promise<boolean> {
  isReturning ??= giveToWebDav().finally(() => {
    isReturning = undefined;
  });
  return isReturning;
}

/** For a form that is being saved: a pass can take long, and a window that closes waits for its forms. */
export function returnInBackground(): void {
  returnToFormerWay().catch((error) => notifyFailure(error, '待办没有改回由 WebDAV 同步'));
}

/** For the next start, where the window has gone before that, or a calendar has gone off by itself. */
export async function returnAfterStart(): Promise<void> {
  if (!readStored(BY_WEBDAV)) return;
  // One that only waits for its password still has the todos.
  const backends = await readSyncBackends().catch(console.error);
  if (backends && deriveTodoProvider(backends) === 'nutcloud') returnInBackground();
}

async function giveToWebDav(): Promise<boolean> {
  if (!readStored(BY_WEBDAV) || (await isCalendarOn())) return false;
  const { enabled, config } = (await appBridge.sync.getStatus()).v3;
  // An account that was paused stays so, and takes them back when it is resumed. One that carries nothing else has gone off by itself.
  if (!config.username || (!enabled && config.syncCategories.length > 0)) return false;
  try {
    await appBridge.sync.enableCategory('todos');
  } catch (error) {
    if (errorMessage(error) === CATEGORIES_ARE_IN_USE) {
      await pause(LOOK_AGAIN_MS);
      return giveToWebDav(); // The user may have decided anew.
    }
    throw error;
  }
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
  await (isOn ? sync.enableCategory(category) : sync.disableCategory(category));
  // A pass or a silent server refuses it. Calendars rest by themselves from then on, so nothing travels two ways.
  await makeWay?.();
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
