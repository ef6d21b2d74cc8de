import { alpha, type CSSObject, darken, type Theme } from '@mui/material/styles';
import { untilLegible } from './untilLegible';

/** Empty elements in place of the kit's icons: the theme draws the boxes, so they look like those in rendered notes. */
export const checkboxIcons = {
  unchecked: <span className="ZezarCheckbox-icon" />,
  checked: <span className="ZezarCheckbox-icon ZezarCheckbox-iconChecked" />,
  indeterminate: <span className="ZezarCheckbox-icon ZezarCheckbox-iconIndeterminate" />,
};

export const radioIcons = {
  unselected: <span className="ZezarRadio-icon" />,
  selected: <span className="ZezarRadio-icon ZezarRadio-iconChecked" />,
};

interface CheckboxAppearance {
  readonly box: CSSObject;
  /** The box when it is checked or indeterminate. */
  readonly checked: CSSObject;
  readonly checkmark: CSSObject;
  readonly focusRing: CSSObject;
}

/** 18 px with its border, so that marks are placed in a square of 16. */
export function checkboxAppearance(isDark: boolean, primaryColor: string): CheckboxAppearance {
  const fill = fillUnderWhite(primaryColor);
  return {
    box: {
      position: 'relative',
      display: 'inline-block',
      flexShrink: 0,
      boxSizing: 'border-box',
      width: '18px',
      height: '18px',
      border: `1px solid ${isDark ? 'rgba(209,209,213,0.58)' : 'rgba(77,77,85,0.68)'}`,
      borderRadius: '5px',
      backgroundColor: isDark ? 'rgba(255,255,255,0.025)' : 'rgba(255,255,255,0.42)',
      transition:
        'background-color 150ms ease, border-color 150ms ease, box-shadow 150ms ease, transform 120ms ease',
    },
    checked: { borderColor: fill, backgroundColor: fill },
    checkmark: {
      '&::after': {
        content: '""',
        position: 'absolute',
        left: '5px',
        top: '1.5px',
        boxSizing: 'border-box',
        width: '6px',
        height: '10px',
        border: 'solid #ffffff',
        borderWidth: '0 2px 2px 0',
        borderRadius: '0.5px',
        transform: 'rotate(42deg)',
      },
    },
    focusRing: { boxShadow: `0 0 0 3px ${alpha(primaryColor, 0.28)}` },
  };
}

/** A plain HTML checkbox, as it stands in rendered task lists. */
export function nativeCheckboxSx(theme: Theme): CSSObject {
  const { box, checked, checkmark, focusRing } = checkboxAppearance(
    theme.palette.mode === 'dark',
    theme.palette.primary.main,
  );
  return {
    ...box,
    appearance: 'none',
    WebkitAppearance: 'none',
    margin: 0,
    cursor: 'pointer',
    '&:checked': { ...checked, ...checkmark },
    '&:focus-visible': { outline: 'none', ...focusRing },
    '&:active': { transform: 'scale(0.92)' },
    '&:disabled': { cursor: 'default', opacity: 0.6 },
  };
}

/** A light primary colour is darkened until the white mark on it can be seen. */
function fillUnderWhite(color: string): string {
  return untilLegible(color, { ground: '#ffffff', contrast: 3, change: darken });
}
