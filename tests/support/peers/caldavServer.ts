import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { cleanUpOnce, removeFolder } from '../cleanUp';
import { findFreePort } from '../freePort';
import { startServerProcess } from './serverProcess';

export const CALDAV_LOGIN = { username: 'me', password: '密码 pw' } as const;

export interface CalDAVServer {
  readonly serverUrl: string;
  readonly stop: () => Promise<void>;
}

/** A real one: Radicale. */
export async function startCalDAVServer(): Promise<CalDAVServer> {
  const home = mkdtempSync(path.join(tmpdir(), 'zezar-caldav-'));
  const users = path.join(home, 'users');
  writeFileSync(users, `${CALDAV_LOGIN.username}:${CALDAV_LOGIN.password}\n`);
  const port = await findFreePort();
  const options = Object.entries({
    '--config': '',
    '--server-hosts': `127.0.0.1:${port}`,
    '--storage-filesystem-folder': path.join(home, 'calendars'),
    '--auth-type': 'htpasswd',
    '--auth-htpasswd-filename': users,
    '--auth-htpasswd-encryption': 'plain',
    '--auth-delay': '0',
  });
  const end = await startServerProcess('/usr/bin/python3', ['-m', 'radicale', ...options.flat()], port);
  const stop = cleanUpOnce(async () => {
    await end();
    await removeFolder(home);
  });
  return { serverUrl: `http://127.0.0.1:${port}/`, stop };
}

/** Another program that works in one calendar. */
export class OtherCalendarProgram {
  private constructor(private readonly calendarUrl: string) {}

  static async makeCalendar(calendarUrl: string): Promise<OtherCalendarProgram> {
    const program = new OtherCalendarProgram(calendarUrl);
    await program.ask('MKCALENDAR', '');
    return program;
  }

  async writeTodo(name: string, ...lines: readonly string[]): Promise<void> {
    const head = ['BEGIN:VCALENDAR', 'VERSION:2.0', 'PRODID:-//Other//EN', 'BEGIN:VTODO'];
    await this.ask('PUT', name, [...head, ...lines, 'END:VTODO', 'END:VCALENDAR', ''].join('\r\n'));
  }

  /** The lines of an item; without a name, those of the whole calendar. */
  async read(name = ''): Promise<string[]> {
    return (await this.ask('GET', name)).replaceAll('\r\n ', '').split('\r\n');
  }

  async change(name: string, from: string | RegExp, to: string): Promise<void> {
    await this.ask('PUT', name, (await this.read(name)).join('\r\n').replace(from, to));
  }

  private async ask(method: string, name: string, body?: string): Promise<string> {
    const login = Buffer.from(`${CALDAV_LOGIN.username}:${CALDAV_LOGIN.password}`).toString('base64');
    const headers = { authorization: `Basic ${login}` };
    const response = await fetch(this.calendarUrl + name, { method, headers, body });
    if (!response.ok) throw new Error(`${method} ${name}: ${response.status}`);
    return response.text();
  }
}
