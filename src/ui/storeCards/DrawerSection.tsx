/*
 * Groups content under a small heading, with an optional caption, as a section that stacks its
 * children at even distances.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

interface DrawerSectionProps {
  readonly title: string;
  /**
   * When empty or left out, no line is drawn for it, so the heading stands directly above the
   * content.
   */
  readonly caption?: string;
  readonly children: ReactNode;
}

export function DrawerSection({ title, caption, children }: DrawerSectionProps) {
  return (
    <Box component="section" sx={{ display: 'flex', flexDirection: 'column', gap: '10px', marginTop: '8px' }}>
      <div>
        <Typography component="h3" sx={{ fontSize: '14px', fontWeight: 650 }}>
          {title}
        </Typography>
        {caption && (
          <Typography variant="caption" color="textSecondary">
            {caption}
          </Typography>
        )}
      </div>
      {children}
    </Box>
  );
}
