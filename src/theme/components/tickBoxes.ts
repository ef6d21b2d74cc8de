/*
 * Styles checkboxes, radio buttons and the labels beside them. Default props swap the kit's icons
 * for the app's own, and the overrides on the roots then draw those icons by class name. The
 * checkbox's parts come from checkboxAppearance, while the radio's circle is written out here.
 * Both share the hover fill, the dimming when disabled and the slight shrinking when pressed.
 */
import { alpha, type CSSObject } from '@mui/material/styles';
import { checkboxAppearance, checkboxIcons, radioIcons } from '../checkbox';
import type { KitComponents, LookInput } from './look';

/**
 * The label's margin of -6px cancels the 6 pixels of padding around both controls, so the two must
 * change together.
 */
export function buildTickBoxes({ isDark, primary }: LookInput): KitComponents {
  // A checked icon takes the checked fill and the checkmark; an indeterminate one takes only the
  // fill and draws its own bar. The bar's centre lies at 4 + 4 = 8 pixels from the left and 7 + 1
  // = 8 from the top.
  const { box, checked, checkmark, focusRing } = checkboxAppearance(isDark, primary);
  const hover: CSSObject = {
    backgroundColor: isDark ? 'rgba(255,255,255,0.055)' : 'rgba(22,22,24,0.045)',
  };

  // Ripple and outline are both turned off, so the ring on the icon is what shows keyboard focus.
  // The radio's dot is there even when unselected, scaled to 0, so that it can grow in a
  // transition; it measures 18 - 2 * 1.5 - 2 * 4 = 7 pixels.
  return {
    MuiFormControlLabel: {
      defaultProps: { slotProps: { typography: { variant: 'body2' } } },
      styleOverrides: { root: { marginLeft: '-6px' } }, // a box begins where the text above it does
    },
    MuiCheckbox: {
      defaultProps: {
        icon: checkboxIcons.unchecked,
        checkedIcon: checkboxIcons.checked,
        indeterminateIcon: checkboxIcons.indeterminate,
        disableRipple: true,
      },
      styleOverrides: {
        root: {
          padding: '6px',
          borderRadius: '8px',
          transition: 'background-color 150ms ease',
          '& .ZezarCheckbox-icon': box,
          '& .ZezarCheckbox-iconChecked': { ...checked, ...checkmark },
          '& .ZezarCheckbox-iconIndeterminate': {
            ...checked,
            '&::after': {
              content: '""',
              position: 'absolute',
              left: '4px',
              top: '7px',
              width: '8px',
              height: '2px',
              borderRadius: '2px',
              backgroundColor: '#ffffff',
            },
          },
          '&:hover': hover,
          '&.Mui-focusVisible': { outline: 'none' },
          '&.Mui-focusVisible .ZezarCheckbox-icon': focusRing,
          '&.Mui-disabled': { opacity: 0.4 },
          '&:active .ZezarCheckbox-icon': { transform: 'scale(0.92)' },
        },
      },
    },
    MuiRadio: {
      defaultProps: { icon: radioIcons.unselected, checkedIcon: radioIcons.selected, disableRipple: true },
      styleOverrides: {
        root: {
          padding: '6px',
          borderRadius: '50%',
          '& .ZezarRadio-icon': {
            position: 'relative',
            boxSizing: 'border-box',
            width: '18px',
            height: '18px',
            border: `1.5px solid ${isDark ? 'rgba(209,209,213,0.58)' : 'rgba(77,77,85,0.68)'}`,
            borderRadius: '50%',
            backgroundColor: isDark ? 'rgba(255,255,255,0.025)' : 'rgba(255,255,255,0.42)',
            transition:
              'border-color 150ms ease, background-color 150ms ease, box-shadow 150ms ease, transform 150ms ease',
            '&::after': {
              content: '""',
              position: 'absolute',
              inset: '4px',
              borderRadius: '50%',
              backgroundColor: primary,
              transform: 'scale(0)',
              transition: 'transform 150ms ease',
            },
          },
          '& .ZezarRadio-iconChecked': { borderColor: primary, '&::after': { transform: 'scale(1)' } },
          '&:hover': hover,
          '&.Mui-focusVisible': { outline: 'none' },
          '&.Mui-focusVisible .ZezarRadio-icon': { boxShadow: `0 0 0 3px ${alpha(primary, 0.22)}` },
          '&.Mui-disabled': { opacity: 0.4 },
          '&:active .ZezarRadio-icon': { transform: 'scale(0.92)' },
        },
      },
    },
  };
}
