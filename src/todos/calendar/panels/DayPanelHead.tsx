import Box from '@mui/material/Box';
import { format, isToday } from 'date-fns';
import type { ReactNode } from 'react';

/** The day that a panel is about, over the chips with its counts. */
export function DayPanelHead({ day, children }: { readonly day: Date; readonly children: ReactNode }) {
  return (
    <Box sx={{ padding: '14px 14px 2px' }}>
      <Box component="h2" sx={{ margin: '0 0 10px', fontSize: '15px', fontWeight: 650 }}>
        {format(day, 'MM月dd日') + (isToday(day) ? ' - 今天' : '')}
      </Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px' }}>{children}</Box>
    </Box>
  );
}
