/*
 * Draws a thin bar that is either filled to a percentage or, without a value, swept by a moving
 * strip.
 */
import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';

/**
 * Keeps a sliver visible at 0; the aria value still reports the real number.
 */
const LEAST_PERCENT = 3;

/** Without a value, in per cent, it only shows that something is going on. */
export function ActionProgressBar({ value }: { readonly value?: number }) {
  return (
    <Box role="progressbar" aria-valuenow={value} sx={trackSx}>
      {value === undefined ? (
        <Box sx={sweepSx} />
      ) : (
        <Box sx={barSx} style={{ width: `${Math.max(value, LEAST_PERCENT)}%` }} />
      )}
    </Box>
  );
}

const STILL = '@media (prefers-reduced-motion: reduce)';
/**
 * Translate percentages refer to the strip's own width: at 30% of the track, 334% moves it about
 * 100% of the track, just past the right edge.
 */
const sweep = keyframes({ from: { transform: 'translateX(-100%)' }, to: { transform: 'translateX(334%)' } });

const trackSx = { height: 3, overflow: 'hidden', borderRadius: '2px', backgroundColor: 'action.selected' };
const fillSx = { height: '100%', borderRadius: 'inherit', backgroundColor: 'primary.main' };
const barSx = { ...fillSx, transition: 'width 500ms ease', [STILL]: { transition: 'none' } };
/**
 * With reduced motion, a still, faint full-width fill replaces the sweep.
 */
const sweepSx = {
  ...fillSx,
  width: '30%',
  animation: `${sweep} 1.4s ease-in-out infinite`,
  [STILL]: { width: '100%', opacity: 0.35, animation: 'none' },
};
