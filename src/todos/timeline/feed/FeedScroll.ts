import { prefersReducedMotion } from '../../../utils/dom/prefersReducedMotion';

const END_ZONE_PX = 80;
const TOP_ZONE_PX = 240;
const DAY_MARGIN_PX = 12;

interface FeedScrollListener {
  /** The user reads what lies further up. */
  onLeaveEnd(): void;
  /** Draws older days, if there are any, before it returns. */
  onNearTop(): void;
}

/** All that moves the feed. */
export class FeedScroll {
  private mode: 'following' | 'heading' | 'reading' = 'following';
  private lastTop = 0;
  private readonly sizes = new ResizeObserver(() => this.keepUp());

  constructor(
    private readonly area: HTMLElement,
    private readonly listener: FeedScrollListener,
  ) {
    for (const element of [area, ...area.children]) this.sizes.observe(element);
    area.addEventListener('scroll', this.onScroll, { passive: true });
  }

  stop(): void {
    this.sizes.disconnect();
    this.area.removeEventListener('scroll', this.onScroll);
  }

  putAtEnd(): void {
    this.mode = 'following';
    this.moveTo(this.area.scrollHeight);
  }

  /** What arrives on the way is taken along. */
  glideToEnd(): void {
    this.mode = 'heading';
    // In a long feed the browser corrects guessed heights on the way, and that would end the glide.
    const mustJump = this.area.dataset.long === 'true' || prefersReducedMotion();
    if (mustJump || this.distanceFromEnd() < 1) this.putAtEnd();
    else this.area.scrollTo({ top: this.area.scrollHeight, behavior: 'smooth' });
  }

  bringToTop(element: Element): void {
    const distance = element.getBoundingClientRect().top - this.area.getBoundingClientRect().top;
    this.moveTo(this.area.scrollTop + distance - DAY_MARGIN_PX);
    this.noteWhereUserIs();
  }

  private keepUp(): void {
    if (this.mode === 'following') this.putAtEnd();
    else if (this.mode === 'heading') this.glideToEnd();
  }

  private readonly onScroll = (): void => {
    const hasGoneUp = this.area.scrollTop < this.lastTop;
    this.lastTop = this.area.scrollTop;
    // The end may have moved away since the feed was put there. Only the user's way up lets go of it.
    if (hasGoneUp || this.mode === 'reading') this.noteWhereUserIs();
    else if (this.distanceFromEnd() < 1) this.mode = 'following';
    if (this.mode === 'reading' && this.area.scrollTop < TOP_ZONE_PX) this.addOlderDays();
  };

  private noteWhereUserIs(): void {
    const wasReading = this.mode === 'reading';
    this.mode = this.distanceFromEnd() < END_ZONE_PX ? 'following' : 'reading';
    if (this.mode === 'reading' && !wasReading) this.listener.onLeaveEnd();
  }

  private addOlderDays(): void {
    const { scrollHeight, scrollTop } = this.area;
    this.listener.onNearTop();
    const growth = this.area.scrollHeight - scrollHeight;
    if (growth !== 0) this.moveTo(scrollTop + growth);
  }

  private moveTo(top: number): void {
    this.area.scrollTop = top;
    this.lastTop = this.area.scrollTop;
  }

  private distanceFromEnd(): number {
    return this.area.scrollHeight - this.area.scrollTop - this.area.clientHeight;
  }
}
