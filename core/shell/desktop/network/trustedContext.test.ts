/*
 * Runs two HTTPS servers with certificates of their own and names the first one's in
 * SSL_CERT_FILE, then compares what requests to them bring. The variable is set before the first
 * request, since getTrustedContext reads the environment once and keeps the result.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import https from 'node:https';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { makeCertificate } from '../../../../tests/support/certificate';
import { listenOnFreePort } from '../../../../tests/support/freePort';
import { SystemNetwork } from '../Network';

const folder = mkdtempSync(path.join(tmpdir(), 'zezar-certificates-'));
const servers: https.Server[] = [];

async function serve(name: string): Promise<string> {
  const place = path.join(folder, name);
  mkdirSync(place);
  makeCertificate(place, 'localhost');
  const [key, cert] = ['key.pem', 'cert.pem'].map((file) => readFileSync(path.join(place, file)));
  const server = https.createServer({ key, cert }, (_, response) => response.end('welcome'));
  servers.push(server);
  return `https://localhost:${await listenOnFreePort(server)}`;
}

let known = '';
let unknown = '';
beforeAll(async () => {
  [known, unknown] = [await serve('known'), await serve('unknown')];
  vi.stubEnv('SSL_CERT_FILE', path.join(folder, 'known', 'cert.pem'));
});
afterAll(() => {
  vi.unstubAllEnvs();
  // `close` alone would wait for connections that are kept alive.
  for (const server of servers) server.close().closeAllConnections();
  rmSync(folder, { recursive: true });
});

/**
 * A failure resolves to its message, so both outcomes can be compared as text.
 */
const ask = (url: string) =>
  new SystemNetwork({}).fetch(url).then(
    (response) => response.text(),
    (error: Error) => error.message,
  );

test('a home server is trusted where the system trusts it, and otherwise the reason is told', async () => {
  expect(await ask(known)).toBe('welcome');
  expect(await ask(unknown)).toContain('证书不受信任');
  // The same server under another host: its certificate is made for localhost, so the name is at
  // fault here.
  expect(await ask(known.replace('localhost', '127.0.0.1'))).toContain('另一个名称');
});
