import type { DesktopCardEntry } from '../../../common/types/widgets/desktopCard';
import type { DesktopWindow } from '../../shell';
import { Delay } from '../windows/Delay';

const SAVE_DELAY_MS = 400;

/** "removed" by the user, "replaced" by a new window of the same card, or "destroyed" without a question. */
export type CardEnd = 'removed' | 'replaced' | 'destroyed';

export interface OpenCardListener {
  onChange(changes: Partial<Pick<DesktopCardEntry, 'bounds' | 'layer'>>): void;
  onEnd(end: CardEnd): void;
}

/** Watches the window of a card: where the user puts it, and how it ends. */
export class OpenCard {
  private readonly saving = new Delay();
  private end: CardEnd = 'destroyed';

  constructor(
    readonly window: DesktopWindow,
    private readonly listener: OpenCardListener,
  ) {
    const saveSoon = () => this.saving.start(SAVE_DELAY_MS, () => this.saveBounds());
    window.on('move', saveSoon);
    window.on('resize', saveSoon);
    window.on('always-on-top-changed', (isOnTop) => {
      listener.onChange({ layer: isOnTop ? 'top' : 'desktop' });
      window.send('window:always-on-top-changed', isOnTop);
    });
    window.on('minimize', () => setImmediate(() => this.stayOnDesktop()));
    window.on('close', () => {
      if (this.end === 'destroyed') this.end = 'removed';
    });
    window.on('closed', () => {
      this.saving.cancel();
      listener.onEnd(this.end);
    });
  }

  /** The window is about to make way for another. */
  markReplaced(): void {
    this.end = 'replaced';
  }

  savePendingBounds(): void {
    if (this.saving.isPending) this.saveBounds();
  }

  saveBounds(): void {
    this.saving.cancel();
    this.listener.onChange({ bounds: this.window.getBounds() });
  }

  /** Some systems show the desktop by minimising every window. A card belongs to what the user wanted to see. */
  private stayOnDesktop(): void {
    if (this.window.isDestroyed() || this.window.isAlwaysOnTop()) return;
    this.window.restore();
    this.window.showWithoutFocus();
  }
}
