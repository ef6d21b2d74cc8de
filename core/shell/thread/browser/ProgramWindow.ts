/*
 * Joins a page and its system window into one object. `take` sets up what listens to the page
 * while it awaits the native window, and builds the object only when both are ready. Showing is
 * left to the owner: it waits for `painted` and then calls `showIfDue`, which does nothing if
 * `hide` came first.
 */
import type { Emit, WindowSpec } from '../protocol';
import type { NativeWindow } from '../windowSystem';
import type { BrowserPage } from './BrowserPage';
import type { DebuggingPipe } from './DebuggingPipe';
import { CloseGuard } from './page/CloseGuard';
import { guardFrames } from './page/frameGuard';
import { HiddenMark } from './page/HiddenMark';
import { PageNews } from './page/PageNews';
import { PageZoom } from './page/PageZoom';
import { hearSignals } from './page/pageSignals';

/** A window that stands: its page in the browser's hands, and the window itself in the system's. */
export class ProgramWindow {
  readonly zoom: PageZoom;
  readonly hiddenMark: HiddenMark;

  private constructor(
    readonly page: BrowserPage,
    readonly native: NativeWindow,
    readonly painted: Promise<void>,
    private readonly closeGuard: CloseGuard,
    private isDueToShow: boolean,
  ) {
    this.zoom = new PageZoom(page.session);
    this.hiddenMark = new HiddenMark(page.session);
  }

  static async take(
    { id, showsWhenPainted = false, takesEarlyWords = false }: WindowSpec,
    browser: DebuggingPipe,
    page: BrowserPage,
    takePage: (page: BrowserPage) => Promise<NativeWindow>,
    frameScript: string,
    emit: Emit,
  ): Promise<ProgramWindow> {
    const { session } = page;
    // The guard hears what the news make the page tell, so it comes first.
    const closeGuard = new CloseGuard(session, () => emit('closeRequested', { id }));
    // The promise's resolve function is brought out here so that PageNews can call it. It is set
    // at once, before PageNews gets it.
    let onPainted = () => {};
    const painted = new Promise<void>((resolve) => {
      onPainted = resolve;
    });
    // These run together, and only the native window is kept. If one fails, `take` rejects and
    // ProgramBrowser closes the page.
    const [native] = await Promise.all([
      takePage(page),
      new PageNews(session, id, emit, onPainted, takesEarlyWords ? 'firstPaint' : undefined).start(),
      guardFrames(browser, session, frameScript),
    ]);
    // Needs the native window, so it cannot join the group above.
    await hearSignals(session, native);
    return new ProgramWindow(page, native, painted, closeGuard, showsWhenPainted);
  }

  showIfDue(): void {
    if (this.isDueToShow) this.native.show(true);
  }

  hide(): void {
    // Otherwise a first paint that comes after hiding would bring the window back.
    this.isDueToShow = false;
    this.native.hide();
  }

  reload(): void {
    this.closeGuard.reload();
  }
}
