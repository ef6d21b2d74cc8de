/*
 * Collects shared `sx` presets for margins, flex layouts, status icons and side panels. Bare
 * numbers and names such as 'error.main' get their theme meaning only through `sx`, not in a plain
 * `style`.
 */
import type { SxProps, Theme } from '@mui/material/styles';

type Presets = Record<string, SxProps<Theme>>;

/**
 * `satisfies` checks the values but keeps the exact keys, so a mistyped preset name doesn't
 * compile.
 */
export const spacingSx = { mb1: { mb: 1 }, mb2: { mb: 2 } } as const satisfies Presets;

export const flexSx = {
  row: { display: 'flex', alignItems: 'center' },
  rowGap1: { display: 'flex', alignItems: 'center', gap: 1 },
  rowGap2: { display: 'flex', alignItems: 'center', gap: 2 },
  column: { display: 'flex', flexDirection: 'column' },
  spaceBetween: { display: 'flex', alignItems: 'center', justifyContent: 'space-between' },
} as const satisfies Presets;

export const statusIconSx = {
  disabled: { fontSize: '20px', color: 'text.disabled' },
  warning: { fontSize: '20px', color: 'warning.main' },
  primary: { fontSize: '20px', color: 'primary.main' },
  error: { fontSize: '20px', color: 'error.main' },
  success: { fontSize: '20px', color: 'success.main' },
} as const satisfies Presets;

/**
 * `minHeight: 0` lets the panel shrink inside a flex column, so that a list in it can scroll.
 */
export const sidePanelSx = (theme: Theme) =>
  ({
    display: 'flex',
    flexDirection: 'column',
    height: '100%',
    minHeight: 0,
    padding: theme.spacing(1.25),
    backgroundColor: 'transparent',
  }) as const;
