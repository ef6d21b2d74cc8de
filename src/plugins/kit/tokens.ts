/** Every variable carries a fallback, so that the kit also works in a window that has none. */
const variable = (name: string, fallback: string) => `var(--pn-${name}, ${fallback})`;

const shades = (name: string, main: string, light: string, dark: string) => ({
  main: variable(`${name}-main`, main),
  light: variable(`${name}-light`, light),
  dark: variable(`${name}-dark`, dark),
});

export const COLORS = {
  primary: shades('primary', '#1976d2', '#e3f2fd', '#1565c0'),
  secondary: shades('secondary', '#dc004e', '#fce4ec', '#c51162'),
  success: shades('success', '#4caf50', '#e8f5e9', '#388e3c'),
  error: shades('error', '#f44336', '#ffebee', '#d32f2f'),
  warning: shades('warning', '#ff9800', '#fff3e0', '#f57c00'),
  info: shades('info', '#2196f3', '#e3f2fd', '#1976d2'),
} as const;

export const STATES = ['success', 'error', 'warning', 'info'] as const;

export const TEXT = {
  primary: variable('text-primary', 'rgba(0,0,0,0.87)'),
  secondary: variable('text-secondary', 'rgba(0,0,0,0.6)'),
  disabled: variable('text-disabled', 'rgba(0,0,0,0.38)'),
} as const;

export const RINGS = {
  primary: variable('primary-light', 'rgba(25, 118, 210, 0.2)'),
  error: variable('error-light', 'rgba(244, 67, 54, 0.2)'),
} as const;

export const GROUND = variable('background-default', '#fafafa');
export const PAPER = variable('background-paper', 'white');
export const DISABLED_GROUND = variable('action-disabledBackground', 'rgba(0,0,0,0.12)');
export const DIVIDER = variable('divider', 'rgba(0,0,0,0.12)');
export const RADIUS = variable('shape-borderRadius', '4px');
export const FONT = variable('font-family', 'sans-serif');

export const contrastText = (color: 'primary' | 'secondary') => variable(`${color}-contrastText`, 'white');
export const hoverTint = (fallback: string) => variable('action-hover', fallback);
export const space = (steps: number) => (steps === 0 ? '0' : variable(`spacing-${steps}`, `${steps * 8}px`));
export const shadow = (height: number, opacity: number) =>
  variable(`shadow-${height}`, `0 ${height}px ${height * 2}px rgba(0,0,0,${opacity})`);

/**
 * A ground in a colour's light shade, with text in its dark one. A theme's light shades are strong colours, on which that
 * text can't be read, so a themed window thins the ground, and a dark one takes the light shade for the text.
 */
export const tinted = ({ light, dark }: { readonly light: string; readonly dark: string }) =>
  `background: color-mix(in srgb, ${light} var(--pn-tint, 100%), transparent); color: light-dark(${dark}, ${light});`;

/** The rules that `write` makes for each of the values. */
export const each = <Value>(values: readonly Value[], write: (value: Value) => string) =>
  values.map(write).join('\n');
