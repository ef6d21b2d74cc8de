import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { CHRISTMAS_NAV_ICONS } from './christmasImages';

interface ChristmasIconProps {
  readonly entryId: string;
  readonly label: string;
  /** The icon of an entry that has no picture. */
  readonly children: ReactNode;
}

export function ChristmasIcon({ entryId, label, children }: ChristmasIconProps) {
  const picture = Object.hasOwn(CHRISTMAS_NAV_ICONS, entryId) ? CHRISTMAS_NAV_ICONS[entryId] : undefined;
  if (!picture) return children;
  return (
    <Box
      component="img"
      src={picture}
      alt={label}
      data-christmas-nav={entryId}
      // Otherwise the browser would drag the picture in place of the entry.
      draggable={false}
      sx={pictureSx}
    />
  );
}

const pictureSx = {
  width: '28px',
  height: '28px',
  objectFit: 'contain',
  '@keyframes nod': {
    '0%, 100%': { transform: 'rotate(0deg)' },
    '30%': { transform: 'rotate(-10deg)' },
    '65%': { transform: 'rotate(7deg)' },
  },
  '@media (prefers-reduced-motion: no-preference)': {
    'button:hover > &': { animation: 'nod 650ms ease' },
  },
} as const;
