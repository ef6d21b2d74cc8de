import type { Bounds } from '../../../../common/types/system/window';
import type { Display } from '../../types';
import { areaInView } from '../areas';

/** A window manager is sooner than the news of a display that has gone: it has moved the window by then. */
const HASTE_MS = 500;

interface Place {
  readonly bounds: Bounds;
  /** How much of the window could be seen there. */
  readonly inView: number;
}

/** Where a window was before its display went. It goes back with the display, unless the user has moved it since. */
export class FormerPlace {
  private lastMove?: { readonly from: Bounds; readonly time: number };
  private home?: Place;
  /** Where the window was brought meanwhile. */
  private refuge?: Bounds;

  moved(from: Bounds): void {
    this.lastMove = { from, time: performance.now() };
  }

  /** A display is going: `displays` are those from before. */
  displayLeaves(current: Bounds, displays: readonly Display[]): void {
    if (this.home && (!this.refuge || isSamePlace(current, this.refuge))) return;
    const { lastMove } = this;
    const isHasty = lastMove && performance.now() - lastMove.time < HASTE_MS;
    const bounds = isHasty ? lastMove.from : current;
    this.home = { bounds, inView: areaInView(bounds, displays) };
    this.refuge = undefined;
  }

  settled(refuge: Bounds): void {
    this.refuge = refuge;
  }

  /** Answers where the window belongs, once that can be seen again. */
  displayReturns(current: Bounds, displays: readonly Display[]): Bounds | undefined {
    const { home, refuge } = this;
    if (!home || areaInView(home.bounds, displays) < home.inView) return undefined;
    this.home = undefined;
    this.refuge = undefined;
    const isUntouched = !refuge || isSamePlace(current, refuge);
    return isUntouched && !isSamePlace(current, home.bounds) ? home.bounds : undefined;
  }
}

/** The size may have followed the page. */
function isSamePlace(one: Bounds, other: Bounds): boolean {
  return one.x === other.x && one.y === other.y;
}
