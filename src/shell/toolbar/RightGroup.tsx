import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

/** The actions of a view, behind a thin line. Without any there is no line either. */
export function RightGroup({ children }: { readonly children: ReactNode }) {
  return (
    <Box
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: '4px',
        '&:empty': { display: 'none' },
        '&::before': {
          content: '""',
          width: '1px',
          height: '18px',
          marginRight: '8px',
          backgroundColor: 'divider',
        },
      }}
    >
      {children}
    </Box>
  );
}
