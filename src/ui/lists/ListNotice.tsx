/*
 * Draws the centred messages that stand in for the rows of a list, one for an empty list and one
 * for a list that is loading. Both are status regions for screen readers and share `noticeSx` for
 * layout and a delayed fade-in.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import type { CSSObject } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { stillForm } from '../styles/stillForm';

interface EmptyNoticeProps {
  readonly icon: ReactNode;
  readonly title: string;
  readonly hint?: string;
}

/** Lies over a list of the sidebar and says why there are no rows. */
export function EmptyNotice({ icon, title, hint }: EmptyNoticeProps) {
  // Fills the nearest positioned ancestor, so the list's container must be positioned.
  return (
    <Box role="status" sx={{ ...noticeSx, position: 'absolute', inset: 0, padding: '56px 24px 24px' }}>
      <Box sx={{ fontSize: '36px', lineHeight: 0, opacity: 0.45 }}>{icon}</Box>
      <Box sx={{ fontSize: '14px', fontWeight: 600, color: 'text.primary' }}>{title}</Box>
      {hint && <Box sx={{ fontSize: '12.5px' }}>{hint}</Box>}
    </Box>
  );
}

export function LoadingNotice({ text }: { readonly text?: string }) {
  return (
    <Box role="status" sx={{ ...noticeSx, justifyContent: 'center', height: '200px' }}>
      <CircularProgress size={40} />
      {text}
    </Box>
  );
}

/**
 * `backwards` applies the transparent first frame during the 220 ms delay too, so a notice removed
 * before then is never seen.
 */
const noticeSx: CSSObject = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  gap: '10px',
  textAlign: 'center',
  color: 'text.secondary',
  // A list that is about to fill doesn't flash its message.
  animation: 'appear 120ms ease 220ms backwards',
  '@keyframes appear': { from: { opacity: 0 } },
  ...stillForm(),
};
