import { unescape as decode } from 'node:querystring';
import { DAY_MS } from '../../../common/durations';
import { isRecord } from '../../../common/isRecord';
import type { SettingDAO } from '../../dao/SettingDAO';
import { StoredMap } from '../calendars/StoredMap';
import type { CalDAVClient, CalendarChanges } from './CalDAVClient';
import type { ItemRecords } from './ItemRecords';

interface CalendarState {
  /** The server's name for it. */
  readonly token: string;
  readonly seenAt: number;
}

/** Servers forget old states themselves, the first of them after thirty days. */
const REMEMBERED_MS = 21 * DAY_MS;

/**
 * Tells a calendar that was deleted and made anew at its old address from one that the user has emptied: its server no
 * longer knows the state that it named last, or has no items and nobody who deleted them.
 */
export class CalendarStates {
  private readonly states: StoredMap<CalendarState>;

  constructor(
    settings: SettingDAO,
    private readonly records: ItemRecords,
  ) {
    this.states = new StoredMap(settings, 'caldav_calendar_states', isState);
  }

  /**
   * Before todos are written, so that a calendar made anew gets them all; and afterwards, to know of these writes. Answers the
   * addresses of what has changed there.
   */
  async follow(client: CalDAVClient, calendarUrl: string): Promise<readonly string[]> {
    const { records, states } = this;
    if (!records.hasItemsIn(calendarUrl)) return [];
    const last = states.get(calendarUrl);
    const next = last && (await this.continueFrom(last, client, calendarUrl));
    const state = next ?? (await this.beginAfter(last, client, calendarUrl));
    if (!state) return []; // The server names no states.
    const { token, present } = state;
    records.save();
    states.set(calendarUrl, { token, seenAt: Date.now() });
    states.save();
    return present;
  }

  /** Answers the present state. Nothing when the last one was that of another calendar. */
  private async continueFrom(
    { token }: CalendarState,
    client: CalDAVClient,
    calendarUrl: string,
  ): Promise<CalendarChanges | undefined> {
    const changes = await client.listChanges(calendarUrl, token);
    if (!changes) return undefined;
    this.records.noteDeleted(calendarUrl, matcherOf(changes.deleted));
    // Some servers only count their changes and take any number for a state. There, an item tells that nobody has deleted.
    const item = changes.token === token ? undefined : this.records.firstItemIn(calendarUrl);
    const isGone = item !== undefined && (await client.read(item).catch(() => item)) === undefined;
    return isGone ? undefined : changes;
  }

  private async beginAfter(
    last: CalendarState | undefined,
    client: CalDAVClient,
    calendarUrl: string,
  ): Promise<CalendarChanges | undefined> {
    const { records } = this;
    const all = await client.listChanges(calendarUrl);
    if (!all) return undefined;
    const isPresent = matcherOf(all.present);
    const isRecent = last !== undefined && Date.now() - last.seenAt < REMEMBERED_MS;
    if (isRecent && !records.hasItemsIn(calendarUrl, isPresent)) records.forgetItemsIn(calendarUrl);
    else records.noteDeleted(calendarUrl, (url) => !isPresent(url));
    return all;
  }
}

function matcherOf(urls: readonly string[]): (url: string) => boolean {
  const paths = new Set(urls.map(pathOf));
  return (url) => paths.has(pathOf(url));
}

/** Servers escape more or fewer signs, and some name no host. */
function pathOf(url: string): string {
  return decode(new URL(url, 'http://calendar.invalid').pathname);
}

function isState(value: unknown): value is CalendarState {
  return isRecord(value) && typeof value.token === 'string' && typeof value.seenAt === 'number';
}
