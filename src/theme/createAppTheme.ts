import {
  alpha,
  createTheme,
  decomposeColor,
  type PaletteMode,
  type PaletteOptions,
  type Theme,
} from '@mui/material/styles';
import { accentIconColor } from './accentTextColor';
import { buildComponents } from './components';
import { buildGlassMaterials, type GlassMaterials, RADII } from './glass';
import { LAYERS } from './layers';
import { DURATION_MS, EASING } from './motion';
import { buildSurfaceTokens, type SurfaceTokens } from './surfaceTokens';
import { TYPOGRAPHY } from './typography';

/** The program's own tokens, beside those of the kit. */
interface CustomTokens {
  readonly material: GlassMaterials;
  readonly radius: typeof RADII;
  readonly surface: SurfaceTokens;
  readonly onWallpaper: boolean;
  readonly gradients: { readonly primary: string };
}

declare module '@mui/material/styles' {
  interface Palette {
    iconAccent: string;
  }
  interface PaletteOptions {
    iconAccent?: string;
  }
  interface Theme {
    custom: CustomTokens;
  }
  interface ThemeOptions {
    custom?: CustomTokens;
  }
}

export const DEFAULT_PRIMARY_COLOR = '#1976d2';

interface AppThemeOptions {
  /** Whether a photograph of the user's lies behind the window. */
  readonly onWallpaper?: boolean;
}

/** The look of every page. Any mode but "dark" is light: callers settle what "system" means. */
export function createAppTheme(
  mode: string = 'light',
  primaryColor: string = DEFAULT_PRIMARY_COLOR,
  { onWallpaper = false }: AppThemeOptions = {},
): Theme {
  const isDark = mode === 'dark';
  const primary = isReadableColor(primaryColor) ? primaryColor : DEFAULT_PRIMARY_COLOR;
  const surface = buildSurfaceTokens(isDark, onWallpaper);

  return createTheme({
    palette: buildPalette(isDark ? 'dark' : 'light', primary, surface),
    shape: { borderRadius: RADII.sm },
    typography: TYPOGRAPHY,
    // Menus, popovers and dialogs hold the focus, so the navigator and the assistant's panel must not cover them.
    zIndex: { modal: LAYERS.dialog },
    transitions: {
      easing: {
        easeInOut: EASING.standard,
        easeOut: EASING.decelerate,
        easeIn: EASING.accelerate,
        sharp: EASING.emphasize,
      },
      duration: {
        shortest: DURATION_MS.fast,
        shorter: DURATION_MS.fast,
        short: DURATION_MS.normal,
        standard: DURATION_MS.normal,
        complex: DURATION_MS.slow,
        enteringScreen: DURATION_MS.slow,
        leavingScreen: DURATION_MS.normal,
      },
    },
    motion: { reducedMotion: 'system' },
    custom: {
      material: buildGlassMaterials(isDark),
      radius: RADII,
      surface,
      onWallpaper,
      gradients: { primary: `linear-gradient(135deg, ${primary} 0%, ${alpha(primary, 0.8)} 100%)` },
    },
    components: buildComponents({ isDark, primary, surface }),
  });
}

function buildPalette(mode: PaletteMode, primary: string, surface: SurfaceTokens): PaletteOptions {
  const pick = (light: string, dark: string) => (mode === 'dark' ? dark : light);
  const text = { primary: pick('#1f1f22', '#f2f2f3'), secondary: pick('#6e6e76', '#9d9da5') };
  return {
    mode,
    primary: { main: primary },
    iconAccent: accentIconColor(primary, mode === 'dark'),
    secondary: { main: pick('#6e6e76', '#a1a1aa') },
    error: { main: pick('#dc2626', '#f87171') },
    warning: { main: pick('#d97706', '#fbbf24') },
    info: { main: pick('#2563eb', '#60a5fa') },
    success: { main: pick('#059669', '#34d399') },
    divider: surface.subtleBorder,
    background: { default: pick('#f4f4f2', '#161618'), paper: pick('#ffffff', '#1f1f22') },
    text,
    action: {
      // For icons. The kit's own is white in the dark, and so translucent in the light that an emoji fades.
      active: text.secondary,
      hover: surface.hover,
      selected: surface.active,
      disabledBackground: surface.hover,
      focus: alpha(primary, 0.16),
    },
  };
}

/** The colour comes from settings and from other computers: one that the kit can't read must not stop the page. */
function isReadableColor(color: string): boolean {
  try {
    const { values } = decomposeColor(color);
    return (values.length === 3 || values.length === 4) && values.every(Number.isFinite);
  } catch {
    return false;
  }
}
