import { alpha, type CSSObject, type PaletteMode } from '@mui/material/styles';

/** Backdrop filters. Several surfaces share one, so a screen never mixes near-equal blurs. */
export const GLASS_BLUR = {
  subtle: 'blur(10px) saturate(150%)',
  medium: 'blur(16px) saturate(170%)',
  regular: 'blur(24px) saturate(165%)',
  strong: 'blur(28px) saturate(180%)',
  scrim: 'blur(4px)',
  halo: 'blur(9px)',
  paneLight: 'blur(36px) saturate(160%) contrast(0.72) brightness(1.1)',
  paneDark: 'blur(36px) saturate(150%) contrast(0.72) brightness(0.82)',
} as const;

/** Selects pages that leave out all blur, see `page.css`. It weighs no more than the style in which it stands. */
export const WITHOUT_BLUR = '*:where([data-drawing="slow"]) &';

/** Corner radii in pixels. */
export const RADII = { sm: 8, md: 12, lg: 16, pill: 999 } as const;

export type GlassKind = 'popover' | 'floating' | 'window' | 'bar' | 'card' | 'chip' | 'scrim';

interface GlassMaterial {
  readonly backgroundColor: string;
  readonly backgroundImage?: string;
  readonly blur: keyof typeof GLASS_BLUR;
  readonly border?: string;
  readonly boxShadow?: string;
  readonly backgroundClip?: string;
}

export type GlassMaterials = Readonly<Record<GlassKind, GlassMaterial>> & { readonly menuShadow: string };

interface GlassOptions {
  /** Pixels, a name of `RADII`, or any CSS length. */
  readonly radius?: number | string;
  readonly shadow?: 'menu' | 'none';
}

/** A scrollbar ends where the corners begin, or it would stick out there. */
export function roundCorners(radius: number): CSSObject {
  return { borderRadius: `${radius}px`, '&::-webkit-scrollbar-track': { marginBlock: `${radius}px` } };
}

/** What glass needs of a theme. One without materials gets those of its mode. */
export interface GlassTheme {
  readonly palette: { readonly mode: PaletteMode };
  readonly custom?: { readonly material?: GlassMaterials };
}

export function buildGlassMaterials(isDark: boolean): GlassMaterials {
  const pick = (light: string, dark: string) => (isDark ? dark : light);
  const thinBorder = pick('1px solid rgba(22,22,24,0.08)', '1px solid rgba(255,255,255,0.10)');
  return {
    popover: {
      backgroundColor: pick('rgba(255,255,255,0.72)', 'rgba(31,31,35,0.72)'),
      backgroundImage: pick(
        'linear-gradient(135deg, rgba(255,255,255,0.52), rgba(255,255,255,0.06) 48%, rgba(120,150,255,0.025))',
        'linear-gradient(135deg, rgba(255,255,255,0.075), rgba(255,255,255,0) 48%, rgba(120,150,255,0.035))',
      ),
      blur: 'regular',
      border: pick('1px solid rgba(255,255,255,0.72)', '1px solid rgba(255,255,255,0.14)'),
      boxShadow: pick(
        '0 12px 32px rgba(0,0,0,0.10), 0 2px 6px rgba(0,0,0,0.04)',
        '0 12px 32px rgba(0,0,0,0.45)',
      ),
      // The border is translucent too: with the fill beneath it, it would show as a brighter line.
      backgroundClip: 'padding-box',
    },
    floating: {
      backgroundColor: pick('rgba(255,255,255,0.58)', 'rgba(38,38,42,0.62)'),
      backgroundImage: 'none',
      blur: 'strong',
      border: pick('1px solid rgba(255,255,255,0.7)', '1px solid rgba(255,255,255,0.12)'),
      boxShadow: pick('0 10px 30px rgba(20,20,24,0.10)', '0 10px 30px rgba(0,0,0,0.32)'),
    },
    window: {
      backgroundColor: pick('rgba(255,255,255,0.96)', 'rgba(31,31,34,0.96)'),
      backgroundImage: 'none',
      blur: 'regular',
      border: pick('1px solid rgba(22,22,24,0.10)', '1px solid rgba(255,255,255,0.13)'),
      boxShadow: pick('inset 0 1px 0 rgba(255,255,255,0.75)', 'inset 0 1px 0 rgba(255,255,255,0.06)'),
    },
    bar: {
      backgroundColor: pick('rgba(255,255,255,0.86)', 'rgba(31,31,34,0.84)'),
      backgroundImage: 'none',
      blur: 'medium',
    },
    card: {
      backgroundColor: pick('rgba(255,255,255,0.92)', 'rgba(31,31,34,0.82)'),
      backgroundImage: 'none',
      blur: 'subtle',
      border: thinBorder,
      boxShadow: pick('0 3px 12px rgba(22,22,24,0.05)', '0 3px 12px rgba(0,0,0,0.16)'),
    },
    chip: {
      backgroundColor: pick('rgba(255,255,255,0.7)', 'rgba(31,31,34,0.6)'),
      backgroundImage: 'none',
      blur: 'subtle',
      border: thinBorder,
    },
    scrim: {
      backgroundColor: pick('rgba(22,22,24,0.18)', 'rgba(0,0,0,0.36)'),
      blur: 'scrim',
    },
    menuShadow: pick(
      '0 18px 56px rgba(22,22,24,0.18), 0 4px 16px rgba(22,22,24,0.08)',
      '0 18px 56px rgba(0,0,0,0.48), 0 4px 16px rgba(0,0,0,0.18)',
    ),
  };
}

