/*
 * Draws the strip by which the sidebar is dragged, and leaves the dragging to its parent: the
 * handlers are spread onto the box, while `isResizing` only keeps the line visible.
 */
import Box from '@mui/material/Box';
import type { HTMLAttributes } from 'react';

interface ResizeHandleProps extends HTMLAttributes<HTMLElement> {
  readonly isResizing: boolean;
}

/** Lies across the right edge of the element around it. */
export function ResizeHandle({ isResizing, ...events }: ResizeHandleProps) {
  // Being 6px wide and 3px outside, the strip straddles the edge; insets of 2px leave a 2px line.
  // Without `touchAction: 'none'` the browser could take a touch drag for scrolling and cancel it.
  return (
    <Box
      {...events}
      role="separator"
      aria-orientation="vertical"
      aria-label="调整侧边栏宽度"
      sx={{
        position: 'absolute',
        top: 0,
        bottom: 0,
        right: '-3px',
        zIndex: 1,
        width: '6px',
        cursor: 'col-resize',
        userSelect: 'none',
        touchAction: 'none',
        '&::after': {
          content: '""',
          position: 'absolute',
          inset: '0 2px',
          borderRadius: '1px',
          backgroundColor: 'primary.main',
          opacity: isResizing ? 1 : 0,
          transition: 'opacity 120ms ease',
        },
        '&:hover::after': { opacity: isResizing ? 1 : 0.6 },
      }}
    />
  );
}
