import type { Bounds } from '../../../common/types/system/window';
import type { DesktopCardEntry, DesktopCardSize } from '../../../common/types/widgets/desktopCard';
import type { WidgetSize } from '../../../common/types/widgets/widget';
import type { Screen } from '../../shell';
import { DEFAULT_BOUNDS, MIN_CARD_WIDTH } from '../windows/cardWindow';

const CARD_SIZES = ['compact', 'medium'] as const;

/** So much of a card must lie on a display for the user to get hold of it. */
const GRIP = 40;

/** The size that is nearest to the wish among those for which the widget was made. */
export function resolveSize(wanted: DesktopCardSize, declared: readonly WidgetSize[]): DesktopCardSize {
  const supported = CARD_SIZES.filter((size) => declared.length === 0 || declared.includes(size));
  return supported.find((size) => size === wanted) ?? supported[0] ?? 'medium';
}

/** Where the card was, unless that display has gone. New ones are staggered from the upper right corner. */
export function visibleBounds(
  { size, bounds }: Pick<DesktopCardEntry, 'size' | 'bounds'>,
  screen: Pick<Screen, 'getDisplays' | 'getPrimaryDisplay'>,
  pinnedCount: number,
): Bounds {
  const width = bounds?.width || DEFAULT_BOUNDS[size].width;
  const height = bounds?.height || DEFAULT_BOUNDS[size].height;
  if (bounds && screen.getDisplays().some(({ workArea }) => isInReach(bounds, workArea))) {
    return { ...bounds, width, height };
  }
  const area = screen.getPrimaryDisplay().workArea;
  const offset = (pinnedCount % 6) * 28;
  return { x: area.x + area.width - width - 32 - offset, y: area.y + 48 + offset, width, height };
}

export function boundsForSize(bounds: Bounds, size: DesktopCardSize): Bounds {
  const { width, height } = DEFAULT_BOUNDS[size];
  return { ...bounds, width: Math.max(bounds.width, width - 40), height };
}

/** The page sees to the height. */
export function scaleBounds(bounds: Bounds, factor: number): Bounds {
  return { ...bounds, width: Math.max(MIN_CARD_WIDTH, Math.round(bounds.width * factor)) };
}

function isInReach({ x, y }: Bounds, area: Bounds): boolean {
  const isWithinWidth = x + GRIP > area.x && x < area.x + area.width - GRIP;
  return isWithinWidth && y >= area.y - 10 && y < area.y + area.height - GRIP;
}
