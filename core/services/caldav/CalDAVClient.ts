import type { createDAVClient } from 'tsdav';
import { errorMessage } from '../../../common/errorMessage';
import { escapeTextBetweenTags } from '../../../common/escapeTextBetweenTags';
import type { CalDAVAccount, CalDAVCalendar } from '../../../common/types/todos/calendar';
import { TooLargeError } from '../../shell';
import { ForeignServerError, type Home, stayAtHome } from '../../utils/fetchAtHome';
import { isWebPage, WebPageError } from '../../utils/webPage';
import { descendants, elementChildren, localName, xmlDocument } from '../../utils/xml';
import { fetchFromCalendar } from '../calendars/fetchFromCalendar';
import { findHome } from './findHome';

/** One file of a calendar. */
export interface CalendarObject {
  readonly url: string;
  readonly text: string;
  /** A write that carries it fails when somebody else has written since. */
  readonly etag?: string;
}

/** The server has answered, and has not done it. */
export class RefusedError extends Error {
  readonly status: number;

  constructor({ status, statusText }: Response) {
    super(`HTTP ${status} ${statusText}`.trim());
    this.status = status;
  }
}

/** By their addresses, with or without the host. */
export interface CalendarChanges {
  readonly token: string;
  readonly present: readonly string[];
  readonly deleted: readonly string[];
}

/** They say nothing about what the server knows. */
const BUSY_STATUSES: readonly number[] = [429, 502, 503, 504];
const OBJECTS_AT_ONCE = 250;
/** Of a list. Tens of thousands of todos fit in, and reading more would hold up the core for seconds. */
const MAX_LIST_BYTES = 8 * 2 ** 20;
const ONLY_TODOS = {
  'comp-filter': { _attributes: { name: 'VCALENDAR' }, 'comp-filter': { _attributes: { name: 'VTODO' } } },
};

/** An account on a CalDAV server. Whatever the server refuses is thrown. */
export class CalDAVClient {
  private constructor(
    private readonly dav: Awaited<ReturnType<typeof createDAVClient>>,
    private readonly login: Record<string, string>,
    private readonly home: Home,
  ) {}

  /** Finds the account's place on the server, and so fails on a wrong address or password. */
  static async connect(
    { serverUrl, username, password }: CalDAVAccount,
    signal?: AbortSignal,
  ): Promise<CalDAVClient> {
    if (!/^https?:\/\/./i.test(serverUrl) || !URL.canParse(serverUrl)) {
      throw new Error('服务器地址格式不正确，应以 https:// 开头');
    }
    const { createDAVClient } = await import('tsdav'); // Most people never need it.
    const login = { authorization: `Basic ${Buffer.from(`${username}:${password}`).toString('base64')}` };
    const home = await findHome(new URL(serverUrl));
    // The library tries several addresses, and in the end doesn't say why none of them would do.
    let refusal: RefusedError | undefined;
    let foreign: ForeignServerError | undefined;
    const fetchAndWatch: typeof fetch = async (input, options = {}) => {
      const url = input instanceof Request ? input.url : input;
      // The library asks each calendar in turn, however many there are, for something that nobody needs here.
      const isProperty =
        options.method === 'PROPFIND' && String(options.body).includes('supported-report-set');
      if (isProperty) return new Response();
      const limited = { ...options, maxBytes: MAX_LIST_BYTES, signal };
      const response = await fetchFromCalendar(url, limited, home).catch((error: unknown) => {
        if (error instanceof ForeignServerError) foreign ??= error;
        throw error;
      });
      const isRefused = response.status >= 400 && !response.url.includes('/.well-known/');
      if (isRefused && refusal?.status !== 401) refusal = new RefusedError(response);
      return response;
    };
    try {
      const dav = await createDAVClient({
        serverUrl,
        credentials: {},
        authMethod: 'Custom',
        authFunction: async () => login,
        defaultAccountType: 'caldav',
        fetch: fetchAndWatch,
      });
      return new CalDAVClient(dav, login, home);
    } catch (error) {
      if (refusal?.status === 401) throw refusal;
      throw foreign ?? refusal ?? error;
    }
  }

  async listCalendars(): Promise<CalDAVCalendar[]> {
    const calendars = await this.dav.fetchCalendars();
    // Many accounts begin with a calendar that takes events only, and would refuse every todo.
    const withTodos = calendars.filter(
      ({ components }) => !components?.length || components.includes('VTODO'),
    );
    return withTodos.map(({ displayName, url, ctag, description, timezone }) => ({
      // The library makes a number of a name like "2026".
      displayName: ['string', 'number'].includes(typeof displayName) ? String(displayName) : undefined,
      url: stayAtHome(new URL(url), this.home)?.href ?? url,
      ctag,
      description,
      timezone,
    }));
  }

