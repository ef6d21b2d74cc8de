/*
 * Styles MUI's chip by one of two routes, chosen from the props of the chip being drawn. A
 * clickable chip in the default or primary colour borrows the look of pillButtonSx; any other gets
 * the variants that match its variant and colour. Both routes start from the same radius and
 * weight, and in both a primary chip's delete icon inherits the text colour.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { accentTextColor } from '../accentTextColor';
import { pillButtonSx } from '../pillButton';
import type { KitComponents, LookInput } from './look';

export function buildChip({ isDark, primary, surface }: LookInput): KitComponents {
  // Several entries can match one chip and add up: an outlined primary chip gets the strong
  // border, the accent text and an icon that inherits that text colour.
  const plain = (theme: Theme): CSSObject => ({
    variants: [
      {
        props: { variant: 'filled', color: 'primary' },
        style: {
          backgroundColor: alpha(primary, isDark ? 0.2 : 0.1),
          color: isDark ? '#ffffff' : accentTextColor(theme),
          '&.MuiChip-clickable:hover': { backgroundColor: alpha(primary, isDark ? 0.28 : 0.16) },
        },
      },
      { props: { variant: 'filled', color: 'default' }, style: { backgroundColor: surface.active } },
      { props: { variant: 'outlined' }, style: { borderColor: surface.strongBorder } },
      { props: { variant: 'outlined', color: 'primary' }, style: { color: accentTextColor(theme) } },
      { props: { color: 'primary' }, style: { '& .MuiChip-icon': { color: 'inherit' } } },
    ],
  });

  return {
    MuiChip: {
      styleOverrides: {
        // The chosen route is spread last, so its keys win over the radius and weight set before
        // it.
        root: ({ theme, ownerState: { clickable, color = 'default' } }) => ({
          borderRadius: '8px',
          fontWeight: 500,
          ...(color === 'primary' && readableDeleteIcon),
          ...(clickable && (color === 'default' || color === 'primary')
            ? clickablePill(theme, color === 'primary')
            : plain(theme)),
        }),
      },
    },
  };
}

/** The kit draws it for a chip filled with the full colour, and this one is pale. */
const readableDeleteIcon: CSSObject = {
  '& .MuiChip-deleteIcon': { '&, &:hover, &:active': { color: 'inherit' } },
};

/**
 * A primary chip is drawn as a selected pill, a default one as an unselected pill.
 */
function clickablePill(theme: Theme, selected: boolean): CSSObject {
  const pill = pillButtonSx(theme, selected);
  return {
    ...pill,
    '&.Mui-focusVisible': { backgroundColor: pill.backgroundColor }, // the outline tells enough
    '& .MuiChip-label': { paddingLeft: '9px', paddingRight: '9px' },
    '& .MuiChip-icon': { marginLeft: '8px', fontSize: '15px', color: 'inherit' },
  };
}
