/*
 * Gives the tests of a file a WebDAV server reached through a proxy that can be told to fail, and
 * direct access to the files on its disk. The hooks start both once, empty them before each test
 * and stop them at the end. `account` is for the client under test, while `read` and `write` go
 * round the proxy and the protocol.
 */
import { chmodSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterAll, beforeAll, beforeEach } from 'vitest';
import { type FaultyProxy, startFaultyProxy } from './faultyProxy';
import { startWebDavServer, type WebDavServer, type WebDavServerKind } from './webdavServer';

/** One real server behind a faulty proxy for the tests of a file; each finds it empty. */
export function useWebDav(kind: WebDavServerKind): TestWebDav {
  // Returned before anything runs: `account`, `proxy` and `folder` throw until `beforeAll` has
  // finished, so read them inside a test or hook.
  const dav = new TestWebDav();
  if (process.platform !== 'linux') {
    beforeEach(({ skip }) => skip('The servers are installed on Linux only'));
    return dav;
  }
  beforeAll(() => dav.start(kind));
  beforeEach(() => dav.reset());
  afterAll(() => dav.stop());
  return dav;
}

export class TestWebDav {
  private running?: { readonly server: WebDavServer; readonly proxy: FaultyProxy };

  async start(kind: WebDavServerKind): Promise<void> {
    const server = await startWebDavServer(kind);
    this.running = { server, proxy: await startFaultyProxy(server.baseUrl) };
  }

  async stop(): Promise<void> {
    // The proxy goes before the server it leads to. If `start` failed, `running` is unset and
    // nothing happens here.
    await this.running?.proxy.stop();
    await this.running?.server.stop();
  }

  /** Leads through the proxy. */
  get account() {
    const { server, proxy } = this.parts;
    return { baseUrl: proxy.baseUrl, username: server.username, password: server.password };
  }

  get proxy(): FaultyProxy {
    return this.parts.proxy;
  }

  get folder(): string {
    return this.parts.server.folder;
  }

  /** From the server's disk; nothing when there is no such file. */
  read(remotePath: string): string | undefined {
    const file = path.join(this.folder, remotePath);
    return existsSync(file) ? readFileSync(file, 'utf8') : undefined;
  }

  /** As another device would. */
  write(remotePath: string, content: string | Uint8Array): void {
    const file = path.join(this.folder, remotePath);
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, content);
    // The server may run as another user.
    for (let opened = file; opened.length > this.folder.length; opened = path.dirname(opened)) {
      // For `a/b.txt` this opens the file, then `a`, and stops before the served folder itself.
      chmodSync(opened, 0o777);
    }
  }

  reset(): void {
    this.proxy.reset();
    // Only the contents go; the running server still needs the folder.
    for (const name of readdirSync(this.folder)) rmSync(path.join(this.folder, name), { recursive: true });
  }

  private get parts() {
    if (!this.running) throw new Error('The server has not been started');
    return this.running;
  }
}
