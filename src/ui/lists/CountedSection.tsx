import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { ellipsisSx } from '../styles/ellipsisSx';
import { sxList } from '../styles/sxList';

interface CountedSectionProps {
  readonly title: string;
  readonly count: number;
  readonly sx?: SxProps<Theme>;
  readonly children: ReactNode;
}

/** A short list in a panel, under its name and its length. An empty one takes no room. */
export function CountedSection({ title, count, sx, children }: CountedSectionProps) {
  if (count === 0) return null;
  return (
    <Box component="section" aria-label={title} sx={[{ padding: '10px 8px 8px' }, ...sxList(sx)]}>
      <Typography
        variant="caption"
        component="h3"
        color="textSecondary"
        sx={{ padding: '0 8px 4px', fontWeight: 600 }}
      >
        {`${title} · ${count}`}
      </Typography>
      {children}
    </Box>
  );
}

/** For the button of a note in such a list: its title in a `div`, each further line in a `small`. */
export const noteRowSx = {
  display: 'block',
  width: '100%',
  minWidth: 0,
  padding: '5px 8px',
  borderRadius: '8px',
  textAlign: 'left',
  font: 'inherit',
  fontSize: '13px',
  lineHeight: 1.5,
  '&:hover, &:focus-visible': { backgroundColor: 'action.hover' },
  '& > div, & > small': {
    display: 'block',
    ...ellipsisSx,
  },
  '& > small': { fontSize: '12px', color: 'text.secondary' },
} as const;
