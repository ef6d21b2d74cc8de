/*
 * Restyles the kit's slider as a thin rail with a white thumb, its colours and shadows picked for
 * light or dark when the function runs. Measures and transforms that depend on orientation or size
 * sit in variants, which the kit matches against the props of a slider. The thumb's shadow grows
 * under the pointer and gains a ring for keyboard focus.
 */
import { alpha } from '@mui/material/styles';
import type { KitComponents, LookInput } from './look';

export function buildSlider({ isDark, primary }: LookInput): KitComponents {
  // The light value comes first, whatever the mode; swapping two arguments would swap the modes.
  const pick = (light: string, dark: string) => (isDark ? dark : light);
  const shadow = pick(
    '0 1px 2px rgba(22,22,24,0.14), 0 3px 8px rgba(22,22,24,0.12)',
    '0 1px 2px rgba(0,0,0,0.4), 0 3px 8px rgba(0,0,0,0.3)',
  );
  const strongShadow = pick(
    '0 1px 2px rgba(22,22,24,0.16), 0 4px 10px rgba(22,22,24,0.16)',
    '0 1px 2px rgba(0,0,0,0.45), 0 4px 10px rgba(0,0,0,0.35)',
  );
  // The ring is joined to the strong shadow in one value below, because a second box-shadow would
  // replace the first instead of adding to it.
  const focusRing = `0 0 0 3px ${alpha(primary, 0.28)}`;

  // The kit centres the thumb on the rail with a transform, so the pressed state must repeat that
  // translation beside its scale, or the thumb would jump aside. A small horizontal slider matches
  // two root variants: the later one makes it 3 pixels high, and the 13 pixels of padding above
  // and below remain.
  return {
    MuiSlider: {
      styleOverrides: {
        root: {
          variants: [
            { props: { orientation: 'horizontal' }, style: { height: '4px', padding: '13px 0' } },
            { props: { orientation: 'horizontal', size: 'small' }, style: { height: '3px' } },
            { props: { orientation: 'vertical', size: 'small' }, style: { width: '3px' } },
          ],
        },
        rail: {
          opacity: 1,
          backgroundColor: pick('rgba(120,120,128,0.2)', 'rgba(120,120,128,0.32)'),
          boxShadow: pick('inset 0 1px 1px rgba(22,22,24,0.08)', 'inset 0 1px 2px rgba(0,0,0,0.35)'),
        },
        track: { border: 'none' },
        thumb: {
          width: '18px',
          height: '18px',
          backgroundColor: '#ffffff',
          boxShadow: shadow,
          transition: 'box-shadow 160ms ease, transform 160ms ease',
          '&::before': { boxShadow: 'none' },
          '&:hover, &.Mui-active': { boxShadow: strongShadow },
          '&.Mui-focusVisible, &.Mui-focusVisible:hover': { boxShadow: `${strongShadow}, ${focusRing}` },
          variants: [
            { props: { size: 'small' }, style: { width: '14px', height: '14px' } },
            {
              props: { orientation: 'horizontal' },
              style: { '&.Mui-active': { transform: 'translate(-50%, -50%) scale(1.08)' } },
            },
            {
              props: { orientation: 'vertical' },
              style: { '&.Mui-active': { transform: 'translate(-50%, 50%) scale(1.08)' } },
            },
          ],
        },
        mark: {
          width: '3px',
          height: '3px',
          borderRadius: '50%',
          backgroundColor: pick('rgba(22,22,24,0.25)', 'rgba(255,255,255,0.35)'),
          variants: [
            { props: { orientation: 'horizontal' }, style: { transform: 'translate(-50%, -50%)' } },
            { props: { orientation: 'vertical' }, style: { transform: 'translate(-50%, 50%)' } },
          ],
        },
        markActive: { opacity: 1, backgroundColor: 'rgba(255,255,255,0.85)' },
        markLabel: {
          fontSize: '11px',
          color: pick('rgba(22,22,24,0.5)', 'rgba(235,235,240,0.55)'),
        },
        valueLabel: {
          padding: '2px 6px',
          borderRadius: '6px',
          fontSize: '11px',
          fontWeight: 600,
          backgroundColor: pick('rgba(22,22,24,0.85)', 'rgba(60,60,66,0.95)'),
        },
      },
    },
  };
}
