/*
 * Sets a heading with an optional caption beneath it and an optional action beside it. The text
 * column takes the remaining width and may shrink, so a long title wraps instead of pushing the
 * action out.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Caption } from '../shared/texts';

interface PageTitleProps {
  readonly caption?: string;
  /** Stands at the right. */
  readonly action?: ReactNode;
  readonly children: ReactNode;
}

/** Heads the page of one service. */
export function PageTitle({ caption, action, children }: PageTitleProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography component="h3" sx={{ fontSize: '16px', fontWeight: 600 }}>
          {children}
        </Typography>
        {caption && <Caption component="p">{caption}</Caption>}
      </Box>
      {action}
    </Box>
  );
}
