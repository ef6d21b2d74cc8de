/*
 * Starts a page server and the built worker thread, passes the tests' commands to the thread and
 * keeps its events in a queue. A test calls start, then startBrowser, then open. next takes a
 * fitting report out of the queue or waits for one, while has just looks. The pages themselves are
 * reached past the thread, by Playwright over the browser's debugging port.
 */
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { Worker } from 'node:worker_threads';
import { chromium, type Page } from 'playwright-core';
import type {
  DesktopCommands,
  DesktopEvents,
  StartAnswer,
  StartOptions,
  WindowSpec,
} from '../../../core/shell/thread/protocol';
import { callCommands, type Remote } from '../../../core/shell/thread/rpc';
import { inProject } from '../../../scripts/paths.mjs';
import { cleanUpOnce } from '../../support/cleanUp';
import { waitFor } from '../../support/waitFor';
import { makeSpec } from '../../support/windowSpec';

/**
 * Without a name, event and payload are two independent unions, so comparing the event does not
 * narrow the payload and next has to cast.
 */
interface Report<Name extends keyof DesktopEvents = keyof DesktopEvents> {
  readonly event: Name;
  readonly payload: DesktopEvents[Name];
}

/** The built desktop thread with a stand-in for the core's page server. */
export class TestedDesktop {
  private readonly reports: Report[] = [];

  private constructor(
    readonly thread: Remote<DesktopCommands>,
    readonly options: StartOptions,
    readonly stop: () => Promise<void>,
  ) {}

  static async start(answer: RequestListener, isHeadless = false): Promise<TestedDesktop> {
    const server = createServer(answer).listen(0, '127.0.0.1');
    await once(server, 'listening');
    const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-desktop-'));
    const worker = new Worker(inProject('dist-core', 'desktop-thread.js'));
    const desktop: TestedDesktop = new TestedDesktop(
      callCommands<DesktopCommands, DesktopEvents>(worker, (event, payload) => {
        // Runs only when the worker sends something, which is after the constructor has returned
        // and desktop is set.
        desktop.reports.push({ event, payload });
      }),
      {
        userDataFolder,
        port: (server.address() as AddressInfo).port,
        cookie: { name: 'key', value: 'secret' },
        isHeadless,
        frameScript: inProject('dist-core', 'frame-guard.js'),
        debuggingPort: 0, // any that is free
      },
      cleanUpOnce(async () => {
        // The thread is asked to stop before its worker is terminated, and the folder goes last
        // because the browser's data lies in it. Closing the connections keeps idle ones from
        // holding the server open.
        await desktop.thread.stop();
        await worker.terminate();
        server.closeAllConnections();
        server.close();
        rmSync(userDataFolder, { recursive: true, force: true, maxRetries: 20 });
      }),
    );
    return desktop;
  }

  /** Starts the browser, again after it died. */
  startBrowser(): Promise<StartAnswer> {
    return this.thread.start(this.options);
  }

  /** Opens a window, hidden as ever, and waits until its page has loaded. */
  async open(id: number, change: Partial<WindowSpec> = {}): Promise<Page> {
    const spec = makeSpec(id, change);
    await this.thread.openWindow(spec);
    // This takes the report away, so a later wait for this window's pageLoaded means a reload.
    await this.next('pageLoaded', (loaded) => loaded.id === id);
    return this.findPage(spec.token);
  }

  /** Each report is handed out once. */
  next<Name extends keyof DesktopEvents>(
    event: Name,
    fits: (payload: DesktopEvents[Name]) => boolean = () => true,
  ): Promise<DesktopEvents[Name]> {
    const isWanted = (report: Report): report is Report<Name> =>
      report.event === event && fits(report.payload as DesktopEvents[Name]);
    return waitFor(
      event,
      () => {
        // The oldest fitting report is taken; those passed over stay for other calls, in their
        // order.
        const index = this.reports.findIndex(isWanted);
        return index === -1 ? undefined : (this.reports.splice(index, 1)[0] as Report<Name>).payload;
      },
      10_000,
    );
  }

  /** Whether there is such a report that nobody has asked for. */
  has(event: keyof DesktopEvents): boolean {
    // Does not wait: false says only that none is in the queue so far.
    return this.reports.some((report) => report.event === event);
  }

  private async findPage(token: string): Promise<Page> {
    // Chromium writes the port it chose into the first line of this file in its data folder.
    const file = path.join(this.options.userDataFolder, 'browser', 'DevToolsActivePort');
    const [port] = readFileSync(file, 'utf8').split('\n');
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`, { noDefaults: true });
    const [context] = browser.contexts();
    // With a listener the tool leaves the pages' questions to the program.
    context?.on('dialog', () => {});
    // The page may not be listed at once. Its address holds the token from the window's spec,
    // which tells it from other pages.
    return waitFor('the page', () => context?.pages().find((page) => page.url().includes(token)));
  }
}
