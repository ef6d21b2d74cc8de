/*
 * Keeps one calendar in memory and answers HTTP requests about it. A request is noted, its body
 * read and its work done by `answer`; then `beforeReply` may delay or replace the reply. A code
 * from the consent step is exchanged for an access token, and requests to the calendar must carry
 * the latest one. Deleted events leave the map, but their ids stay in a set. `start` has to run
 * before `endpoints` is read, because the port is known only then.
 */
import { createServer, type IncomingMessage } from 'node:http';
import { text } from 'node:stream/consumers';
import { isRecord } from '../../../common/isRecord';
import type { EventTime, ListedEvent } from '../../../core/services/googleCalendar/events';
import { listenOnFreePort } from '../freePort';

export const GOOGLE_CLIENT = { id: 'the-client', secret: 'the-secret' } as const;
export const GOOGLE_CALENDAR_ID = 'team#holidays@group.example';

/** Google keeps guests, places and much else that the program never reads. */
type StoredEvent = ListedEvent & Readonly<Record<string, unknown>>;
type StoredFields = Partial<StoredEvent>;
type Reply = readonly [status: number, body?: object, location?: string];

/** Stands in for Google's consent page, token endpoint and Calendar API, and checks what they check. */
export class GoogleServer {
  /** Of the account's only calendar. */
  events = new Map<string, StoredEvent>();
  private deleted = new Set<string>();
  private calendarId = GOOGLE_CALENDAR_ID;
  /** Method and address of each. */
  readonly requests: string[] = [];
  /**
   * Each grant replaces it, and a client with another one gets 401.
   */
  accessToken = '';
  refreshToken = 'refresh-token';
  /**
   * Concerns the exchange of a code; a renewal never brings a new refresh token.
   */
  givesRefreshToken = true;
  /** Runs when the work is done. It may hold the reply back, or put another in its place. */
  beforeReply?: (request: string) => Promise<Reply | undefined> | Reply | undefined;
  private origin = '';
  /**
   * Shared by event ids, codes and access tokens: `event1` may be followed by `code2`.
   */
  private serial = 0;
  private readonly redirectsByCode = new Map<string, string>();
  private readonly server = createServer(async (request, response) => {
    const line = `${request.method} ${request.url}`;
    this.requests.push(line);
    // Done before the hook is asked, so a failure put in place of the reply leaves the change
    // standing.
    const done = this.answer(request, await text(request));
    const [status, body, location] = (await this.beforeReply?.(line)) ?? done;
    response.writeHead(status, location ? { location } : {}).end(body && JSON.stringify(body));
  });

  get endpoints() {
    const { origin } = this;
    return { authorizationUrl: `${origin}/auth`, tokenUrl: `${origin}/token`, apiUrl: `${origin}/v3` };
  }

  async start(): Promise<void> {
    this.origin = `http://127.0.0.1:${await listenOnFreePort(this.server)}`;
  }

  stop(): void {
    this.server.close();
    this.server.closeAllConnections();
  }

  /** The user has gone to another account. Answers the way back. */
  changeCalendar(calendarId: string): () => void {
    // The collections are swapped, not emptied, so the way back finds the first account's events
    // as they were left.
    const { events, deleted, calendarId: before } = this;
    Object.assign(this, { events: new Map(), deleted: new Set(), calendarId });
    return () => void Object.assign(this, { events, deleted, calendarId: before });
  }

  /** Replaces it whole. */
  put(event: StoredFields, id = `event${++this.serial}`): StoredEvent {
    const now = new Date().toISOString();
    // `id` stands last and wins over one within the event.
    const stored = { ...event, created: event.created ?? now, updated: event.updated ?? now, id };
    this.events.set(id, stored);
    return stored;
  }

  /** Merges, also within a field; null takes a key away. Answers the event, or why it can't be. */
  patch(changes: StoredFields, id: string): Reply {
    const merged = merge(this.events.get(id) ?? {}, changes);
    // The times are checked before anything is stored, so a refused change leaves the event alone.
    // Without an `updated` among the changes the old one is dropped, and `put` sets the present
    // time; `created` survives.
    return checkTimes(merged) ?? [200, this.put({ ...merged, updated: changes.updated }, id)];
  }

  private answer({ method, url = '', headers }: IncomingMessage, body: string): Reply {
    const { pathname, searchParams } = new URL(url, this.origin);
    if (pathname === '/auth') return this.consent(searchParams);
    if (pathname === '/token') return this.giveTokens(new URLSearchParams(body));
    if (headers.authorization !== `Bearer ${this.accessToken}`) return failure(401, 'Invalid Credentials');
    if (pathname === '/v3/users/me/calendarList') {
      return [200, { items: [{ id: this.calendarId, summary: '团队', accessRole: 'owner' }] }];
    }
    // Split before decoding, so that an encoded slash stays inside its part:
    // `/v3/calendars/a%2Fb/events/event1` gives `a/b`, `events` and `event1`.
    const [, , , calendarId, list, id] = pathname.split('/').map(decodeURIComponent);
    if (calendarId !== this.calendarId) return failure(404, 'Not Found');
    if (!list) return [200, { id: calendarId }];
    // Has to precede the next check, which would answer 404 for a deleted event, as it does for
    // other methods.
    if (method === 'GET' && id && this.deleted.has(id)) return [200, { id, status: 'cancelled' }];
    if (id && !this.events.has(id)) return failure(404, 'Not Found');
    if (method === 'GET') return id ? [200, this.events.get(id)] : this.listEvents(searchParams);
    if (method === 'PATCH' && id) return this.patch(JSON.parse(body), id);
    if (method !== 'DELETE') return this.insert(JSON.parse(body));
    this.events.delete(id ?? '');
    this.deleted.add(id ?? '');
    return [204];
  }

