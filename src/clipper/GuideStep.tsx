/*
 * Draws one step of a guide as a round badge beside a title and its content, and shares the row
 * style for a step's buttons. The step keeps no state; its number and whether it is done come from
 * the caller.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { CheckIcon } from '../icons/actionIcons';

interface GuideStepProps {
  readonly index: number;
  /**
   * A done step shows a check on green instead of its number. Left out, it counts as not done.
   */
  readonly done?: boolean;
  readonly title: string;
  readonly children: ReactNode;
}

/** One numbered step of a guide. */
export function GuideStep({ index, done, title, children }: GuideStepProps) {
  return (
    <Box sx={{ display: 'flex', gap: '12px' }}>
      <Box sx={{ ...badgeSx, ...(done && doneSx) }}>
        {done ? <CheckIcon sx={{ fontSize: '14px' }} /> : index}
      </Box>
      <Box sx={contentSx}>
        <Typography color="textPrimary" sx={{ fontSize: '14px', fontWeight: 650 }}>
          {title}
        </Typography>
        {children}
      </Box>
    </Box>
  );
}

/**
 * An empty row is taken out of the layout, or the gap of the column around it would still show.
 */
export const buttonRowSx = {
  display: 'flex',
  flexWrap: 'wrap',
  gap: '8px',
  '&:empty': { display: 'none' },
} as const;

const badgeSx = {
  flex: 'none',
  display: 'grid',
  placeItems: 'center',
  width: '22px',
  height: '22px',
  borderRadius: '50%',
  backgroundColor: 'action.selected',
  fontSize: '12px',
  fontWeight: 650,
} as const;

const doneSx = { backgroundColor: 'success.main', color: 'success.contrastText' } as const;

/**
 * `minWidth: 0` lets the column become narrower than its longest word, so a long path can wrap
 * instead of widening the card.
 */
const contentSx = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'flex-start',
  gap: '6px',
  minWidth: 0,
  color: 'text.secondary',
  fontSize: '13px',
} as const;
