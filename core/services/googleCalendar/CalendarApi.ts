import { isRecord } from '../../../common/isRecord';
import type { GoogleCalendarEntry } from '../../../common/types/todos/calendar';
import { type Answer, askGoogle, hasStatus, textOf } from './askGoogle';
import type { EventPatch, EventTime, EventToWrite, ListedEvent } from './events';
import type { OAuthClient, Tokens } from './OAuthClient';

/** A token that is about to run out might do so on its way. */
const RENEW_AHEAD_MS = 60_000;

/** The few operations of the Calendar API that are needed. Renewed tokens are kept in memory only. */
export class CalendarApi {
  private renewal?: Promise<void>;

  constructor(
    private readonly apiUrl: string,
    private readonly oauth: OAuthClient,
    private tokens: Tokens,
  ) {}

  async listCalendars(): Promise<GoogleCalendarEntry[]> {
    return itemsOf(await this.ask('GET', '/users/me/calendarList')).map((item) => ({
      id: textOf(item.id) ?? '',
      displayName: textOf(item.summary) ?? '',
      description: textOf(item.description) ?? '',
      primary: item.primary === true,
      accessRole: textOf(item.accessRole),
      backgroundColor: textOf(item.backgroundColor),
    }));
  }

  async listEvents(calendarId: string, query: Readonly<Record<string, string>>): Promise<ListedEvent[]> {
    const answer = await this.ask('GET', `${eventsPath(calendarId)}?${new URLSearchParams(query)}`);
    return itemsOf(answer).flatMap(readEvent);
  }

  async insertEvent(calendarId: string, event: EventToWrite): Promise<ListedEvent> {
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

    const { expiryDate = Number.POSITIVE_INFINITY } = this.tokens;
    if (expiryDate - RENEW_AHEAD_MS < Date.now()) await this.renew();
    const used = this.tokens;
    try {
      return await send(used);
    } catch (error) {
      if (!hasStatus(error, 401) || !used.refreshToken) throw error;
      if (this.tokens === used) await this.renew();
      return send(this.tokens);
    }
  }

  /** All requests that are under way share one renewal. */
  private async renew(): Promise<void> {
    const { refreshToken } = this.tokens;
    if (!refreshToken) return;
    this.renewal ??= this.oauth
      .renew(refreshToken)
      .then((tokens) => {
        this.tokens = tokens;
      })
      .finally(() => {
        this.renewal = undefined;
      });
    await this.renewal;
  }
}

function eventsPath(calendarId: string): string {
  return `/calendars/${encodeURIComponent(calendarId)}/events`;
}

function itemsOf({ items }: Answer): Answer[] {
  return Array.isArray(items) ? items.filter(isRecord) : [];
}

function readWritten(answer: Answer): ListedEvent {
  const [event] = [readEvent(answer)].flat();
  if (!event) throw new Error('Google 的响应中没有事件 ID');
  return event;
}

function readEvent(item: Answer): ListedEvent | [] {
  const id = textOf(item.id);
  if (!id) return [];
  return {
    id,
    summary: textOf(item.summary),
    description: textOf(item.description),
    status: textOf(item.status),
    start: readEventTime(item.start),
    end: readEventTime(item.end),
    updated: textOf(item.updated),
  };
}

function readEventTime(value: unknown): EventTime {
  return isRecord(value) ? { date: textOf(value.date), dateTime: textOf(value.dateTime) } : {};
}
