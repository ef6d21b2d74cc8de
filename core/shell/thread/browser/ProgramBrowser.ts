/*
 * Starts a browser process, readies it over its pipe, and keeps the windows it shows by their id.
 * A new window's address is noted first, then the window system is told to expect it, the page is
 * opened and attached, and the finished ProgramWindow is stored until its page goes or the browser
 * exits. While a window opens it is known by its address, afterwards by its page's id. State
 * changes and closings go out through `emit`.
 */
import { readFile } from 'node:fs/promises';
import { PAGE_HOST, PAGE_ORIGIN } from '../../../../common/addresses';
import type { Emit, StartOptions, WindowSpec } from '../protocol';
import type { WindowSystem } from '../windowSystem';
import { BrowserProcess } from './BrowserProcess';
import { windowBrowserFlags } from './browserFlags';
import { prepareProfile, removeStatistics } from './browserProfile';
import type { DebuggingPipe } from './DebuggingPipe';
import { PageTargets, type TargetInfo } from './PageTargets';
import { ProgramWindow } from './ProgramWindow';
import { SessionEndedError, tell } from './ProtocolSession';
import { drawsSlowly, markSlowDrawing } from './page/markSlowDrawing';
import { hearNotificationClicks } from './pageNotifications';
import { allowOnlyNeeded } from './permissions';
import { refuseStrayPages } from './strayPages';
import { UtilityPage } from './UtilityPage';
import { findProfileFolder } from './writableFolders';

/** The browser that shows the program's windows. */
export class ProgramBrowser {
  /** Settles when the browser has ended and its windows with it. */
  readonly exited: Promise<void>;
  readonly utilityPage: UtilityPage;
  private readonly windows = new Map<number, ProgramWindow>();
  /** The addresses of the windows that are on their way. */
  private readonly opening = new Set<string>();
  /**
   * Asked once for the whole browser; each window waits for the same answer.
   */
  private readonly drawsSlowly: Promise<boolean>;
  private isEnding = false;

  private constructor(
    private readonly process: BrowserProcess,
    private readonly profileFolder: string,
    private readonly targets: PageTargets,
    private readonly system: WindowSystem,
    private readonly isHeadless: boolean,
    private readonly frameScript: string,
    private readonly emit: Emit,
  ) {
    this.utilityPage = new UtilityPage(process.pipe, (session) => hearNotificationClicks(session, emit));
    // A browser that doesn't tell is taken for a fast one.
    this.drawsSlowly = drawsSlowly(process.pipe).catch(() => false);
    // Once the pipe has ended, its listeners are cleared and no page is reported gone any more, so
    // the windows that are left are let go here.
    this.exited = process.exited.then(() => {
      for (const window of this.windows.values()) window.native.forget();
      this.windows.clear();
    });
  }

  static async start(
    program: string,
    options: StartOptions,
    system: WindowSystem,
    emit: Emit,
  ): Promise<ProgramBrowser> {
    const profileFolder = findProfileFolder(program, options.userDataFolder);
    // Must come before the process starts: it removes the lock files and kills a browser that
    // still holds this folder.
    await prepareProfile(profileFolder);
    // Undefined leaves the scale flag out of the command line.
    const scaleFactor = options.isHeadless ? undefined : system.browserScale;
    const flags = windowBrowserFlags({ ...options, profileFolder, scaleFactor });
    const process = await BrowserProcess.start(program, flags);
    const { pipe } = process;
    try {
      // None of these needs another's result, so they run together. `start` returns only after all
      // of them, so the cookie is set before a window can be opened.
      const [targets, frameScript] = await Promise.all([
        PageTargets.watch(pipe),
        readFile(options.frameScript, 'utf8'),
        letIn(pipe, options.cookie),
        allowOnlyNeeded(pipe, PAGE_ORIGIN),
        pipe.send('Browser.setDownloadBehavior', { behavior: 'deny' }),
      ]);
      const browser = new ProgramBrowser(
        process,
        profileFolder,
        targets,
        system,
        options.isHeadless,
        frameScript,
        emit,
      );
      // Needs the finished object, because the check looks into its lists of windows.
      await refuseStrayPages(pipe, (page) => browser.isWindow(page));
      return browser;
    } catch (error) {
      // The caller gets no object to end the browser with, so a start that fails halfway has to
      // end the process itself.
      await process.end();
      throw error;
    }
  }

  get pipe(): DebuggingPipe {
    return this.process.pipe;
  }

