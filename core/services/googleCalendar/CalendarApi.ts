/*
 * Talks to the Calendar API and narrows its loosely typed answers down to calendars and events
 * with known fields. Requests go through `ask`, which adds the access token, renews it when needed
 * and repeats a request once after a 401. Lists reach it by way of `listPages`, a generator that
 * fetches the next page only when its consumer asks for more. The tokens are shared by requests
 * that may overlap, so `ask` and `renew` work together to replace them once, not once per request.
 */
import { fieldsOf, isRecord } from '../../../common/isRecord';
import type { GoogleCalendarEntry } from '../../../common/types/todos/calendar';
import { type Answer, askGoogle, hasStatus, textOf } from './askGoogle';
import type { EventPatch, EventTime, EventToWrite, ListedEvent } from './events';
import type { OAuthClient, Tokens } from './OAuthClient';

type Query = Readonly<Record<string, string>>;

/** A token that is about to run out might do so on its way. */
const RENEW_AHEAD_MS = 60_000;
/** Far more than anybody has. */
const MAX_PAGES = 200;

/** The few operations of the Calendar API that are needed. Renewed tokens are kept in memory only. */
export class CalendarApi {
  /**
   * Set only while a renewal is under way.
   */
  private renewal?: Promise<void>;

  constructor(
    private readonly apiUrl: string,
    private readonly oauth: OAuthClient,
    private tokens: Tokens,
  ) {}

  async listCalendars(): Promise<GoogleCalendarEntry[]> {
    const calendars: GoogleCalendarEntry[] = [];
    for await (const items of this.listPages('/users/me/calendarList')) {
      calendars.push(...items.map(readCalendar));
    }
    return calendars;
  }

  /** Fails when the account has no such calendar. */
  async findCalendar(calendarId: string): Promise<void> {
    await this.ask('GET', `/calendars/${encodeURIComponent(calendarId)}`);
  }

  /** Page by page, as Google gives them. */
  async *listEvents(calendarId: string, query: Query): AsyncGenerator<ListedEvent[]> {
    // An item without an id becomes an empty list in `readEvent`, and flatMap drops it.
    for await (const items of this.listPages(eventsPath(calendarId), query)) yield items.flatMap(readEvent);
  }

  /** One that was deleted is still there, and "cancelled". */
  async getEvent(calendarId: string, eventId: string): Promise<ListedEvent> {
    return readWritten(await this.ask('GET', `${eventsPath(calendarId)}/${encodeURIComponent(eventId)}`));
  }

  /** Google names an event without an id, and refuses an id that it has seen before. */
  async insertEvent(
    calendarId: string,
    event: EventToWrite & { readonly id?: string },
  ): Promise<ListedEvent> {
    return readWritten(await this.ask('POST', eventsPath(calendarId), event));
  }

  /** What the patch leaves out stays: guests, place, reminders and whatever else the user has entered at Google. */
  async patchEvent(calendarId: string, eventId: string, patch: EventPatch): Promise<ListedEvent> {
    const path = `${eventsPath(calendarId)}/${encodeURIComponent(eventId)}`;
    return readWritten(await this.ask('PATCH', path, patch));
  }

  async deleteEvent(calendarId: string, eventId: string): Promise<void> {
    await this.ask('DELETE', `${eventsPath(calendarId)}/${encodeURIComponent(eventId)}`);
  }

  private async *listPages(path: string, query: Query = {}): AsyncGenerator<Answer[]> {
    let next: Query = {};
    for (let page = 0; page < MAX_PAGES; page++) {
      const answer = await this.ask('GET', `${path}?${new URLSearchParams({ ...query, ...next })}`);
      yield itemsOf(answer);
      const pageToken = textOf(answer.nextPageToken);
      if (!pageToken) return;
      // The query is sent again with each page token.
      next = { pageToken };
    }
    // Ending quietly here would make a list that was cut off look complete. The consumer has
    // already received the earlier pages by now.
    throw new Error('Google 的列表没有尽头');
  }

  private async ask(method: string, path: string, event?: EventToWrite | EventPatch): Promise<Answer> {
    const send = ({ accessToken }: Tokens) =>
      askGoogle(this.apiUrl + path, {
        method,
        headers: {
          authorization: `Bearer ${accessToken}`,
          ...(event && { 'content-type': 'application/json' }),
        },
        body: event && JSON.stringify(event),
      });

    // Tokens without an expiry date count as lasting forever and are renewed only after a 401.
    // With an expiry of 1,000,000 ms, renewal starts once the clock has passed 940,000.
    const { expiryDate = Number.POSITIVE_INFINITY } = this.tokens;
    if (expiryDate - RENEW_AHEAD_MS < Date.now()) await this.renew();
    // Remembered so that a 401 can be matched with the tokens that caused it.
    const used = this.tokens;
    try {
      // Without `await` a rejection would get past the catch below.
      return await send(used);
    } catch (error) {
      if (!hasStatus(error, 401) || !used.refreshToken) throw error;
      // Other tokens here mean that another request has renewed them meanwhile, so sending again
      // is enough. A second 401 goes to the caller.
      if (this.tokens === used) await this.renew();
      return send(this.tokens);
    }
  }

  /** All requests that are under way share one renewal. */
  private async renew(): Promise<void> {
    const { refreshToken } = this.tokens;
    // The request then goes out with the token there is.
    if (!refreshToken) return;
    this.renewal ??= this.oauth
      .renew(refreshToken)
      .then((tokens) => {
        this.tokens = tokens;
      })
      .finally(() => {
        // Cleared after a failure too, or every later renewal would get the same old error.
        this.renewal = undefined;
      });
    await this.renewal;
  }
}

function eventsPath(calendarId: string): string {
  return `/calendars/${encodeURIComponent(calendarId)}/events`;
}

function itemsOf({ items }: Answer): Answer[] {
  // A page without items is empty, but the pages after it are still fetched.
  return Array.isArray(items) ? items.filter(isRecord) : [];
}

function readCalendar(item: Answer): GoogleCalendarEntry {
  return {
    id: textOf(item.id) ?? '',
    displayName: textOf(item.summary) ?? '',
    description: textOf(item.description) ?? '',
    primary: item.primary === true,
    accessRole: textOf(item.accessRole),
    backgroundColor: textOf(item.backgroundColor),
  };
}

function readWritten(answer: Answer): ListedEvent {
  // `readEvent` gives an event or an empty list; flattening makes that one element or none.
  const [event] = [readEvent(answer)].flat();
  if (!event) throw new Error('Google 的响应中没有事件 ID');
  return event;
}

function readEvent(item: Answer): ListedEvent | [] {
  const id = textOf(item.id);
  if (!id) return [];
  const notes = fieldsOf(fieldsOf(item.extendedProperties).private);
  return {
    id,
    summary: textOf(item.summary),
    description: textOf(item.description),
    status: textOf(item.status),
    start: readEventTime(item.start),
    end: readEventTime(item.end),
    created: textOf(item.created),
    updated: textOf(item.updated),
    extendedProperties: {
      private: {
        zezarSyncId: textOf(notes.zezarSyncId),
        zezarMarkdown: textOf(notes.zezarMarkdown),
        zezarRepeats: textOf(notes.zezarRepeats),
      },
    },
  };
}

function readEventTime(value: unknown): EventTime {
  return isRecord(value) ? { date: textOf(value.date), dateTime: textOf(value.dateTime) } : {};
}
