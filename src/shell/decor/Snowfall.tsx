import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';
import { type CSSProperties, useState } from 'react';

const FLAKES = 32;
/** Of the window's width, in percent. */
const EDGE_BAND = 18;

/** Moved by CSS alone: no script runs while it snows. */
export function Snowfall() {
  const [flakes] = useState(() => Array.from({ length: FLAKES }, (_, id) => ({ id, style: makeFlake(id) })));
  return (
    <Box sx={snowSx}>
      {flakes.map(({ id, style }) => (
        <span key={id} style={style} />
      ))}
    </Box>
  );
}

function makeFlake(index: number): CSSProperties {
  const size = between(2, 5);
  return {
    left: `${pickPlace(index)}%`,
    width: size,
    height: size,
    // Its own faintness lies in the colour, so that all flakes share one animation.
    backgroundColor: `rgba(181, 216, 232, ${between(0.2, 0.55)})`,
    animationDuration: `${between(10, 22)}s`,
    animationDelay: `${-between(0, 22)}s`,
  };
}

/** Two of three flakes keep to the edges, away from what is being read. */
function pickPlace(index: number): number {
  if (index % 3 === 0) return between(0, 100);
  return index % 2 === 1 ? between(0, EDGE_BAND) : between(100 - EDGE_BAND, 100);
}

function between(least: number, most: number): number {
  return least + Math.random() * (most - least);
}

const fall = keyframes({
  '0%': { transform: 'translate(0, -20px)', opacity: 0 },
  '12%, 85%': { opacity: 1 },
  '100%': { transform: 'translate(35px, 105vh)', opacity: 0 },
});

const snowSx = {
  '& > span': {
    position: 'absolute',
    top: '-10px',
    borderRadius: '50%',
    animation: `${fall} linear infinite`,
  },
  '@media (prefers-reduced-motion: reduce)': { display: 'none' },
} as const;
