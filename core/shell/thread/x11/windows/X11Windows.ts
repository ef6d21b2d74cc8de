/*
 * Gives the shell its windows, displays and pointer position on an X server, over the one
 * connection in `tools`. A window is expected by its token first; the function that comes back
 * then waits for the catcher and wraps what it caught. Closing ends the shared connection, so it
 * comes last.
 */
import type { Point } from '../../../../../common/types/system/window';
import type { Display } from '../../../types/windows';
import type { BrowserPage } from '../../browser/BrowserPage';
import type { WindowAbilities, WindowSpec, WindowState } from '../../protocol';
import type { NativeWindow, WindowSystem } from '../../windowSystem';
import type { Displays } from '../displays/Displays';
import { readPointer } from '../input/pointer';
import { WindowCatcher } from './WindowCatcher';
import type { WindowTools } from './WindowTools';
import { X11Window } from './X11Window';

/** The browser's windows under X. */
export class X11Windows implements WindowSystem {
  private readonly catcher: WindowCatcher;

  constructor(
    private readonly tools: WindowTools,
    private readonly displays: Displays,
    readonly abilities: WindowAbilities,
  ) {
    this.catcher = new WindowCatcher(tools.connection);
  }

  /**
   * Undefined while the list of displays is empty; otherwise the factor of the first one, wherever
   * a window lies.
   */
  get browserScale(): number | undefined {
    return this.displays.current[0]?.scaleFactor;
  }

  getDisplays(): readonly Display[] {
    return this.displays.current;
  }

  async getPointer(): Promise<Point> {
    return this.tools.scale.toPoint(await readPointer(this.tools.connection));
  }

  expectWindow(
    spec: WindowSpec,
    report: (state: WindowState) => void,
  ): (page: BrowserPage) => Promise<NativeWindow> {
    const caught = this.catcher.expect(spec.token);
    caught.catch(() => {}); // told to whoever asks for the window
    // The page is not needed here: the token finds the window. A failed catch rejects at this
    // await.
    return async () => new X11Window(this.tools, await caught, spec, report);
  }

  close(): void {
    this.tools.connection.close();
  }
}
