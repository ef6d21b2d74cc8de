/*
 * Shows text as it was typed, with its line breaks, and below it the attached files as lines that
 * open on a click. `partFiles` splits both out of the one string that the message holds.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { useState } from 'react';
import { FileIcon } from '../../icons/composerIcons';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { partFiles } from '../attachments/chatAttachments';

interface TypedTextProps {
  readonly compact?: boolean;
  readonly children: string;
}

/** A longer one scrolls, or the answer would stand pages below. */
const LONG_CHARS = 3000;

/** The user's own words, then the files that went with them. They are no Markdown: "2*3*4" has nothing to set in italics. */
export function TypedText({ compact = false, children }: TypedTextProps) {
  // The limit concerns the user's own words alone: 3000 characters still stand in full, 3001 go
  // into the scrolling box. Files don't count towards it.
  const { own, files } = partFiles(children);
  const size = compact ? { fontSize: '13.5px', lineHeight: 1.65 } : { fontSize: '14.5px', lineHeight: 1.7 };
  return (
    <Box sx={{ ...size, whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}>
      {own.length > LONG_CHARS ? <Box sx={scrolledSx}>{own}</Box> : own}
      {files.map((file, index) => (
        <AttachedText key={index} {...file} />
      ))}
    </Box>
  );
}

/**
 * Starts closed, and the text is in the page only while it is open. The number beside the name is
 * the string's length, in which an emoji usually counts as two or more.
 */
function AttachedText({ name, text }: { readonly name: string; readonly text: string }) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <div>
      <ButtonBase aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)} sx={fileSx}>
        <FileIcon />
        <span>{name}</span>
        <small>{`${text.length} 字`}</small>
      </ButtonBase>
      {isOpen && <Box sx={scrolledSx}>{text}</Box>}
    </div>
  );
}

const scrolledSx = { ...thinScrollbarSx, maxHeight: 240 } as const;

/**
 * The name may shrink and is cut with an ellipsis, while the length keeps its width and so stays
 * readable.
 */
const fileSx = {
  gap: '4px',
  maxWidth: '100%',
  font: 'inherit',
  '&:hover, &:focus-visible': { textDecoration: 'underline' },
  '& svg': { fontSize: '16px' },
  '& span': ellipsisSx,
  '& small': { flex: 'none', opacity: 0.8 },
} as const;
