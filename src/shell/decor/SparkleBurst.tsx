/*
 * Draws the four sparks of one burst, flying from its point by CSS alone. Their styles are built
 * once, when the module loads. The animation runs on mounting, so a new burst needs a new key from
 * the parent.
 */
import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';
import type { Burst } from './Celebrations';

const SPARKS = ['#ba4050', '#609575', '#e5c679', '#f7eac5'].map((color, index) => {
  // Index 0 flies 18px right and 32px up, index 3 flies 42px right and 16px down.
  const way = `translate(${18 + 8 * index}px, ${(index - 2) * 16}px)`;
  const fly = keyframes({
    from: { transform: 'translate(0, 0) scale(0.4) rotate(0deg)', opacity: 1 },
    to: { transform: `${way} scale(0.1) rotate(160deg)`, opacity: 0 },
  });
  return {
    position: 'absolute',
    fontSize: '11px',
    lineHeight: 1,
    color,
    animation: `${fly} 900ms ease-out both`,
  };
});

export function SparkleBurst({ burst }: { readonly burst: Burst }) {
  return (
    <div style={{ position: 'absolute', left: burst.x, top: burst.y }}>
      {SPARKS.map((sparkSx) => (
        <Box key={sparkSx.color} component="span" sx={sparkSx}>
          ✦
        </Box>
      ))}
    </div>
  );
}
