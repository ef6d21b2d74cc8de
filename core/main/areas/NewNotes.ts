import { errorMessage } from '../../../common/errorMessage';

const PAUSE_MS = 1000;

/** Notes that a pass has brought. A new computer gets thousands, and each list that hears of one is drawn anew: they are told many at a time. */
export class NewNotes {
  private readonly waiting = new Set<string>();

  constructor(private readonly tell: (syncId: string) => void) {}

  add(syncId: string): void {
    if (this.waiting.size === 0) setTimeout(() => this.tellAll(), PAUSE_MS).unref();
    this.waiting.add(syncId);
  }

  private tellAll(): void {
    const notes = [...this.waiting];
    this.waiting.clear();
    try {
      for (const syncId of notes) this.tell(syncId);
    } catch (error) {
      // The database may just be closed. Each window reads its list anew after the pass.
      console.warn('[Sync] 未能通知新笔记:', errorMessage(error));
    }
  }
}
