/*
 * Plays a browser whose windows are real: a child process owns them, and this class answers the
 * protocol's messages by calling user32 on their handles. A window is opened by a wish sent to the
 * child, which answers with the handle; page then wraps that handle with a session. What a session
 * tells of bounds and state is read from the window each time, while the title is kept here and
 * written to the window when it changes. After hang neither the child nor a session answers, and
 * end is still needed to stop the child.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import type { FrameBounds } from '../../../core/shell/thread/browser/BrowserFrame';
import type { BrowserPage } from '../../../core/shell/thread/browser/BrowserPage';
import type { SystemLibraries } from '../../../core/shell/thread/win32/libraries';
import { endProcess } from '../../support/childProcess';
import type { NewWindow } from './otherProgram';

/** The browser of a display with so many pixels to a unit. */
const SCALE = 2;
/**
 * Numbers for ShowWindow: 9 restores, 6 minimizes, 3 maximizes. A full screen is played by a
 * maximized window.
 */
const SHOW = { normal: 9, minimized: 6, maximized: 3, fullscreen: 3 };

/** Another program with windows, and the part of the browser's debugging protocol that moves and names them. */
export class BrowserStandIn {
  private readonly calls;
  private isHanging = false;

  private constructor(
    { user32 }: SystemLibraries,
    private readonly process: ChildProcess,
  ) {
    this.calls = {
      show: user32<(window: number, how: number) => number>('int ShowWindow(uintptr, int)'),
      focus: user32<(window: number) => number>('int SetForegroundWindow(uintptr)'),
      setTitle: user32<(window: number, title: string) => number>('int SetWindowTextW(uintptr, str16)'),
      isMinimized: user32<(window: number) => number>('int IsIconic(uintptr)'),
      isMaximized: user32<(window: number) => number>('int IsZoomed(uintptr)'),
      getArea: user32<(window: number, edges: Int32Array) => number>(
        'int GetWindowRect(uintptr, _Out_ int32 *)',
      ),
      move: user32<(...args: number[]) => number>('int MoveWindow(uintptr, int, int, int, int, int)'),
    };
  }

  static async start(libraries: SystemLibraries): Promise<BrowserStandIn> {
    // Starts the script of this very process once more. The extra argument tells it to be the
    // other program instead of running tests.
    const child = fork(process.argv[1] ?? '', ['other program']);
    await once(child, 'spawn');
    return new BrowserStandIn(libraries, child);
  }

  get processId(): number {
    return this.process.pid ?? 0;
  }

  async open(window: NewWindow): Promise<number> {
    return this.ask(window);
  }

  /** From then on nothing is answered. */
  async hang(): Promise<void> {
    // Sessions fall silent first. The child still sends one last message before its endless loop,
    // so this promise resolves once it has the wish.
    this.isHanging = true;
    await this.ask('hang');
  }

  end(): Promise<void> {
    return endProcess(this.process);
  }

  /** The page in such a window. */
  page(window: number, title: string): BrowserPage {
    const { calls } = this;
    const document = {
      get title() {
        return title;
      },
      set title(wish: string) {
        title = wish;
        calls.setTitle(window, wish);
      },
    };
    const answer = (
      method: string,
      params: { bounds?: Partial<FrameBounds>; expression?: string },
    ): unknown => {
      if (method === 'Browser.getWindowForTarget') return { windowId: window };
      if (method === 'Browser.getWindowBounds') return { bounds: this.getBounds(window) };
      if (method === 'Browser.setWindowBounds') this.setBounds(window, params.bounds ?? {});
      if (method === 'Page.bringToFront') calls.focus(window);
      if (method !== 'Runtime.evaluate') return {};
      // Evaluates the expression with the object above as its document. For document.title = 'x'
      // the setter renames the real window, and the value is 'x'.
      return { result: { value: new Function('document', `return ${params.expression}`)(document) } };
    };
    const session = {
      send: <Answer>(method: string, params = {}) =>
        new Promise<Answer>((resolve) => {
          // While it hangs, the promise is never settled, and whoever awaits it waits forever.
          if (!this.isHanging) resolve(answer(method, params) as Answer);
        }),
      on: () => () => {},
    };
    return { targetId: String(window), session };
  }

  private async ask(wish: NewWindow | 'hang'): Promise<number> {
    this.process.send(wish);
    // Answers carry no number: the next message counts as the answer. One request has to be
    // finished before another is sent.
    const [answer]: number[] = await once(this.process, 'message');
    return answer ?? 0;
  }

  private getBounds(window: number): FrameBounds {
    const edges = new Int32Array(4);
    this.calls.getArea(window, edges);
    // The result of map is an Int32Array again, so fractions are cut off: edges of 100 and 701
    // pixels become 50 and 350.
    const [left = 0, top = 0, right = 0, bottom = 0] = edges.map((pixel) => pixel / SCALE);
    const isMaximized = this.calls.isMaximized(window);
    // A full screen is never told; it reads as maximized.
    const windowState = this.calls.isMinimized(window) ? 'minimized' : isMaximized ? 'maximized' : 'normal';
    return { left, top, width: right - left, height: bottom - top, windowState };
  }

  /** As the browser does it, also with a hidden window: each state shows it. */
  private setBounds(window: number, { windowState, ...bounds }: Partial<FrameBounds>): void {
    // A state goes alone: bounds that come with it are ignored.
    if (windowState) this.calls.show(window, SHOW[windowState]);
    else {
      // Missing bounds are filled in from the present ones. With left 120 alone, the window moves
      // to pixel 240 and keeps its top and size.
      const { left, top, width, height } = { ...this.getBounds(window), ...bounds };
      this.calls.move(window, ...[left, top, width, height].map((unit) => unit * SCALE), 1);
    }
  }
}
