import type { StreamEvent } from '../../common/types/ai/aiSession';

/** The core sends drafts at this distance, so what is drawn quicker needs no rest. */
const QUICK_MS = 50;

/**
 * Between the drafts of growing replies and the screen. Each holds the whole text so far, so a long one takes longer to draw
 * than the next one takes to come. Then drafts are passed over, and half of the time is left for everything else.
 */
export class DraftPace {
  /** By conversation. */
  private readonly waiting = new Map<string, StreamEvent>();
  private isResting = false;

  constructor(private readonly show: (event: StreamEvent) => void) {}

  readonly take = (event: StreamEvent): void => {
    this.waiting.set(event.conversationId, event);
    // The end comes without a draft, right behind the stored reply that takes its place.
    if (!event.draft || !this.isResting) this.showWaiting();
  };

  private showWaiting(): void {
    const start = performance.now();
    const events = [...this.waiting.values()];
    this.waiting.clear();
    for (const event of events) this.show(event);
    // React draws in a microtask of its own, before this one.
    if (!this.isResting) queueMicrotask(() => this.rest(performance.now() - start));
  }

  private rest(ms: number): void {
    if (ms < QUICK_MS || this.isResting) return;
    this.isResting = true;
    setTimeout(() => {
      this.isResting = false;
      if (this.waiting.size > 0) this.showWaiting();
    }, ms);
  }
}
