/*
 * Centres an icon, a title and an optional hint in the full height of its container, for a trash
 * that is empty, a search without matches or a missing selection.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { TrashIcon } from '../../icons/trashIcons';

interface TrashPlaceholderProps {
  readonly title: string;
  /**
   * Wrapped in a Typography that renders a paragraph, so pass text or inline elements, not blocks.
   */
  readonly children?: ReactNode;
}

/** Stands where no note of the trash can be shown. */
export function TrashPlaceholder({ title, children }: TrashPlaceholderProps) {
  return (
    <Box
      sx={{
        height: '100%',
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: '6px',
        padding: '24px',
        textAlign: 'center',
        color: 'text.secondary',
      }}
    >
      <TrashIcon sx={{ fontSize: 40, opacity: 0.45, marginBottom: '6px' }} />
      <Typography sx={{ fontSize: '0.95rem', fontWeight: 600 }}>{title}</Typography>
      {children && <Typography variant="body2">{children}</Typography>}
    </Box>
  );
}
