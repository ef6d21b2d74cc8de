/*
 * Lays out cards in as many equal columns as fit, and offers a card with a title and a hint for
 * when there are none.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { emptyStateCardSx } from '../styles/cards';

export function CardGrid({ children }: { readonly children: ReactNode }) {
  return <Box sx={gridSx}>{children}</Box>;
}

/** Says why there are no cards. */
export function EmptyCard({ title, hint }: { readonly title: string; readonly hint: string }) {
  return (
    <Box role="status" sx={emptyStateCardSx}>
      <Typography color="textPrimary" sx={{ marginBottom: '4px', fontSize: '15px', fontWeight: 600 }}>
        {title}
      </Typography>
      <Typography variant="body2">{hint}</Typography>
    </Box>
  );
}

/**
 * The inner min() lets a column shrink with a container narrower than 280px, where a plain 280px
 * would overflow.
 */
const gridSx = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fill, minmax(min(280px, 100%), 1fr))',
  gap: '16px',
} as const;
