/*
 * Builds the kit's switch from a few shared measures. The thumb's width and its travel are CSS
 * variables set on the root and set anew for the small size, so the same formulas serve both.
 * Turning the switch on moves its base to the right, while the invisible input inside moves back
 * by the same distance and keeps the pressable area over the track. A pressed thumb stretches
 * towards the middle.
 */
import { alpha } from '@mui/material/styles';
import type { KitComponents, LookInput } from './look';

/**
 * The 1.36 lies above 1, so a movement runs past its end and settles back. The base and the input
 * must share this curve and the 260 ms, or the pressable area would drift on the way.
 */
const OVERSHOOT = 'cubic-bezier(0.34, 1.36, 0.64, 1)';
/**
 * The gap between thumb and edge. The root's size is written out and must follow these sums: 3 +
 * 22 + 18 + 3 = 46 wide and 3 + 22 + 3 = 28 high, or 36 by 22 when small.
 */
const INSET = '3px';
/**
 * A pressed thumb is 22 + 5 = 27 pixels wide. When on, its base moves only 18 - 5 = 13, so the
 * right end stays at 13 + 27 = 40, just as 18 + 22; the input's left of 5 - 18 = -13 cancels that
 * move.
 */
const STRETCH = '5px';
const THUMB = 'var(--zezar-switch-thumb)';
const TRAVEL = 'var(--zezar-switch-travel)';

/**
 * The small size repeats thumb, padding and travel because the kit's own small rules use more
 * specific selectors than the plain slots.
 */
export function buildSwitch({ isDark, primary }: LookInput): KitComponents {
  return {
    MuiSwitch: {
      defaultProps: { disableRipple: true },
      styleOverrides: {
        root: {
          '--zezar-switch-thumb': '22px',
          '--zezar-switch-travel': '18px',
          width: '46px',
          height: '28px',
          padding: 0,
          overflow: 'visible',
          forcedColorAdjust: 'none', // on and off would look alike
          '&:active .MuiSwitch-switchBase:not(.Mui-disabled) .MuiSwitch-thumb': {
            width: `calc(${THUMB} + ${STRETCH})`,
          },
          // A stretched thumb that is on stays flush with the right end.
          '&:active .MuiSwitch-switchBase.Mui-checked:not(.Mui-disabled)': {
            transform: `translateX(calc(${TRAVEL} - ${STRETCH}))`,
            '& .MuiSwitch-input': { left: `calc(${STRETCH} - ${TRAVEL})` },
          },
        },
        sizeSmall: {
          '--zezar-switch-thumb': '16px',
          '--zezar-switch-travel': '14px',
          width: '36px',
          height: '22px',
          padding: 0,
          '& .MuiSwitch-thumb': { width: THUMB, height: THUMB },
          '& .MuiSwitch-switchBase': { padding: INSET },
          '& .MuiSwitch-switchBase.Mui-checked': { transform: `translateX(${TRAVEL})` },
        },
        switchBase: {
          padding: INSET,
          color: '#ffffff',
          transition: `transform 260ms ${OVERSHOOT}`,
          '&:hover, &.Mui-checked:hover': { backgroundColor: 'transparent' },
          '&.Mui-focusVisible': { outline: 'none' },
          '&.Mui-focusVisible + .MuiSwitch-track': {
            outline: `2px solid ${alpha(primary, 0.55)}`,
            outlineOffset: '2px',
          },
          '&.Mui-checked': { color: '#ffffff', transform: `translateX(${TRAVEL})` },
          '&.Mui-checked .MuiSwitch-input': { left: `calc(-1 * ${TRAVEL})` },
          '&.Mui-checked + .MuiSwitch-track': {
            opacity: 1,
            borderColor: alpha(primary, isDark ? 0.5 : 0.35),
            boxShadow: 'inset 0 1px 2px rgba(0,0,0,0.12)',
          },
          '&.Mui-disabled .MuiSwitch-thumb': { boxShadow: 'none' },
          '&.Mui-disabled + .MuiSwitch-track, &.Mui-checked.Mui-disabled + .MuiSwitch-track': {
            opacity: 0.4,
          },
        },
        // What can be pressed is exactly the switch: the field travels with the thumb, so it is moved back as fast.
        input: {
          left: 0,
          transition: `left 260ms ${OVERSHOOT}`,
          width: `calc(${THUMB} + ${TRAVEL} + 2 * ${INSET})`,
        },
        thumb: {
          width: THUMB,
          height: THUMB,
          border: 'none',
          borderRadius: '999px',
          backgroundColor: '#ffffff',
          boxShadow: isDark
            ? '0 1px 2px rgba(0,0,0,0.4), 0 3px 8px rgba(0,0,0,0.3)'
            : '0 1px 2px rgba(22,22,24,0.14), 0 3px 8px rgba(22,22,24,0.12)',
          transition: `width 200ms ${OVERSHOOT}`,
        },
        track: {
          boxSizing: 'border-box',
          opacity: 1,
          border: `1px solid ${isDark ? 'rgba(255,255,255,0.08)' : 'rgba(22,22,24,0.06)'}`,
          borderRadius: '999px',
          backgroundColor: isDark ? 'rgba(120,120,128,0.32)' : 'rgba(120,120,128,0.2)',
          boxShadow: isDark ? 'inset 0 1px 2px rgba(0,0,0,0.35)' : 'inset 0 1px 2px rgba(22,22,24,0.08)',
          transition:
            'background-color 220ms ease, border-color 220ms ease, box-shadow 220ms ease, opacity 220ms ease',
        },
      },
    },
  };
}