  /** A few hundred at a time: reading and storing thousands at once would hold up the core for seconds. */
  async *listTodoObjects(calendarUrl: string): AsyncGenerator<CalendarObject[]> {
    const query = { url: calendarUrl, props: { 'd:getetag': {} }, filters: ONLY_TODOS, depth: '1' } as const;
    const listed = (await this.dav.calendarQuery(query)).flatMap(({ href }) => href ?? []);
    // Some servers list the calendar itself.
    const addresses = listed.filter((address) => !address.endsWith('/'));
    for (let start = 0; start < addresses.length; start += OBJECTS_AT_ONCE) {
      yield await this.readObjects(calendarUrl, addresses.slice(start, start + OBJECTS_AT_ONCE));
    }
  }

  /**
   * The library gives none at all when one has gone meanwhile, or has a name that the server can't find. And some carry
   * pictures, so that a few hundred are too much for one answer.
   */
  private async readObjects(calendarUrl: string, addresses: readonly string[]): Promise<CalendarObject[]> {
    try {
      return await this.readTogether(calendarUrl, addresses);
    } catch (error) {
      const [first = '', ...others] = addresses;
      if (!errorMessage(error).includes('404') && !(error instanceof TooLargeError)) throw error;
      if (others.length === 0) {
        const object = await this.read(new URL(first, calendarUrl).href);
        return object ? [object] : [];
      }
      const half = addresses.length >> 1;
      const firstHalf = await this.readObjects(calendarUrl, addresses.slice(0, half));
      return [...firstHalf, ...(await this.readObjects(calendarUrl, addresses.slice(half)))];
    }
  }

  private async readTogether(calendarUrl: string, addresses: readonly string[]): Promise<CalendarObject[]> {
    const objects = await this.dav.fetchCalendarObjects({
      calendar: { url: calendarUrl },
      objectUrls: [...addresses],
      urlFilter: () => true, // Names need not end in ".ics".
    });
    return objects.map(({ url, data }) => ({ url, text: typeof data === 'string' ? data : '' }));
  }

  /** What has changed since the state with this token; without one, all. Nothing where the server doesn't know the state. */
  async listChanges(calendarUrl: string, token = ''): Promise<CalendarChanges | undefined> {
    const headers = { ...this.login, 'content-type': 'text/xml; charset=utf-8' };
    const body = `<sync-collection xmlns="DAV:"><sync-token>${escapeTextBetweenTags(token)}</sync-token>
      <sync-level>1</sync-level><prop><getetag/></prop></sync-collection>`;
    const request = { method: 'REPORT', headers, body, maxBytes: MAX_LIST_BYTES };
    const response = await fetchFromCalendar(calendarUrl, request, this.home);
    const text = await response.text();
    if (BUSY_STATUSES.includes(response.status)) throw new RefusedError(response);
    if (response.status !== 207) return undefined;
    const [root] = elementChildren(await xmlDocument(text));
    const newToken = elementChildren(root).find(
      (element) => localName(element) === 'sync-token',
    )?.textContent;
    if (!newToken) return undefined;
    const found = descendants(root, 'response').map((item) => ({
      url: descendants(item, 'href')[0]?.textContent?.trim() ?? '',
      // Missing properties of what is there have this status, too, but further inside.
      isDeleted: elementChildren(item).some(
        (element) => localName(element) === 'status' && element.textContent?.includes(' 404'),
      ),
    }));
    const list = (isDeleted: boolean) =>
      found.filter((item) => item.isDeleted === isDeleted).map(({ url }) => url);
    return { token: newToken, present: list(false), deleted: list(true) };
  }

  /** Nothing when it is gone. */
  async read(url: string): Promise<CalendarObject | undefined> {
    const response = await fetchFromCalendar(url, { headers: this.login }, this.home);
    const text = await response.text();
    if (response.status === 404 || response.status === 410) return undefined;
    if (!response.ok) throw new RefusedError(response);
    const etag = response.headers.get('etag');
    // A weak tag, as compressing servers give it, would never match.
    return { url, text, etag: etag?.startsWith('"') ? etag : undefined };
  }

  async create(calendarUrl: string, filename: string, text: string): Promise<void> {
    const calendar = { url: asFolder(calendarUrl) };
    await expectSuccess(await this.dav.createCalendarObject({ calendar, filename, iCalString: text }));
  }

  async update({ url, text, etag }: CalendarObject): Promise<void> {
    await expectSuccess(await this.dav.updateCalendarObject({ calendarObject: { url, data: text, etag } }));
  }
}

export function asFolder(url: string): string {
  return url.endsWith('/') ? url : `${url}/`;
}

async function expectSuccess(response: Response): Promise<void> {
  const text = await response.text(); // Frees the connection for the next request.
  if (!response.ok) throw new RefusedError(response);
  if (response.status === 200 && isWebPage(text)) throw new WebPageError();
}
