/*
 * Starts a real browser with a fresh profile against a small local server and opens test windows
 * in it. Opening takes two paths that meet: the window system is told which window to expect,
 * while the browser is asked to open it and its page is found by the token of the window's spec.
 * The page's target and session are then handed to the window system, which answers the native
 * window. Everything started here is ended by a clean-up.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { BrowserProcess } from '../../../core/shell/thread/browser/BrowserProcess';
import { windowBrowserFlags } from '../../../core/shell/thread/browser/browserFlags';
import { prepareProfile } from '../../../core/shell/thread/browser/browserProfile';
import { findBrowser } from '../../../core/shell/thread/browser/findBrowser.mjs';
import { PageTargets } from '../../../core/shell/thread/browser/PageTargets';
import type { WindowLook, WindowSpec, WindowState } from '../../../core/shell/thread/protocol';
import type { WindowSystem } from '../../../core/shell/thread/windowSystem';
import { cleanUpOnce } from '../../support/cleanUp';
import { makeSpec, PLAIN_LOOK } from '../../support/windowSpec';
import { TestWindow } from './TestWindow';

/** Its text is needed: Chromium 150 can lose the first click on a page that has shown nothing yet. */
const page = `<!doctype html>
<title>Title of the page</title>
<style>html { background: white }</style>
<script>
  let clicks = 0;
  addEventListener('mousedown', () => clicks++);
</script>
Text`;

type Wishes = Partial<Omit<WindowSpec, 'look'>> & { readonly look?: Partial<WindowLook> };

/** The browser with the same small page behind every address, and nothing else of the program. */
export class TestBrowser {
  private constructor(
    private readonly process: BrowserProcess,
    private readonly targets: PageTargets,
    private readonly system: WindowSystem,
  ) {}

  static async start(system: WindowSystem): Promise<TestBrowser> {
    const server = createServer((_request, response) => {
      response.writeHead(200, { 'Content-Type': 'text/html' }).end(page);
    }).listen(0, '127.0.0.1');
    // Port 0 lets the system choose a free port, which is known only once the server listens.
    await once(server, 'listening');
    const { port } = server.address() as AddressInfo;

    const profileFolder = mkdtempSync(path.join(tmpdir(), 'zezar-x11-'));
    await prepareProfile(profileFolder);
    const program = findBrowser();
    if (!program) throw new Error('No browser is installed');
    const flags = windowBrowserFlags({ profileFolder, port, isHeadless: false });
    const browser = await BrowserProcess.start(program, flags);
    // Registered before the targets are watched, so the browser is ended even if that fails.
    cleanUpOnce(async () => {
      await browser.end();
      // Connections that are kept alive would otherwise hold the server open after close().
      server.closeAllConnections();
      server.close();
      // Tries again when the folder is busy or not yet empty.
      rmSync(profileFolder, { recursive: true, force: true, maxRetries: 20 });
    });
    return new TestBrowser(browser, await PageTargets.watch(browser.pipe), system);
  }

  /** Answers a window that stands hidden. `opening` runs right after the browser was asked for it. */
  async open({ look, ...wishes }: Wishes = {}, opening = (_token: string) => {}): Promise<TestWindow> {
    const place = { size: { width: 500, height: 350 }, position: { x: 200, y: 150 } };
    // The wishes come last and so override title, size and position. The look is taken out of them
    // and merged by itself, or a wish for one property of it would drop the plain rest.
    const spec = makeSpec(1, { title: 'Window', ...place, look: { ...PLAIN_LOOK, ...look }, ...wishes });
    const { token } = spec;
    const reports: WindowState[] = [];
    // Announced before the browser is asked, so that the window cannot appear before anybody
    // expects it.
    const takePage = this.system.expectWindow(spec, (state) => reports.push(state));
    this.process.openWindow(spec.address);
    opening(token);
    const targetId = await this.targets.find(token);
    const session = await this.process.pipe.attach(targetId);
    const native = await takePage({ targetId, session });
    const window = new TestWindow(native, session, reports);
    // Tests click and measure at once, so the page must have loaded at its full size first.
    await window.hasPage(spec.size);
    return window;
  }
}
