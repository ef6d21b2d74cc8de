/** Colours for hover states, input-like controls and inset wells. */
export type SurfaceTokens = Readonly<Record<keyof typeof LIGHT, string>>;

/**
 * `SurfaceTokens` takes its keys from here, so a token added to this object must also be added to
 * `DARK` before the program compiles.
 */
const LIGHT = {
  hover: 'rgba(22,22,24,0.04)',
  active: 'rgba(22,22,24,0.06)',
  pressed: 'rgba(22,22,24,0.08)',
  control: 'rgba(22,22,24,0.025)',
  controlHover: 'rgba(22,22,24,0.04)',
  inset: 'rgba(22,22,24,0.028)',
  insetHover: 'rgba(22,22,24,0.05)',
  subtleBorder: 'rgba(22,22,24,0.08)',
  strongBorder: 'rgba(22,22,24,0.12)',
  shadowSoft: '0 4px 16px rgba(22,22,24,0.06)',
  shadowMedium: '0 12px 32px rgba(22,22,24,0.10)',
};

const DARK: SurfaceTokens = {
  hover: 'rgba(255,255,255,0.06)',
  active: 'rgba(255,255,255,0.10)',
  pressed: 'rgba(255,255,255,0.14)',
  control: 'rgba(255,255,255,0.035)',
  controlHover: 'rgba(255,255,255,0.055)',
  inset: 'rgba(255,255,255,0.035)',
  insetHover: 'rgba(255,255,255,0.06)',
  subtleBorder: 'rgba(255,255,255,0.08)',
  strongBorder: 'rgba(255,255,255,0.14)',
  shadowSoft: '0 4px 16px rgba(0,0,0,0.32)',
  shadowMedium: '0 12px 32px rgba(0,0,0,0.4)',
};

/** Over a photograph the faint fills of controls and wells would vanish. */
const LIGHT_ON_WALLPAPER = {
  control: 'rgba(255,255,255,0.5)',
  controlHover: 'rgba(255,255,255,0.62)',
  inset: 'rgba(255,255,255,0.5)',
  insetHover: 'rgba(255,255,255,0.62)',
};

/**
 * The wells turn from faint white to a dark veil: `control` goes from white at 0.035 to near black
 * at 0.4. The keys must be spelled as in `LIGHT`, since they override by name.
 */
const DARK_ON_WALLPAPER = {
  control: 'rgba(22,22,26,0.4)',
  controlHover: 'rgba(30,30,34,0.5)',
  inset: 'rgba(22,22,26,0.42)',
  insetHover: 'rgba(30,30,34,0.52)',
};

/**
 * The later spread wins, so a wallpaper changes the four fills of controls and wells and leaves
 * hover states, borders and shadows as they were. Without one, callers share the constant itself.
 */
export function buildSurfaceTokens(isDark: boolean, onWallpaper: boolean): SurfaceTokens {
  if (!onWallpaper) return isDark ? DARK : LIGHT;
  return isDark ? { ...DARK, ...DARK_ON_WALLPAPER } : { ...LIGHT, ...LIGHT_ON_WALLPAPER };
}
