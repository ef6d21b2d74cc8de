/*
 * Styles drawers and list items. A selected row is tinted with the primary colour at a low alpha
 * that rises under the pointer, from 0.1 to 0.14 in light mode and from 0.16 to 0.22 in dark.
 */
import { alpha } from '@mui/material/styles';
import type { KitComponents, LookInput } from './look';

export function buildLists({ isDark, primary }: LookInput): KitComponents {
  // The kit gives items with two lines a wider margin of their own, so multiline has to repeat the
  // root's 4 pixels.
  return {
    MuiDrawer: {
      styleOverrides: { paper: { backgroundColor: isDark ? '#161618' : '#f4f4f2', borderRight: 'none' } },
    },
    MuiListItemButton: {
      styleOverrides: {
        root: {
          margin: '4px 8px',
          borderRadius: '8px',
          transition: 'background-color 0.2s ease, color 0.2s ease',
          '&.Mui-selected': { backgroundColor: alpha(primary, isDark ? 0.16 : 0.1) },
          '&.Mui-selected:hover': { backgroundColor: alpha(primary, isDark ? 0.22 : 0.14) },
        },
      },
    },
    MuiListItemText: {
      defaultProps: {
        slotProps: {
          primary: { variant: 'body2', sx: { fontWeight: 600, lineHeight: 1.6 } },
          secondary: {
            variant: 'caption',
            sx: { display: 'block', marginTop: '4px', lineHeight: 1.6, color: 'text.secondary' },
          },
        },
      },
      styleOverrides: {
        root: { marginTop: '4px', marginBottom: '4px' },
        multiline: { marginTop: '4px', marginBottom: '4px' },
      },
    },
  };
}
