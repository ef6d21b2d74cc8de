import type { Connection } from '../Connection';
import type { PixelPoint } from '../input/pointer';

/** The browser maps a window some 40 ms after it has created it. */
const MAP_PATIENCE_MS = 500;
const UNMAPPED = 0;

/** A window that the browser believes shown and that nobody sees, because it lies in one that is never mapped. */
export class HeldWindow {
  private readonly stop: () => void;

  constructor(
    private readonly connection: Connection,
    readonly id: number,
    holder: number,
  ) {
    const { X, root } = connection;
    this.stop = connection.listen(id, (event) => {
      if (event.name !== 'ReparentNotify' || event.parent === holder || event.parent === root) return;
      // On a busy computer the window manager was faster, and has given the window a frame.
      connection.withdraw(id);
    });
    X.ReparentWindow(id, holder, 0, 0);
  }

  /** What the browser writes to a window until it maps it would undo what is written there before. */
  async waitForBrowser(): Promise<void> {
    const { X } = this.connection;
    const mapped = new Promise<void>((resolve) => {
      const stop = this.connection.listen(this.id, (event) => {
        if (event.name === 'MapNotify') finish();
      });
      // In vain when the window manager has mapped and unmapped the window already.
      const timer = setTimeout(() => finish(), MAP_PATIENCE_MS);
      const finish = () => {
        clearTimeout(timer);
        stop();
        resolve();
      };
    });
    const { mapState } = await this.connection.ask<{ mapState: number }>((reply) =>
      X.GetWindowAttributes(this.id, reply),
    );
    if (mapState === UNMAPPED) await mapped;
  }

  /** Shows it for the first time. */
  release({ x, y }: PixelPoint): void {
    const { X, root } = this.connection;
    this.stop();
    X.ReparentWindow(this.id, root, x, y);
    // It is mapped by now, unless the window manager had it in hand.
    X.MapWindow(this.id);
  }
}
