import type { Handle, WindowCalls } from './windowCalls';

/** Knows in which window the user works: the browser gives the focus to each new one, also when it is not to show yet. */
export class Foreground {
  private window: Handle = 0;
  private isBusy = false;

  constructor(private readonly calls: WindowCalls) {}

  /** A window that is opening just now has only taken the focus from the one that is known. */
  remember(isOpening: (window: Handle) => boolean): void {
    const window = this.calls.getForeground();
    if (window && !isOpening(window)) this.window = window;
  }

  /** The system may refuse, and the window's program may take its time. */
  giveBack(): void {
    const { window, calls } = this;
    if (this.isBusy || window === calls.getForeground() || !calls.isVisible(window)) return;
    this.isBusy = true;
    const done = () => {
      this.isBusy = false;
    };
    calls.setForeground(window).then(done, done);
  }
}
