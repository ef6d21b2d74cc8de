import type { BarPlace } from './barPlace';

const HEIGHT = 14;

/** A copy of a table's horizontal scrollbar. The two follow each other. */
export class FloatingBar {
  private readonly bar = document.createElement('div');
  private readonly spacer = document.createElement('div');
  private readonly listeners = new AbortController();
  /** Positions set here, whose scroll events are still to come and must not be answered. */
  private readonly echoes = new Map<HTMLElement, number>();

  constructor(
    private readonly table: HTMLElement,
    host: HTMLElement,
  ) {
    Object.assign(this.bar.style, {
      position: 'fixed',
      bottom: 'var(--status-bar-height, 0)',
      height: `${HEIGHT}px`,
      overflowX: 'scroll',
      overflowY: 'hidden',
      background: 'transparent',
      pointerEvents: 'auto',
    });
    this.spacer.style.height = '1px';
    this.bar.append(this.spacer);
    host.append(this.bar);
    this.follow(this.bar, table);
    this.follow(table, this.bar);
  }

  moveTo({ left, width, contentWidth }: BarPlace): void {
    this.bar.style.left = `${left}px`;
    this.bar.style.width = `${width}px`;
    this.spacer.style.width = `${contentWidth}px`;
    this.scroll(this.bar, this.table.scrollLeft);
  }

  remove(): void {
    this.listeners.abort();
    this.bar.remove();
  }

  private follow(source: HTMLElement, follower: HTMLElement): void {
    const answer = () => {
      const isEcho = this.echoes.get(source) === source.scrollLeft;
      this.echoes.delete(source);
      if (!isEcho) this.scroll(follower, source.scrollLeft);
    };
    source.addEventListener('scroll', answer, { passive: true, signal: this.listeners.signal });
  }

  private scroll(element: HTMLElement, position: number): void {
    const before = element.scrollLeft;
    if (before === position) return;
    element.scrollLeft = position;
    // At its end it may not have moved at all, and then no event comes.
    if (element.scrollLeft !== before) this.echoes.set(element, element.scrollLeft);
  }
}
