import type { CSSObject, Theme } from '@mui/material/styles';
import { alpha } from '@mui/material/styles';
import { backdropFilter, RADII, WITHOUT_BLUR } from './glass';

/** Pixels between the panes of the main window, and around them at the sides and the bottom. */
export const PANE_GAP = 8;

const MASK_OPACITY = { none: 0.35, light: 0.6, medium: 0.8, heavy: 0.93 } as const;

/** How opaque panes are: fully, unless a background lies behind them. */
export function maskOpacityValue(maskOpacity: string, backgroundPattern: string | null | undefined): number {
  if (!backgroundPattern || backgroundPattern === 'none') return 1;
  return isMaskLevel(maskOpacity) ? MASK_OPACITY[maskOpacity] : MASK_OPACITY.medium;
}

function isMaskLevel(text: string): text is keyof typeof MASK_OPACITY {
  return Object.hasOwn(MASK_OPACITY, text);
}

/** The main content pane. */
export function paneSurfaceSx(
  theme: Theme,
  opacity = 1,
  { radius = RADII.lg }: { readonly radius?: number } = {},
): CSSObject {
  const { paper } = theme.palette.background;
  return {
    backgroundColor: opacity < 1 ? alpha(paper, opacity) : paper,
    border: `1px solid ${theme.palette.divider}`,
    borderRadius: `${radius}px`,
    ...(opacity < 1 && paneBackdrop(theme, paper, opacity)),
  };
}

interface GlassPaneOptions {
  readonly opacity?: number;
  readonly radius?: number;
  readonly elevated?: boolean;
}

/** The navigation rail and the secondary sidebar. */
export function glassPaneSx(
  theme: Theme,
  { opacity = 1, radius = RADII.lg, elevated = true }: GlassPaneOptions = {},
): CSSObject {
  const isDark = theme.palette.mode === 'dark';
  const alphaOfFill = paneFillAlpha(isDark, opacity);
  const fill = isDark ? `rgba(44,44,48,${alphaOfFill})` : `rgba(255,255,255,${alphaOfFill})`;
  const lift = isDark
    ? ['0 10px 30px rgba(0,0,0,0.38)', '0 1px 2px rgba(0,0,0,0.3)']
    : ['0 10px 30px rgba(22,22,24,0.07)', '0 1px 3px rgba(22,22,24,0.06)'];
  const highlights = isDark
    ? ['inset 0 1px 0 rgba(255,255,255,0.12)', 'inset 0 -1px 0 rgba(255,255,255,0.04)']
    : ['inset 0 1px 0 rgba(255,255,255,0.95)', 'inset 0 -1px 0 rgba(255,255,255,0.4)'];

  return {
    backgroundColor: fill,
    backgroundImage: isDark
      ? 'linear-gradient(135deg, rgba(255,255,255,0.07) 0%, rgba(255,255,255,0) 42%)'
      : 'linear-gradient(135deg, rgba(255,255,255,0.55) 0%, rgba(255,255,255,0) 45%)',
    ...(opacity < 1 ? paneBackdrop(theme, fill, alphaOfFill) : backdropFilter('regular')),
    border: isDark ? '1px solid rgba(255,255,255,0.10)' : '1px solid rgba(255,255,255,0.75)',
    borderRadius: `${radius}px`,
    boxShadow: [...(elevated ? lift : []), ...highlights].join(', '),
  };
}

/** The title bar while a wallpaper shows, which can be as dark as its texts. */
export function titleGroundSx({ palette }: Theme): CSSObject {
  return {
    backgroundColor: alpha(palette.background.paper, MASK_OPACITY.medium),
    ...backdropFilter('medium'),
  };
}

/** For bars that lie on a texture or wallpaper, which can be as dark or bright as the calmer colours of texts. */
export const strongControlsSx = {
  '& .MuiButtonBase-root:not(.MuiButton-contained, .Mui-disabled, [aria-pressed=true])': {
    color: 'text.primary',
  },
  // Words can't be read there in the theme's colour; the icon tells that the button is pressed.
  '& .MuiButton-text[aria-pressed=true]': { color: 'text.primary' },
} as const;

/** The class of a text between the controls of the main toolbar. */
export const TOOLBAR_TEXT = 'toolbar-text';

/** Controls and texts of the main toolbar while a wallpaper shows. */
export function toolbarGlassSx(theme: Theme): CSSObject {
  const isDark = theme.palette.mode === 'dark';
  return {
    backgroundColor: isDark ? 'rgba(36,36,40,0.52)' : 'rgba(255,255,255,0.58)',
    ...backdropFilter('medium'),
    boxShadow: isDark
      ? 'inset 0 0 0 1px rgba(255,255,255,0.08)'
      : 'inset 0 0 0 1px rgba(255,255,255,0.7), 0 1px 3px rgba(22,22,24,0.06)',
  };
}

/** The middle mask level looks as dense as an opaque pane; the others thin or thicken the fill from there. */
function paneFillAlpha(isDark: boolean, opacity: number): number {
  const base = isDark ? 0.55 : 0.62;
  if (opacity >= 1) return base;
  const scaled = Math.min(0.9, Math.max(0.3, (opacity * base) / MASK_OPACITY.medium));
  return Number(scaled.toFixed(6)); // the bare product prints as 0.46499999999999997
}

function paneBackdrop(theme: Theme, fill: string, alphaOfFill: number): CSSObject {
  return {
    ...backdropFilter(theme.palette.mode === 'dark' ? 'paneDark' : 'paneLight'),
    // Half as much shines through: the background is sharp there, and disturbs more.
    [WITHOUT_BLUR]: { backgroundColor: alpha(fill, (1 + alphaOfFill) / 2) },
  };
}