  /** Of the process that owns the windows; the one that was started may have handed over to another. 0 when unknown. */
  async getProcessId(): Promise<number> {
    const { processInfo } = await this.pipe
      .send<{ processInfo: readonly { type: string; id: number }[] }>('SystemInfo.getProcessInfo')
      .catch(() => ({ processInfo: [] })); // a browser that has no such command can still show windows
    return processInfo.find(({ type }) => type === 'browser')?.id ?? 0;
  }

  getWindow(id: number): ProgramWindow | undefined {
    return this.windows.get(id);
  }

  async openWindow(spec: WindowSpec): Promise<void> {
    this.opening.add(spec.address);
    // The address goes on failure too. On success the window is already in `windows`, so
    // `isWindow` knows the page without a gap.
    await this.addWindow(spec).finally(() => this.opening.delete(spec.address));
  }

  private isWindow({ targetId, url }: TargetInfo): boolean {
    // The address serves while the page's id is still unknown. Later the id counts, whatever the
    // page's address has become.
    return this.opening.has(url) || [...this.windows.values()].some(({ page }) => page.targetId === targetId);
  }

  private async addWindow(spec: WindowSpec): Promise<void> {
    const { id } = spec;
    // The system is told before the page opens, so that it can recognise the window when it
    // appears. A state may come before the window is in the map: the mark is then skipped, but the
    // event still goes out.
    const takePage = this.system.expectWindow(spec, (state) => {
      this.windows.get(id)?.hiddenMark.follow(state.isVisible);
      this.emit('windowState', { id, state });
    });
    const targetId = await this.openPage(spec);
    try {
      const page = { targetId, session: await this.pipe.attach(targetId) };
      const window = await ProgramWindow.take(spec, this.pipe, page, takePage, this.frameScript, this.emit);
      this.windows.set(id, window);
      // Not awaited, so that a late answer does not hold up the window.
      void this.drawsSlowly.then((isSlow) => isSlow && markSlowDrawing(page.session));
      const { abilities } = window.native;
      if (abilities) this.emit('windowAbilities', { id, abilities });
      // It may have gone by then.
      void window.painted.then(() => this.windows.get(id)?.showIfDue());
    } catch (error) {
      // The page is already open but has no entry in `windows`, so `closeWindow` could not reach
      // it. The error still goes on to the caller.
      tell(this.pipe, 'Target.closeTarget', { targetId });
      throw error;
    }
    // Stands after the window is stored, so that the callback finds it. If the page went during
    // the steps above, the callback runs at once and clears up just the same.
    this.targets.whenGone(targetId, () => {
      this.windows.get(id)?.native.forget();
      this.windows.delete(id);
      // When everything ends, no single window was closed.
      if (!this.isEnding) this.emit('windowClosed', { id });
    });
  }

  /** Asks nobody. */
  closeWindow(id: number): void {
    const window = this.windows.get(id);
    if (!window) return;
    const { native, page } = window;
    const close = () => tell(this.pipe, 'Target.closeTarget', { targetId: page.targetId });
    // Closes whether the preparation succeeds or fails. The entry in `windows` stays until the
    // browser reports the page gone.
    if (native.prepareToClose) native.prepareToClose().then(close, close);
    else close();
  }

  end(): Promise<void> {
    // Set before the process ends, because pages may be reported gone while it does.
    this.isEnding = true;
    return this.process.end();
  }

  /** Answers the id of the page. */
  private async openPage({ address, token, size }: WindowSpec): Promise<string> {
    if (this.isHeadless) {
      const { width, height } = size;
      const wish = { url: address, newWindow: true, width, height };
      return (await this.pipe.send<{ targetId: string }>('Target.createTarget', wish)).targetId;
    }
    // This start brings back no page id, unlike the headless way above, so the page is found by
    // the token in its address.
    void this.process.openWindow(address).then(() => removeStatistics(this.profileFolder));
    // Without this, a browser that ends now would keep the caller waiting for the full 40 seconds
    // of `find`. The race also handles the rejection that comes when the browser exits long after
    // the page was found.
    const ended = this.exited.then(() => {
      throw new SessionEndedError('The browser has ended');
    });
    return Promise.race([this.targets.find(token), ended]);
  }
}

/** The cookie that the core's server asks for. It never stands on a command line or in an address. */
async function letIn(browser: DebuggingPipe, { name, value }: StartOptions['cookie']): Promise<void> {
  // `httpOnly` hides the cookie from scripts in the pages, and `Strict` keeps it out of requests
  // that another site sets off.
  const cookie = { name, value, domain: PAGE_HOST, path: '/', httpOnly: true, sameSite: 'Strict' };
  await browser.send('Storage.setCookies', { cookies: [cookie] });
}
