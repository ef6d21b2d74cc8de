import { type DesktopWindow, getShell } from '../../shell';
import { onPageEnd } from '../onPageEnd';

type Card = readonly [conversationId: string, actionId: string];

/** Only the page that began a card reports its end. This notices when that page goes before it has. */
export class RunningCards {
  private readonly watches = new Map<string, () => void>();

  constructor(private readonly onAbandoned: (...card: Card) => void) {}

  watch(window: DesktopWindow, ...card: Card): void {
    const { windows } = getShell();
    const abandon = () => {
      this.release(...card);
      this.onAbandoned(...card);
    };
    const stopListening = onPageEnd(window, abandon);
    windows.on('interrupted', abandon);
    this.watches.set(JSON.stringify(card), () => {
      stopListening();
      windows.off('interrupted', abandon);
    });
    if (window.isDestroyed()) abandon();
  }

  release(...card: Card): void {
    const key = JSON.stringify(card);
    this.watches.get(key)?.();
    this.watches.delete(key);
  }
}
