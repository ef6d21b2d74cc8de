/*
 * Runs real CalDAV servers and talks to them as a second client. Each start makes a temporary
 * folder, finds a free port, launches the process with both, and joins its end and the removal of
 * the folder in one `stop`. `OtherCalendarProgram` sends plain HTTP requests below the address of
 * one calendar; they all go through `ask`, which signs in and throws when the server refuses.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { cleanUpOnce, removeFolder } from '../cleanUp';
import { findFreePort } from '../freePort';
import { startServerProcess } from './serverProcess';

export const CALDAV_LOGIN = { username: 'me', password: '密码 pw' } as const;

export interface CalDAVServer {
  readonly serverUrl: string;
  /** Below it calendars can be made. */
  readonly calendarHome: string;
  readonly stop: () => Promise<void>;
}

/** Radicale, which asks for the password. */
export function startCalDAVServer(): Promise<CalDAVServer> {
  return startInFolder('me/', startRadicale);
}

/** Xandikos, a server with other habits. It lets everybody in. */
export function startXandikos(): Promise<CalDAVServer> {
  return startInFolder('user/calendars/', (home, port) => {
    const options = ['--directory', home, '--defaults', '--listen-address', '127.0.0.1', '--port', `${port}`];
    return startServerProcess('xandikos', options, port);
  });
}

async function startInFolder(
  calendarHome: string,
  start: (folder: string, port: number) => Promise<() => Promise<void>>,
): Promise<CalDAVServer> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-caldav-'));
  const port = await findFreePort();
  const end = await start(folder, port);
  // The process ends first, since it could still write into the folder while that is being
  // removed.
  const stop = cleanUpOnce(async () => {
    await end();
    await removeFolder(folder);
  });
  const serverUrl = `http://127.0.0.1:${port}/`;
  return { serverUrl, calendarHome: serverUrl + calendarHome, stop };
}

function startRadicale(home: string, port: number): Promise<() => Promise<void>> {
  const users = path.join(home, 'users');
  writeFileSync(users, `${CALDAV_LOGIN.username}:${CALDAV_LOGIN.password}\n`);
  const options = Object.entries({
    '--config': '',
    '--server-hosts': `127.0.0.1:${port}`,
    '--storage-filesystem-folder': path.join(home, 'calendars'),
    '--auth-type': 'htpasswd',
    '--auth-htpasswd-filename': users,
    '--auth-htpasswd-encryption': 'plain',
    '--auth-delay': '0',
  });
  return startServerProcess('/usr/bin/python3', ['-m', 'radicale', ...options.flat()], port);
}

/** Another program that works in one calendar. */
export class OtherCalendarProgram {
  /**
   * The address must end in a slash, because names are appended to it as they are.
   */
  private constructor(private readonly calendarUrl: string) {}

  static async makeCalendar(calendarUrl: string): Promise<OtherCalendarProgram> {
    const program = new OtherCalendarProgram(calendarUrl);
    await program.ask('MKCALENDAR', '');
    return program;
  }

  /**
   * Unlike `makeCalendar`, it tells the server that the calendar takes events and nothing else.
   */
  static async makeEventCalendar(calendarUrl: string): Promise<void> {
    const components =
      '<C:supported-calendar-component-set><C:comp name="VEVENT"/></C:supported-calendar-component-set>';
    const body = `<C:mkcalendar xmlns:D="DAV:" xmlns:C="urn:ietf:params:xml:ns:caldav">
      <D:set><D:prop>${components}</D:prop></D:set></C:mkcalendar>`;
    await new OtherCalendarProgram(calendarUrl).ask('MKCALENDAR', '', body);
  }

  async writeTodo(name: string, ...lines: readonly string[]): Promise<void> {
    const head = ['BEGIN:VCALENDAR', 'VERSION:2.0', 'PRODID:-//Other//EN', 'BEGIN:VTODO'];
    // The empty last entry makes the text end with a line break after `END:VCALENDAR`.
    await this.write(name, [...head, ...lines, 'END:VTODO', 'END:VCALENDAR', '']);
  }

  /** The lines of an item; without a name, those of the whole calendar. */
  async read(name = ''): Promise<string[]> {
    // iCalendar folds a long line with a line break and a space. Joining these first gives one
    // entry for each property, however long.
    return (await this.ask('GET', name)).replaceAll('\r\n ', '').split('\r\n');
  }

  async write(name: string, lines: readonly string[]): Promise<void> {
    await this.ask('PUT', name, lines.join('\r\n'));
  }

  async delete(name: string): Promise<void> {
    await this.ask('DELETE', name);
  }

  /**
   * The text is unfolded, so a pattern also fits where the server had broken a line. A string
   * replaces its first match only, and the item is written again even if nothing matched.
   */
  async change(name: string, from: string | RegExp, to: string): Promise<void> {
    await this.write(name, (await this.read(name)).join('\r\n').replace(from, to).split('\r\n'));
  }

  /** The lines of each item, by its name. */
  async readAll(): Promise<ReadonlyMap<string, readonly string[]>> {
    const listing = await this.ask('PROPFIND', '', undefined, { depth: '1' });
    // Takes what follows the last slash: `/me/work/a.ics` gives `a.ics`. The calendar lists itself
    // too, but its address ends in a slash and doesn't match.
    const names = [...listing.matchAll(/href>[^<]*\/([^</]+)</g)].map(([, name = '']) => name);
    return new Map(await Promise.all(names.map(async (name) => [name, await this.read(name)] as const)));
  }

  private async ask(method: string, name: string, body?: string, more = {}): Promise<string> {
    // The password has Chinese characters; they are encoded as UTF-8 before base64.
    const login = Buffer.from(`${CALDAV_LOGIN.username}:${CALDAV_LOGIN.password}`).toString('base64');
    const headers = { authorization: `Basic ${login}`, ...more };
    const response = await fetch(this.calendarUrl + name, { method, headers, body });
    if (!response.ok) throw new Error(`${method} ${name}: ${response.status}`);
    return response.text();
  }
}
