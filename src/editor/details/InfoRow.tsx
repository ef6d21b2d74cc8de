/*
 * Lays out one line of details: a label of fixed width, a value that takes the remaining room, and
 * an optional action at the end.
 */
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

interface InfoRowProps {
  readonly label: string;
  readonly action?: ReactNode;
  readonly children: ReactNode;
}

export function InfoRow({ label, action, children }: InfoRowProps) {
  // The minWidth of 0 lets a long value shrink and be cut off instead of pushing the action out.
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', minHeight: 32, fontSize: '13px' }}>
      <Box sx={{ flexShrink: 0, width: 36, fontSize: '12px', color: 'text.secondary' }}>{label}</Box>
      <Box sx={{ flex: 1, minWidth: 0 }}>{children}</Box>
      {action}
    </Box>
  );
}
