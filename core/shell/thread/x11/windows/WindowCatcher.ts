import x11, { type Event } from 'x11';
import { OPEN_TIMEOUT_MS } from '../../browser/PageTargets';
import type { Connection } from '../Connection';
import { HeldWindow } from './HeldWindow';

const { FocusChange, PropertyChange, StructureNotify } = x11.eventMask;

/**
 * Catches windows of the browser between their creation and their first picture, and puts them into a holder that is
 * never shown. Their pages load and paint there all the same.
 */
export class WindowCatcher {
  private readonly holder: number;
  /** Who waits, by the token in the address of the window's page. */
  private readonly expected = new Map<string, (window: HeldWindow) => void>();
  /** New windows whose name has not been read yet. */
  private readonly candidates = new Set<number>();

  constructor(private readonly connection: Connection) {
    const { X, root } = connection;
    this.holder = X.AllocID();
    X.CreateWindow(this.holder, root, 0, 0, 1, 1);
    X.on('event', (event) => this.hear(event));
  }

  /** To be called before the browser opens the window. Settles once the window lies in the holder. */
  async expect(token: string): Promise<HeldWindow> {
    const window = await new Promise<HeldWindow>((resolve, reject) => {
      const timer = setTimeout(() => {
        this.forget(token);
        reject(new Error('The window did not open'));
      }, OPEN_TIMEOUT_MS);
      this.expected.set(token, (caught) => {
        clearTimeout(timer);
        resolve(caught);
      });
      this.connection.hearNewWindows(true);
    });
    await window.waitForBrowser();
    return window;
  }

  private forget(token: string): void {
    this.expected.delete(token);
    if (this.expected.size > 0) return;
    this.connection.hearNewWindows(false);
    this.candidates.clear();
  }

  private hear(event: Event): void {
    if (event.name === 'CreateNotify' && event.parent === this.connection.root && !event.overrideRedirect) {
      this.candidates.add(event.wid);
      const eventMask = PropertyChange | StructureNotify | FocusChange;
      this.connection.X.ChangeWindowAttributes(event.wid, { eventMask });
      // The name may stand there already, or come in a moment.
      void this.examine(event.wid);
    }
    if (event.name === 'PropertyNotify' && this.candidates.has(event.wid)) void this.examine(event.wid);
  }

  private async examine(window: number): Promise<void> {
    // The browser names a window after the address that it was opened with, with underscores for slashes.
    const name = await this.connection.read(window, 'WM_CLASS').catch(() => undefined);
    if (name?.length === 0 || !this.candidates.delete(window)) return;

    const token = [...this.expected.keys()].find((expected) => name?.includes(`_w_${expected}`));
    const caught = token && this.expected.get(token);
    if (!caught) {
      this.connection.X.ChangeWindowAttributes(window, { eventMask: 0 });
      return;
    }
    this.forget(token);
    caught(new HeldWindow(this.connection, window, this.holder));
  }
}
