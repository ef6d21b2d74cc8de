import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

interface SettingsSectionLabelProps {
  /** The first section of its tab. */
  readonly first?: boolean;
  readonly children: ReactNode;
}

/** The small caption that opens a section of rows. */
export function SettingsSectionLabel({ first = false, children }: SettingsSectionLabelProps) {
  return (
    <Typography
      component="h3"
      variant="caption"
      color="textSecondary"
      sx={{ display: 'block', marginTop: first ? '4px' : '32px', fontWeight: 600, letterSpacing: '0.02em' }}
    >
      {children}
    </Typography>
  );
}
