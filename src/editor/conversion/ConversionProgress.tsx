/*
 * Shows a turning ring above a line of text with three blinking dots, moved by CSS alone.
 */
import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';
import Typography from '@mui/material/Typography';

const turn = keyframes({ to: { transform: 'rotate(360deg)' } });
const lightUp = keyframes({ '0%, 100%': { opacity: 0.2 }, '40%': { opacity: 1 } });
/**
 * Each dot is brightest at 40% of its 1.5 s, so the three peak at 0.6, 0.85 and 1.1 s, one after
 * the other.
 */
const DOT_DELAYS = ['0s', '0.25s', '0.5s'];

/**
 * The mask cuts the disc to a ring: with a radius of 24 px it is clear up to 19 px and solid from
 * 20 px. The gradient ends in its first colour, which hides the seam.
 */
const ringSx = {
  width: 48,
  height: 48,
  borderRadius: '50%',
  background: 'conic-gradient(#3b82f6, #8b5cf6, #ec4899, #f59e0b, #10b981, #3b82f6)',
  mask: 'radial-gradient(farthest-side, transparent calc(100% - 5px), #000 calc(100% - 4px))',
  animation: `${turn} 0.9s linear infinite`,
} as const;

export function ConversionProgress({ text }: { readonly text?: string }) {
  return (
    <Box role="status" sx={{ display: 'grid', justifyItems: 'center', gap: 2.5, paddingBlock: 4 }}>
      <Box sx={ringSx} />
      <Typography color="textSecondary" sx={{ fontSize: '14px' }}>
        {text || 'AI 转换中'}
        {DOT_DELAYS.map((delay) => (
          <Box
            key={delay}
            component="span"
            aria-hidden
            sx={{ animation: `${lightUp} 1.5s ${delay} infinite both` }}
          >
            .
          </Box>
        ))}
      </Typography>
    </Box>
  );
}
