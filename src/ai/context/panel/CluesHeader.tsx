/*
 * Renders the top row of the clue panel with a summary, a spinner while clues are loading, and a
 * chevron that turns over when the panel is open. Whether it is open is the parent's to keep: a
 * click only calls onToggle, and the new state comes back as isOpen.
 */
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import { ZezarSparkleIcon } from '../../../icons/appIcons';
import { ChevronDownIcon } from '../../../icons/controlIcons';
import { Spinner } from '../../cards/parts/cardParts';
import { summarizeClues } from './clueTexts';
import type { Clues } from './useClues';

interface CluesHeaderProps {
  readonly clues: Clues;
  readonly isOpen: boolean;
  /** Without it the panel stays as it is. */
  readonly onToggle?: () => void;
}

/** A click on its button reaches the header, like one anywhere else in it. */
export function CluesHeader({ clues, isOpen, onToggle }: CluesHeaderProps) {
  // The Box alone handles the click. A handler on the button as well would call onToggle twice,
  // since the event bubbles.
  return (
    <Box onClick={onToggle} sx={headerSx} style={{ cursor: onToggle && 'pointer' }}>
      <ZezarSparkleIcon color="primary" sx={{ fontSize: 16 }} />
      <b>AI 发现</b>
      <small>{summarizeClues(clues)}</small>
      {clues.isLoading && <Spinner />}
      {onToggle && (
        <IconButton size="small" aria-label={isOpen ? '收起相关上下文' : '展开相关上下文'}>
          <ChevronDownIcon sx={{ fontSize: 16, rotate: isOpen ? '180deg' : 'none' }} />
        </IconButton>
      )}
    </Box>
  );
}

/**
 * The summary takes the space left over and ends in an ellipsis, so a long reason doesn't push the
 * button out.
 */
const headerSx = {
  display: 'flex',
  alignItems: 'center',
  gap: '6px',
  minHeight: 40,
  padding: '0 10px 0 16px',
  fontSize: '12.5px',
  whiteSpace: 'nowrap',
  '& > small': {
    flex: 1,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    fontSize: '12px',
    color: 'text.secondary',
  },
} as const;
