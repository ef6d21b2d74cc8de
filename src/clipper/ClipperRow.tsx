import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { settingRowBlockSx, settingRowSx } from '../ui/styles/settings';

interface ClipperRowProps {
  readonly title: string;
  readonly caption: string;
  /** The control stands below the texts, not beside them. */
  readonly isWide?: boolean;
  readonly children: ReactNode;
}

/** One thing of the panel with its explanation and its control. */
export function ClipperRow({ title, caption, isWide, children }: ClipperRowProps) {
  return (
    <Box sx={isWide ? settingRowBlockSx : settingRowSx}>
      <Box sx={{ flex: 1, minWidth: 0, marginBottom: isWide ? '8px' : 0, overflowWrap: 'anywhere' }}>
        <Typography sx={{ fontSize: '14px', fontWeight: 600 }}>{title}</Typography>
        <Typography variant="caption" color="textSecondary">
          {caption}
        </Typography>
      </Box>
      {children}
    </Box>
  );
}
