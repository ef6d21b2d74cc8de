/*
 * Turns a panel's look into the style of its surface: 'frosted' picks the 'floating' glass and
 * 'compact' the 'sm' radius, while left-out values give 'popover' and 'md'.
 */
import type { CSSObject } from '@mui/material/styles';
import { type GlassTheme, glassSx } from '../../theme/glass';

export interface PanelLook {
  readonly density?: 'regular' | 'compact';
  readonly material?: 'solid' | 'frosted';
}

/** The surface of a floating panel. */
export function floatingPanelSurfaceSx(theme: GlassTheme, { density, material }: PanelLook = {}): CSSObject {
  return {
    ...glassSx(theme, material === 'frosted' ? 'floating' : 'popover', {
      radius: density === 'compact' ? 'sm' : 'md',
    }),
    overflow: 'hidden',
    transformOrigin: 'top left',
  };
}
