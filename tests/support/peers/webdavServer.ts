import { createHash } from 'node:crypto';
import { chmodSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { cleanUpOnce, removeFolder } from '../cleanUp';
import { findFreePort } from '../freePort';
import { startServerProcess } from './serverProcess';

/**
 * Two real servers that differ where it matters. Apache honours conditions and keeps the old file when an upload breaks
 * off; rclone ignores conditions, keeps half a file, and deletes the target of a move that comes twice.
 */
export const WEBDAV_SERVERS = ['apache', 'rclone'] as const;
export type WebDavServerKind = (typeof WEBDAV_SERVERS)[number];

export interface WebDavServer {
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
  /** Where the files below `baseUrl` are on the disk. */
  readonly folder: string;
  readonly stop: () => Promise<void>;
}

const LOGIN = { username: 'me', password: 'pw' } as const;

export async function startWebDavServer(kind: WebDavServerKind): Promise<WebDavServer> {
  const home = mkdtempSync(path.join(tmpdir(), 'zezar-dav-'));
  const folder = path.join(home, 'root', 'dav');
  mkdirSync(folder, { recursive: true });
  const port = await findFreePort();
  const end = await (kind === 'apache' ? startApache(home, folder, port) : startRclone(folder, port));
  const stop = cleanUpOnce(async () => {
    await end();
    await removeFolder(home);
  });
  return { baseUrl: `http://127.0.0.1:${port}/dav`, ...LOGIN, folder, stop };
}

function startRclone(folder: string, port: number) {
  const place = ['--addr', `127.0.0.1:${port}`, '--baseurl', '/dav'];
  const login = ['--user', LOGIN.username, '--pass', LOGIN.password];
  // Without its cache it sees what a test does to the files.
  const settings = ['--config', '', '--dir-cache-time', '0s'];
  return startServerProcess('rclone', ['serve', 'webdav', folder, ...place, ...login, ...settings], port);
}

const APACHE_MODULES = 'mpm_event authn_core authn_file authz_core authz_user auth_basic dav dav_fs'.split(
  ' ',
);

function startApache(home: string, folder: string, port: number) {
  // Started by root, it serves as another user.
  for (const opened of [home, folder]) chmodSync(opened, 0o777);
  const digest = createHash('sha1').update(LOGIN.password).digest('base64');
  writeFileSync(path.join(home, 'users'), `${LOGIN.username}:{SHA}${digest}\n`);
  writeFileSync(
    path.join(home, 'httpd.conf'),
    `ServerName localhost
Listen 127.0.0.1:${port}
PidFile pid
ErrorLog log
${APACHE_MODULES.map((name) => `LoadModule ${name}_module /usr/lib/apache2/modules/mod_${name}.so`).join('\n')}
DocumentRoot root
DavLockDB lock
<Location /dav>
  Dav On
  AuthType Basic
  AuthName dav
  AuthUserFile users
  Require valid-user
</Location>
`,
  );
  return startServerProcess('/usr/sbin/apache2', ['-d', home, '-f', 'httpd.conf', '-DFOREGROUND'], port);
}
