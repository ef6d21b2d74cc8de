import { isFiniteNumber } from '../../../common/isFiniteNumber';
import type { Bounds, Point, Size } from '../../../common/types/system/window';
import type {
  DesktopCardAppearance,
  DesktopCardLayer,
  DesktopCardSize,
  HomeCardId,
} from '../../../common/types/widgets/desktopCard';

export interface CardWindowOptions {
  readonly size?: DesktopCardSize;
  readonly bounds?: Partial<Bounds> | null;
  readonly width?: number;
  readonly height?: number;
  /** Unless false. */
  readonly alwaysOnTop?: boolean;
  /** A card that is pinned to the desktop. */
  readonly desktop?: boolean;
  readonly layer?: DesktopCardLayer;
  /** The window appears without taking the focus. */
  readonly inactive?: boolean;
  /** Shows this card of the home page in place of a widget. */
  readonly cardId?: HomeCardId;
  readonly appearance?: DesktopCardAppearance;
}

export const MIN_CARD_WIDTH = 180;

export const DEFAULT_BOUNDS = {
  compact: { width: 280, height: 220 },
  medium: { width: 340, height: 460 },
} as const;

/** Bounds without a position leave the place to the system. */
export function cardBounds({ size, bounds, width, height }: CardWindowOptions): Size & Partial<Point> {
  const usual = DEFAULT_BOUNDS[readSize(size)];
  const { x, y } = bounds ?? {};
  return {
    width: bounds?.width || width || usual.width,
    height: bounds?.height || height || usual.height,
    ...(isFiniteNumber(x) && isFiniteNumber(y) && { x: Math.round(x), y: Math.round(y) }),
  };
}

/** What the page of a widget or a home card reads from its address. */
export function cardQuery(
  key: string,
  { size, cardId, desktop, layer, appearance }: CardWindowOptions,
): Record<string, string> {
  return {
    ...(cardId ? { type: 'home-card', cardId } : { type: 'widget', instanceId: key, size: readSize(size) }),
    ...(desktop && { desktop: '1', key, layer: layer === 'top' ? 'top' : 'desktop' }),
    ...(desktop && appearance && { appearance: JSON.stringify(appearance) }),
  };
}

function readSize(size: unknown): DesktopCardSize {
  return size === 'compact' ? 'compact' : 'medium';
}
