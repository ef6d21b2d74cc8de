import type { DesktopCardSettings } from './types/widgets/desktopCard';

export const DEFAULT_APPEARANCE: DesktopCardSettings = {
  opacity: 0.72,
  blur: true,
  scale: 0.9,
  clickThrough: false,
};

export const APPEARANCE_RANGES = {
  opacity: { min: 0.15, max: 1 },
  scale: { min: 0.7, max: 1.25 },
} as const;

/** Of the window's outline and of the surface that its page draws. */
export const CORNER_RADIUS = 14;

/** With glass the cards always take the mouse. */
export function clickThroughActive({ clickThrough, blur }: DesktopCardSettings): boolean {
  return clickThrough && !blur;
}

/** The chosen opacity as a card is drawn with it. */
export function surfaceOpacity({ opacity }: Pick<DesktopCardSettings, 'opacity'>): number {
  return Math.min(Math.max(Number(opacity) || DEFAULT_APPEARANCE.opacity, 0.05), 1);
}

/** How much of a card hides what lies behind it. Without glass it takes more to keep the text legible. */
export function surfaceAlpha(appearance: Pick<DesktopCardSettings, 'opacity' | 'blur'>): number {
  const opacity = surfaceOpacity(appearance);
  return Number((appearance.blur ? opacity ** 2 : Math.min(1, opacity + 0.08)).toFixed(3));
}
