/*
 * Runs a real nginx with TLS on a given local port, out of a temporary folder that holds its
 * certificate, configuration and served files. The caller gets that folder, the certificate's path
 * and a function that ends it all.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir, userInfo } from 'node:os';
import path from 'node:path';
import { makeCertificate } from '../certificate';
import { removeFolder } from '../cleanUp';
import { startServerProcess } from './serverProcess';

export const NGINX_HOST = 'api.widget.test';

/** nginx with TLS under `NGINX_HOST`. It serves the files of its folder, and the given locations. */
export async function startNginx(port: number, locations: string) {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-nginx-'));
  makeCertificate(folder, NGINX_HOST);
  // Relative paths resolve against the `-p` folder, so `proxy_temp_path proxy;` keeps that scratch
  // data inside it too.
  const temporary = ['client_body', 'proxy', 'fastcgi', 'uwsgi', 'scgi'].map(
    (use) => `${use}_temp_path ${use};`,
  );
  writeFileSync(
    path.join(folder, 'nginx.conf'),
    `daemon off; master_process off; user ${userInfo().username}; pid nginx.pid;
     events {}
     http {
       access_log off; absolute_redirect off; ${temporary.join(' ')}
       server { listen 127.0.0.1:${port} ssl; ssl_certificate cert.pem; ssl_certificate_key key.pem; root .; ${locations} }
     }`,
  );
  const end = await startServerProcess(
    '/usr/sbin/nginx',
    ['-p', folder, '-c', 'nginx.conf', '-e', 'stderr'],
    port,
  );
  const stop = async () => {
    // The process goes first, as it works in the folder.
    await end();
    await removeFolder(folder);
  };
  return { folder, certificate: path.join(folder, 'cert.pem'), stop };
}
