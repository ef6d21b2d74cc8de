/*
 * Draws a small box with a tail to the right of its nearest positioned ancestor and fades it in
 * and out. Fade takes it out of the page only once it has faded, so the caller must keep the text
 * until then.
 */
import Box from '@mui/material/Box';
import Fade from '@mui/material/Fade';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { RADII } from '../../theme/glass';

interface RailBubbleProps {
  readonly isOpen: boolean;
  readonly children: ReactNode;
}

/** What the avatar says, to its right. */
export function RailBubble({ isOpen, children }: RailBubbleProps) {
  return (
    <Fade in={isOpen} unmountOnExit>
      <Box role="status" sx={bubbleSx}>
        {children}
      </Box>
    </Fade>
  );
}

/**
 * The tail is a 9px square turned by 45 degrees: its left and bottom borders meet at the tip, and
 * its inherited background covers the box's border behind it.
 */
function bubbleSx(theme: Theme): CSSObject {
  // Shared with the tail, so that both outlines match.
  const line = `1px solid ${theme.palette.divider}`;
  return {
    // No glass: the rail is made of it, and nothing within it can blur what lies behind.
    backgroundColor: theme.palette.background.paper,
    border: line,
    borderRadius: `${RADII.md}px`,
    boxShadow: theme.custom.surface.shadowMedium,
    position: 'absolute',
    left: 'calc(100% + 18px)',
    top: '50%',
    transform: 'translateY(-50%)',
    padding: '8px 14px',
    fontSize: '0.85rem',
    fontWeight: 500,
    whiteSpace: 'nowrap',
    color: theme.palette.text.primary,
    pointerEvents: 'none',
    '&::before': {
      content: '""',
      position: 'absolute',
      left: '-5px',
      top: 'calc(50% - 5px)',
      width: '9px',
      height: '9px',
      transform: 'rotate(45deg)',
      backgroundColor: 'inherit',
      borderLeft: line,
      borderBottom: line,
    },
  };
}