const MATERIALS = { light: buildGlassMaterials(false), dark: buildGlassMaterials(true) } as const;

/** The glass surface of a theme as a plain style. A kind that is not known gives a popover. */
export function glassSx(
  theme: GlassTheme,
  kind: GlassKind = 'popover',
  { radius, shadow }: GlassOptions = {},
): CSSObject {
  const materials = theme.custom?.material ?? MATERIALS[theme.palette.mode === 'dark' ? 'dark' : 'light'];
  const { blur, boxShadow, ...surface } = materials[kind] ?? materials.popover;
  const style: CSSObject = { ...surface, ...backdropFilter(blur) };
  if (kind !== 'scrim') Object.assign(style, solidWithoutBlur(style));
  const shadowInForce = shadow === 'menu' ? materials.menuShadow : shadow === 'none' ? 'none' : boxShadow;
  if (shadowInForce !== undefined) style.boxShadow = shadowInForce;
  if (radius !== undefined) style.borderRadius = radiusCss(radius);
  return style;
}

const THEMED_PROPERTIES = [
  'backgroundColor',
  'backgroundImage',
  'backdropFilter',
  'WebkitBackdropFilter',
  'border',
  'boxShadow',
  'backgroundClip',
] as const;

type ThemedValue = (theme: GlassTheme) => string | undefined;

/** `glassSx` for places that have no theme at hand: the kit computes each value when it applies the style. */
export function themedGlassSx(
  kind: GlassKind = 'popover',
  options: GlassOptions = {},
): Readonly<Record<string, ThemedValue | ((theme: GlassTheme) => CSSObject) | string>> {
  const values = THEMED_PROPERTIES.map((property): [string, ThemedValue] => [
    property,
    (theme) => {
      const value = glassSx(theme, kind, options)[property];
      return typeof value === 'string' ? value : undefined;
    },
  ]);
  return {
    ...Object.fromEntries(values),
    ...(kind !== 'scrim' && { [WITHOUT_BLUR]: (theme: GlassTheme) => solidFill(glassSx(theme, kind)) }),
    ...(options.radius !== undefined && { borderRadius: radiusCss(options.radius) }),
  };
}

/** A translucent fill that can lie over texts also needs `solidWithoutBlur`, as in `glassSx`. */
export function backdropFilter(blur: keyof typeof GLASS_BLUR): CSSObject {
  return { backdropFilter: GLASS_BLUR[blur], WebkitBackdropFilter: GLASS_BLUR[blur] };
}

/** The fill of glass on a page that leaves out all blur: what lies beneath would be as legible as what stands on it. */
export function solidWithoutBlur(style: CSSObject): CSSObject {
  return { [WITHOUT_BLUR]: solidFill(style) };
}

function solidFill({ backgroundColor }: CSSObject): CSSObject {
  return { backgroundColor: alpha(String(backgroundColor), 1) };
}

function radiusCss(radius: number | string): string {
  if (typeof radius === 'number') return `${radius}px`;
  return isRadiusName(radius) ? `${RADII[radius]}px` : radius;
}

function isRadiusName(text: string): text is keyof typeof RADII {
  return Object.hasOwn(RADII, text);
}
