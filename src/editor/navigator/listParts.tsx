/*
 * Holds the parts that the navigator's lists are built of: a captioned section with room for
 * buttons, a muted hint, a row that is a native button, and a span cut to two lines. The row
 * leaves the button's type to its users, and without one it would submit a form that it stands in.
 */
import Box from '@mui/material/Box';
import { styled } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { cutLinesSx } from '../../ui/styles/cutLinesSx';

interface SectionProps {
  readonly caption: string;
  /** They stand at the right of the caption. */
  readonly buttons?: ReactNode;
  readonly children: ReactNode;
}

/** One of the navigator's lists. */
export function Section({ caption, buttons, children }: SectionProps) {
  // The caption also names the section for screen readers. The margin applies just where one
  // section directly follows another, so the first gets none.
  return (
    <Box component="section" aria-label={caption} sx={{ '& + &': { marginTop: '6px' } }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '2px', height: '28px', padding: '0 4px 0 8px' }}>
        <Typography variant="caption" color="textSecondary" sx={{ flex: 1, fontWeight: 600 }}>
          {caption}
        </Typography>
        {buttons}
      </Box>
      {children}
    </Box>
  );
}

export function Hint({ children }: { readonly children: ReactNode }) {
  return (
    <Typography color="textSecondary" sx={{ padding: '6px 8px', fontSize: '12.5px' }}>
      {children}
    </Typography>
  );
}

/** A plain element: an outline may have a thousand of them. */
export const Row = styled('button')(({ theme: { palette } }) => ({
  display: 'block',
  width: '100%',
  padding: '5px 8px',
  border: 0,
  borderRadius: '8px',
  background: 'none',
  color: palette.text.primary,
  font: 'inherit',
  fontSize: '13px',
  lineHeight: '18px',
  textAlign: 'left',
  cursor: 'pointer',
  '&:hover': { backgroundColor: palette.action.hover },
  '&:focus-visible': { outline: `2px solid ${palette.primary.main}`, outlineOffset: '-2px' },
}));

/**
 * A span, because a button may hold only inline content.
 */
export const TwoLines = styled('span')(cutLinesSx(2));
