import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import type { CSSObject } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { translate } from '../../i18n/translate';
import { ZezarNoteIcon } from '../../icons/appIcons';
import { SearchIcon } from './noteListIcons';

/** A list that is about to fill doesn't flash its message. */
const DELAYED = {
  animation: 'appear 120ms ease 220ms backwards',
  '@keyframes appear': { from: { opacity: 0 } },
  '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
} as const;

/** Says why there are no rows. */
export function EmptyList({ isNarrowed }: { readonly isNarrowed: boolean }) {
  return (
    <Message sx={{ ...DELAYED, position: 'absolute', inset: 0 }}>
      <Box sx={{ fontSize: '36px', lineHeight: 0, opacity: 0.45 }}>
        {isNarrowed ? <SearchIcon fontSize="inherit" /> : <ZezarNoteIcon fontSize="inherit" />}
      </Box>
      <Box sx={{ fontSize: '14px', fontWeight: 600, color: 'text.primary' }}>
        {translate(isNarrowed ? 'notes.noResults' : 'notes.noNotes')}
      </Box>
      <Box sx={{ fontSize: '12.5px' }}>
        {translate(isNarrowed ? 'notes.noResultsDesc' : 'notes.noNotesDesc')}
      </Box>
    </Message>
  );
}

export function LoadingNotes() {
  return (
    <Message sx={{ ...DELAYED, justifyContent: 'center', height: '200px', padding: 0 }}>
      <CircularProgress size={40} />
      {translate('notes.loadingNotes')}
    </Message>
  );
}

interface MessageProps {
  readonly sx?: CSSObject;
  readonly children: ReactNode;
}

function Message({ sx, children }: MessageProps) {
  return (
    <Box
      role="status"
      sx={{
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        gap: '10px',
        padding: '56px 24px 24px',
        textAlign: 'center',
        color: 'text.secondary',
        ...sx,
      }}
    >
      {children}
    </Box>
  );
}
