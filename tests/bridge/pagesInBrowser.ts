/*
 * Builds the page's bridge script, serves a throwaway page from a real LoopbackPageServer and
 * opens it in a real browser. The browser never connects to the server directly: it resolves
 * PAGE_HOST to a small TCP relay, which forwards to the server's port, so a test can cut
 * connections while both ends keep running. PagesInBrowser.start sets up the server, the relay and
 * the browser in that order, since each needs the port of the one before. After that, open admits
 * one window per call, and stop ends the browser, the server and the folder.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { build } from 'esbuild';
import { type BrowserContext, chromium, type Page } from 'playwright-core';
import { PAGE_HOST } from '../../common/addresses';
import type { PageRequests } from '../../core/shell/server/bridge/PageRequests';
import { LoopbackPageServer } from '../../core/shell/server/LoopbackPageServer';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';

const POLICY = "default-src 'self'; style-src 'unsafe-inline'; frame-ancestors 'none'";

interface ServedPage {
  readonly server: LoopbackPageServer;
  readonly port: number;
  stop(): Promise<void>;
}

/** Serves one small page, which runs `script` as its own, after the bridge. */
export async function servePage(requests: PageRequests, body: string, script: string): Promise<ServedPage> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-bridge-'));
  // The policy lets scripts come from the page's own origin only, so an inline script would not
  // run. That is why the test's script gets a file.
  const html = `<!doctype html><html><head><script src="/page.js"></script></head><body>${body}</body></html>`;
  writeFileSync(path.join(folder, 'index.html'), html);
  writeFileSync(path.join(folder, 'page.js'), script);
  const bridgeScript = path.join(folder, 'bridge.js');
  // Resolved against the working directory, so tests have to run from the project's root.
  const entryPoints = [path.resolve('core/shell/page/index.ts')];
  await build({ entryPoints, outfile: bridgeScript, bundle: true, format: 'iife', target: 'chrome120' });

  const server = new LoopbackPageServer({ pagesFolder: folder, bridgeScript, requests });
  server.addresses.setHeaderHook((url, headers) =>
    url.startsWith('app://widget') ? headers : { ...headers, 'Content-Security-Policy': POLICY },
  );
  const port = await server.start();
  const stop = async () => {
    await server.stop();
    rmSync(folder, { recursive: true });
  };
  return { server, port, stop };
}

/** A served page, and a browser that is let in as the program's own. */
export class PagesInBrowser {
  private constructor(
    readonly server: LoopbackPageServer,
    readonly context: BrowserContext,
    /** Ends all connections between the two. New ones can be made. */
    readonly cutConnections: () => void,
    readonly stop: () => Promise<void>,
  ) {}

  static async start(requests: PageRequests, body: string, script: string): Promise<PagesInBrowser> {
    const { server, port, stop } = await servePage(requests, body, script);
    const line = await openLine(port);
    const browser = await chromium.launch({
      executablePath: findBrowser(),
      args: [`--host-resolver-rules=MAP ${PAGE_HOST} 127.0.0.1:${line.port}`],
    });
    const context = await browser.newContext();
    // The spread comes first, so the domain and path given here win over any in the server's
    // cookie.
    const cookie = { ...server.cookie, domain: PAGE_HOST, path: '/' };
    await context.addCookies([{ ...cookie, httpOnly: true, sameSite: 'Strict' }]);
    return new PagesInBrowser(server, context, line.cut, async () => {
      await browser.close();
      await stop();
    });
  }

  /** Opens the page of a new window and waits until it has loaded and has its bridge. */
  async open(windowId: number): Promise<Page> {
    const admission = {
      windowId,
      page: 'index',
      query: { type: 'note' },
      isFrameless: true,
      canStayOnTop: true,
    } as const;
    const page = await this.context.newPage();
    // Listens before the navigation, as the bridge may connect while goto is still waiting and the
    // event would be lost. The event is not matched to windowId, so calls must not overlap.
    const isConnected = once(this.server, 'connected');
    await page.goto(this.server.admitWindow(admission).address);
    await isConnected;
    return page;
  }
}

/** Stands between browser and server, so that a test can cut what runs through it. */
async function openLine(serverPort: number): Promise<{ port: number; cut: () => void }> {
  const sockets = new Set<Socket>();
  const line = createServer((near) => {
    const far = connect(serverPort, '127.0.0.1');
    near.pipe(far).pipe(near);
    for (const [socket, other] of [
      [near, far],
      [far, near],
    ] as const) {
      // Both ends of a pair are kept, and when one closes it takes the other along, so neither
      // side is left with a half-open connection.
      sockets.add(socket);
      // A socket error without a listener would end the test process; the close event that follows
      // does the tidying.
      socket.on('error', () => {});
      socket.on('close', () => {
        sockets.delete(socket);
        other.destroy();
      });
    }
  });
  // Port 0 lets the system choose a free one, and unref lets the process end while the relay still
  // listens.
  line.listen(0, '127.0.0.1').unref();
  await once(line, 'listening');
  const cut = () => {
    for (const socket of sockets) socket.destroy();
  };
  return { port: (line.address() as AddressInfo).port, cut };
}