  /** No id is given twice, not even that of a deleted event. */
  private insert(event: StoredFields): Reply {
    const { id } = event;
    if (id && !/^[0-9a-v]{5,1024}$/.test(id)) return failure(400, 'Invalid resource id value.');
    if (id && (this.events.has(id) || this.deleted.has(id)))
      return failure(409, 'The requested identifier already exists.');
    // Without an id, `put` makes one up.
    return checkTimes(event) ?? [200, this.put(event, id)];
  }

  private listEvents(query: URLSearchParams): Reply {
    // One without times is soon: at this very moment it would lie between what is past and what is to come.
    const soon = Date.now() + 1000;
    // A bare date counts as midnight UTC.
    const timeOf = ({ date, dateTime }: EventTime = {}) => new Date(date ?? dateTime ?? soon).getTime();
    // Both bounds are needed: a missing one becomes NaN, every comparison with it is false, and
    // the list stays empty.
    const boundary = (name: string) => new Date(query.get(name) ?? '').getTime();
    const found = [...this.events.values()]
      .filter(({ end }) => timeOf(end) > boundary('timeMin'))
      .filter(({ start }) => timeOf(start) < boundary('timeMax'))
      .sort((one, other) => timeOf(one.start) - timeOf(other.start));
    const start = Number(query.get('pageToken'));
    // The page token is the index of the next event, and none counts as 0. Five events with
    // `maxResults` 2 begin pages at 0, 2 and 4; the last reaches 6, beyond the five, and carries
    // no token.
    const next = start + Number(query.get('maxResults'));
    const more = next < found.length && { nextPageToken: String(next) };
    return [200, { items: found.slice(start, next), ...more }];
  }

  /** The user agrees at once. */
  private consent(query: URLSearchParams): Reply {
    const code = `code${++this.serial}`;
    const redirect = query.get('redirect_uri') ?? '';
    // The exchange of the code must name the same address again.
    this.redirectsByCode.set(code, redirect);
    return [302, {}, `${redirect}?${new URLSearchParams({ code, state: query.get('state') ?? '' })}`];
  }

  private giveTokens(form: URLSearchParams): Reply {
    if (form.get('client_id') !== GOOGLE_CLIENT.id || form.get('client_secret') !== GOOGLE_CLIENT.secret) {
      return [401, { error: 'invalid_client' }];
    }
    const isRenewal = form.get('grant_type') === 'refresh_token';
    // Any grant type but `refresh_token` is taken for the exchange of a code. An unknown code
    // yields undefined, which equals no form value.
    const isValid = isRenewal
      ? form.get('refresh_token') === this.refreshToken
      : form.get('redirect_uri') === this.redirectsByCode.get(form.get('code') ?? '');
    if (!isValid) return [400, { error: 'invalid_grant' }];
    this.accessToken = `access-token${++this.serial}`;
    const refresh = !isRenewal && this.givesRefreshToken && { refresh_token: this.refreshToken };
    return [200, { access_token: this.accessToken, expires_in: 3599, ...refresh }];
  }
}

export function failure(code: number, message: string): Reply {
  return [code, { error: { code, message } }];
}

/**
 * Goes deeper only where both sides are records; otherwise the new value replaces the old.
 * Changing `{ start: { date } }` by `{ start: { date: null, dateTime } }` leaves `dateTime` alone
 * in `start`.
 */
function merge(old: StoredFields, changes: StoredFields): StoredFields {
  const merged = Object.entries(changes).map(([key, value]) => [
    key,
    isRecord(value) && isRecord(old[key]) ? merge(old[key], value) : value,
  ]);
  return Object.fromEntries(
    Object.entries({ ...old, ...Object.fromEntries(merged) }).filter(([, value]) => value !== null),
  );
}

function checkTimes({ start = {}, end = {} }: StoredFields): Reply | undefined {
  // Each end needs exactly one of the two: both or neither make the sides equal, and so does a
  // missing `start` or `end`.
  if ([start, end].some(({ date, dateTime }) => Boolean(date) === Boolean(dateTime))) {
    return failure(400, 'Invalid start time.');
  }
  const [from = '', until = ''] = [start, end].map(({ date, dateTime }) => date ?? dateTime);
  // An end equal to the start passes.
  return new Date(until) < new Date(from) ? failure(400, 'The specified time range is empty.') : undefined;
}
