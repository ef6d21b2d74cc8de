import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { WEEKDAYS } from '../../ui/pickers/dateValue';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { chipStyles } from './chipStyles';
import { dayStyles } from './dayStyles';

/** The names of the weekdays over the days. It carries the styles of all days and chips, of which there are hundreds. */
export function MonthFrame({ children }: { readonly children: ReactNode }) {
  return (
    <Box sx={{ ...scrollbarSx, scrollbarGutter: 'auto', height: '100%', overflow: 'auto' }}>
      <Box sx={[gridSx, dayStyles, chipStyles]}>
        {WEEKDAYS.map((name) => (
          <Box key={name} sx={weekdaySx}>
            {name}
          </Box>
        ))}
        {children}
      </Box>
    </Box>
  );
}

const gridSx = {
  display: 'grid',
  gridTemplateColumns: 'repeat(7, minmax(80px, 1fr))',
  gridTemplateRows: 'auto',
  gridAutoRows: 'minmax(100px, 1fr)',
  boxSizing: 'border-box',
  minWidth: 'min-content',
  height: '100%',
  padding: '0 6px 6px',
} as const;

const weekdaySx = {
  padding: '10px 12px 8px',
  fontSize: '12px',
  fontWeight: 600,
  color: 'text.secondary',
} as const;
