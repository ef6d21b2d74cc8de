/*
 * Styles the kit's outlined fields, their labels and its selects. The root of a field sets the
 * background for hover and focus, and reaches into the outline element for the border. The label
 * shares its text style with the legend that makes the gap in the outline, so that the gap fits
 * the label.
 */
import { ChevronDownIcon } from '../../icons/controlIcons';
import { accentTextColor } from '../accentTextColor';
import type { KitComponents, LookInput } from './look';

/**
 * MUI draws the border on this element inside the field, not on the root, so the root's state
 * rules have to select it.
 */
const OUTLINE = '.MuiOutlinedInput-notchedOutline';
/**
 * The font size goes into a calc() below and must stay a CSS length: 0.85rem gives the legend
 * 0.6375rem.
 */
const LABEL_TEXT = { fontSize: '0.85rem', fontWeight: 600, letterSpacing: '0.005em' };

export function buildInputs({ isDark, surface }: LookInput): KitComponents {
  return {
    MuiOutlinedInput: {
      styleOverrides: {
        root: {
          borderRadius: '8px',
          backgroundColor: surface.control,
          transition: 'background-color 0.2s ease, box-shadow 0.2s ease',
          '&:hover': { backgroundColor: surface.controlHover },
          '&.Mui-focused': { backgroundColor: isDark ? 'rgba(255,255,255,0.05)' : '#ffffff' },
          [`&:hover:not(.Mui-focused, .Mui-error, .Mui-disabled) ${OUTLINE}`]: {
            borderColor: surface.strongBorder,
          },
          [`&.Mui-focused ${OUTLINE}`]: { borderWidth: '1px' },
          [`&.Mui-disabled ${OUTLINE}`]: { borderColor: surface.subtleBorder },
        },
        notchedOutline: {
          borderWidth: '1px',
          borderColor: surface.subtleBorder,
          transition: 'border-color 0.2s ease',
          // The gap in the outline is as wide as this copy of the label, which stands there at three quarters of its size.
          '& legend': { ...LABEL_TEXT, fontSize: `calc(0.75 * ${LABEL_TEXT.fontSize})` },
        },
      },
    },
    MuiInputBase: { styleOverrides: { input: { textOverflow: 'ellipsis' } } },
    MuiInputLabel: {
      styleOverrides: {
        // A focused field in error is left out, so its label keeps the kit's error colour.
        root: ({ theme }) => ({
          ...LABEL_TEXT,
          '&.Mui-focused:not(.Mui-error)': { color: accentTextColor(theme) },
        }),
      },
    },
    MuiSelect: {
      defaultProps: { IconComponent: ChevronDownIcon },
      styleOverrides: {
        // It gets as high as a text field.
        select: {
          minHeight: '20px',
          paddingTop: '10px',
          paddingBottom: '10px',
          fontSize: '0.9rem',
          lineHeight: '20px',
        },
        icon: { opacity: 0.75 },
      },
    },
  };
}
