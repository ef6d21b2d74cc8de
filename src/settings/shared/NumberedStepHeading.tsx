/*
 * Draws the heading of one step, with its number in a filled circle before the text.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

interface NumberedStepHeadingProps {
  /**
   * Printed as given: a caller that counts from 0 has to add 1 itself.
   */
  readonly index: number;
  readonly children: ReactNode;
}

export function NumberedStepHeading({ index, children }: NumberedStepHeadingProps) {
  // The circle has a fixed size and doesn't shrink, so a long text can't squeeze it into an oval.
  return (
    <Typography
      component="h4"
      variant="subtitle2"
      sx={{ display: 'flex', alignItems: 'center', gap: '8px', fontWeight: 600 }}
    >
      <Box
        component="span"
        sx={{
          display: 'inline-grid',
          placeItems: 'center',
          flex: 'none',
          width: '20px',
          height: '20px',
          borderRadius: '50%',
          fontSize: '12px',
          lineHeight: 1,
          color: 'primary.contrastText',
          backgroundColor: 'primary.main',
        }}
      >
        {index}
      </Box>
      {children}
    </Typography>
  );
}
