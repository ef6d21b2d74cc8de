/*
 * Gives cards their look as functions of the MUI theme. One base of rounded corners, divider
 * border and paper fill is spread first into the other styles, so a change to it reaches them too.
 */
import type { CSSObject, Theme } from '@mui/material/styles';

export function cardSurfaceSx({ palette }: Theme): CSSObject {
  return {
    borderRadius: '14px',
    border: `1px solid ${palette.divider}`,
    backgroundColor: palette.background.paper,
  };
}

export function emptyStateCardSx(theme: Theme): CSSObject {
  return {
    ...cardSurfaceSx(theme),
    padding: theme.spacing(4),
    textAlign: 'center',
    color: theme.palette.text.secondary,
  };
}

/** Cards of the plugin and widget stores. */
export function pluginCardSx() {
  // The result is itself a theme function, which `sx` calls later.
  return (theme: Theme): CSSObject => ({
    ...cardSurfaceSx(theme),
    boxShadow: 'none',
    overflow: 'hidden',
    transition: 'border-color 150ms ease',
    '&:hover': {
      borderColor: theme.palette.mode === 'dark' ? 'rgba(255,255,255,0.18)' : 'rgba(22,22,24,0.18)',
    },
  });
}
