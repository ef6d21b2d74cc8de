import type { Point } from '../../../common/types/system/window';
import type { DesktopWindow, Screen } from '../../shell';

const POLL_MS = 40;

/**
 * Lets clicks pass through cards. Such a window hears nothing of the mouse, so the core tells its page where the
 * pointer is, and the page asks for the mouse where there is something to click.
 */
export class ClickThrough {
  /** The windows that let clicks through, with what their pages were told last. */
  private readonly told = new Map<DesktopWindow, Point | 'out' | undefined>();
  private timer?: NodeJS.Timeout;
  private isPaused = false;
  private isAsking = false;

  constructor(private readonly screen: Pick<Screen, 'getPointer'>) {}

  apply(window: DesktopWindow, isInForce: boolean): void {
    const isLetThrough = window.setIgnoreMouseEvents(isInForce) === 'done' && isInForce;
    // The page forgets that it had the mouse, as the window just has.
    if (this.told.get(window)) window.send('widget:desktop-pointer', { inside: false });
    if (isLetThrough) this.told.set(window, undefined);
    else this.told.delete(window);
    this.pollIfNeeded();
  }

  forget(window: DesktopWindow): void {
    this.told.delete(window);
    this.pollIfNeeded();
  }

  setPaused(isPaused: boolean): void {
    this.isPaused = isPaused;
    this.pollIfNeeded();
  }

  /** False for a window that takes the mouse anyway. */
  capture(window: DesktopWindow, isWanted: boolean): boolean {
    if (!this.told.has(window)) return false;
    // A wish that comes after the pointer has left would never be taken back.
    window.setIgnoreMouseEvents(!isWanted || this.told.get(window) === 'out');
    return true;
  }

  private pollIfNeeded(): void {
    if (this.told.size > 0 && !this.isPaused) {
      this.timer ??= setInterval(() => void this.poll(), POLL_MS).unref();
      return;
    }
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private async poll(): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    // After a failure the next question is only a moment away.
    const pointer = await this.screen.getPointer().catch(() => undefined);
    this.isAsking = false;
    if (!pointer) return;
    for (const window of this.told.keys()) this.tell(window, findInside(window, pointer));
  }

  private tell(window: DesktopWindow, point: Point | undefined): void {
    const last = this.told.get(window);
    this.told.set(window, point ?? 'out');
    if (point) {
      const isSame = typeof last === 'object' && last.x === point.x && last.y === point.y;
      if (!isSame) window.send('widget:desktop-pointer', { inside: true, ...point });
    } else if (last !== 'out') {
      if (last) window.setIgnoreMouseEvents(true);
      window.send('widget:desktop-pointer', { inside: false });
    }
  }
}

/** The pointer's place in the window, if it is there. */
function findInside(window: DesktopWindow, pointer: Point): Point | undefined {
  const bounds = window.getBounds();
  const [x, y] = [pointer.x - bounds.x, pointer.y - bounds.y];
  const isInside = window.isVisible() && x >= 0 && x < bounds.width && y >= 0 && y < bounds.height;
  return isInside ? { x, y } : undefined;
}
