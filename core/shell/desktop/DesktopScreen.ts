import type { Bounds, Point } from '../../../common/types/system/window';
import type { DesktopCommands } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type { Display, Screen } from '../types';
import { isCovered, sharedArea } from './areas';

const NO_DISPLAY: Display = {
  id: 'none',
  bounds: { x: 0, y: 0, width: 1280, height: 800 },
  workArea: { x: 0, y: 0, width: 1280, height: 800 },
  scaleFactor: 1,
};

/** The displays as the desktop last reported them. */
export class DesktopScreen implements Screen {
  private displays: readonly Display[] = [];

  constructor(private readonly thread: Remote<Pick<DesktopCommands, 'getPointer'>>) {}

  displaysChanged(displays: readonly Display[]): void {
    this.displays = displays;
  }

  getDisplays(): readonly Display[] {
    return this.displays;
  }

  getPrimaryDisplay(): Display {
    return this.displays[0] ?? NO_DISPLAY;
  }

  getDisplayNearest(point: Point): Display {
    return this.best((display) => -squaredDistance(point, display.bounds));
  }

  getDisplayMatching(bounds: Bounds): Display {
    const shared = this.best((display) => sharedArea(bounds, display.bounds));
    if (sharedArea(bounds, shared.bounds) > 0) return shared;
    return this.getDisplayNearest({ x: bounds.x + bounds.width / 2, y: bounds.y + bounds.height / 2 });
  }

  bringIntoView(bounds: Bounds): Bounds {
    const areas = this.displays.map(({ workArea }) => workArea);
    if (areas.length === 0 || isCovered(bounds, areas)) return bounds;
    const { x, y, width, height } = this.getDisplayMatching(bounds).workArea;
    const size = { width: Math.min(bounds.width, width), height: Math.min(bounds.height, height) };
    return {
      x: Math.max(x, Math.min(bounds.x, x + width - size.width)),
      y: Math.max(y, Math.min(bounds.y, y + height - size.height)),
      ...size,
    };
  }

  getPointer(): Promise<Point> {
    return this.thread.getPointer();
  }

  /** The first of the displays with the highest score. */
  private best(score: (display: Display) => number): Display {
    return this.displays.reduce(
      (best, display) => (score(display) > score(best) ? display : best),
      this.getPrimaryDisplay(),
    );
  }
}

function squaredDistance({ x, y }: Point, area: Bounds): number {
  const outsideX = Math.max(area.x - x, 0, x - (area.x + area.width));
  const outsideY = Math.max(area.y - y, 0, y - (area.y + area.height));
  return outsideX ** 2 + outsideY ** 2;
}
