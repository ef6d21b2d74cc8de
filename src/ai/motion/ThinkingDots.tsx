/*
 * Draws three dots that brighten and rise one after another in the current text colour.
 */
import Box from '@mui/material/Box';
import type { CSSObject } from '@mui/material/styles';
import { stillForm } from '../../ui/styles/stillForm';

interface ThinkingDotsProps {
  /** Both in px. */
  readonly size?: number;
  readonly gap?: number;
}

/**
 * Also used as React keys, so the values must differ. With the peak at 40% of 1.2 s, the dots
 * crest at 0.48, 0.64 and 0.8 s.
 */
const DELAYS = ['0s', '0.16s', '0.32s'];

export function ThinkingDots({ size = 4, gap = 3 }: ThinkingDotsProps) {
  return (
    <Box component="span" aria-hidden sx={rowSx} style={{ gap }}>
      {DELAYS.map((animationDelay) => (
        <span key={animationDelay} style={{ width: size, height: size, animationDelay }} />
      ))}
    </Box>
  );
}

/**
 * The inline delay outranks the one that the `animation` shorthand resets. `backwards` gives
 * waiting dots the first keyframe, so they do not start out at full opacity.
 */
const rowSx: CSSObject = {
  display: 'inline-flex',
  alignItems: 'center',
  '& > span': {
    borderRadius: '50%',
    backgroundColor: 'currentColor',
    animation: 'zezarAiDot 1.2s ease-in-out infinite backwards',
    ...stillForm({ opacity: 0.6 }),
  },
  '@keyframes zezarAiDot': {
    '0%, 80%, 100%': { opacity: 0.35, transform: 'scale(0.92)' },
    '40%': { opacity: 1, transform: 'translateY(-1.5px)' },
  },
};
