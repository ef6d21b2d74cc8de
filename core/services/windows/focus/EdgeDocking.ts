import type { Point } from '../../../../common/types/system/window';
import type { DesktopWindow, Display, Screen } from '../../../shell';
import { Delay } from '../Delay';
import { easeInOutCubic, Slide } from '../Slide';
import { concealedX, type Dock, dockedPosition, findDock, isAtEdge, isOver } from './docking';

const WATCH_PERIOD_MS = 90;
const SETTLE_MS = 180;
/** The system reports a move of ours some time after it. */
const OWN_MOVE_MS = 80;
const REVEAL_MS = 180;
const CONCEAL_MS = 220;

export const CONCEAL_DELAY_MS = { afterBlur: 380, afterPointer: 460 } as const;

/**
 * Lets a window dock at the outer edges of the desktop: it slides out of view when nobody points at it, and back when
 * the pointer touches the edge.
 */
export class EdgeDocking {
  private dock?: Dock;
  private isConcealed = false;
  private displays: readonly Display[];
  private readonly slide: Slide;
  private readonly ownMove = new Delay();
  private readonly settling = new Delay();
  private readonly concealing = new Delay();
  private readonly watching = new Delay();

  constructor(
    private readonly window: DesktopWindow,
    private readonly screen: Screen,
  ) {
    this.displays = screen.getDisplays();
    this.slide = new Slide(window);
    window.on('move', () => this.moved());
    window.on('blur', () => this.concealSoon(CONCEAL_DELAY_MS.afterBlur));
    window.on('closed', () => this.stop());
    this.watch();
  }

  reveal(): void {
    if (!this.dock) return;
    this.concealing.cancel();
    this.isConcealed = false;
    const { x } = dockedPosition(this.dock, this.window.getBounds());
    this.slide.to(x, {
      durationMs: REVEAL_MS,
      easing: easeInOutCubic,
      whenDone: () => this.ownMove.start(OWN_MOVE_MS),
    });
  }

  /** An earlier deadline stands. */
  concealSoon(delayMs: number): void {
    if (!this.dock || this.concealing.isPending) return;
    this.concealing.start(delayMs, () => void this.concealUnlessPointedAt());
  }

  /** Own moves, and what the system reports of them afterwards, are none of the user's. */
  private get isMovingItself(): boolean {
    return this.slide.isRunning || this.ownMove.isPending;
  }

  private moved(): void {
    if (this.isMovingItself || this.isConcealed) return;
    this.settling.start(SETTLE_MS, () => this.lookForEdge());
  }

  private lookForEdge(): void {
    if (this.isMovingItself || this.isConcealed) return;
    const bounds = this.window.getBounds();
    const { workArea } = this.screen.getDisplayMatching(bounds);
    const workAreas = this.screen.getDisplays().map((display) => display.workArea);
    this.dock = findDock(bounds, workArea, workAreas);
    if (this.dock) {
      this.window.setBounds(dockedPosition(this.dock, bounds));
      this.ownMove.start(OWN_MOVE_MS);
    } else this.concealing.cancel();
  }

  private watch(): void {
    this.watching.start(WATCH_PERIOD_MS, async () => {
      await this.followPointer();
      if (!this.window.isDestroyed()) this.watch();
    });
  }

  private async followPointer(): Promise<void> {
    if (!this.window.isVisible() || this.isMovingItself) return;
    this.noticeDisplays();
    if (!this.dock) {
      // Not while it is dragged: it would jump from under the pointer.
      if (!this.settling.isPending) this.lookForEdge();
      return;
    }
    const pointer = await this.getPointer();
    if (!pointer || !this.dock || this.isMovingItself) return;
    const bounds = this.window.getBounds();
    if (this.isConcealed) {
      if (isAtEdge(pointer, this.dock, bounds)) this.reveal();
    } else if (isOver(pointer, bounds)) this.concealing.cancel();
    else this.concealSoon(CONCEAL_DELAY_MS.afterPointer);
  }

  /** Others have other edges, and the docked window may lie anywhere now. */
  private noticeDisplays(): void {
    const displays = this.screen.getDisplays();
    if (displays === this.displays) return;
    this.displays = displays;
    if (this.dock) {
      const bounds = this.window.getBounds();
      const docked = { ...bounds, ...dockedPosition(this.dock, bounds) };
      this.window.setBounds(this.screen.bringIntoView(docked)); // slid away it would touch no edge
    }
    this.dock = undefined;
    this.isConcealed = false;
    this.concealing.cancel();
  }

  private async concealUnlessPointedAt(): Promise<void> {
    const pointer = await this.getPointer();
    if (!pointer || !this.dock || this.isConcealed || this.isMovingItself || !this.window.isVisible()) return;
    const bounds = this.window.getBounds();
    if (isOver(pointer, bounds)) return;
    const whenDone = () => {
      this.isConcealed = true;
    };
    this.slide.to(concealedX(this.dock, bounds), {
      durationMs: CONCEAL_MS,
      easing: easeInOutCubic,
      whenDone,
    });
  }

  private getPointer(): Promise<Point | undefined> {
    return this.screen.getPointer().catch(() => undefined); // the desktop is going down
  }

  private stop(): void {
    for (const pending of [this.ownMove, this.settling, this.concealing, this.watching]) pending.cancel();
  }
}
