/*
 * Shows the tags of a note as one compact button and opens the popover that edits them. The store
 * keeps the tags as text, which is parsed anew at each render into a first tag and the rest. A
 * click stores the button element in state, and that one value places the popover and tells
 * whether it is open. Closing sets it back to null.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { useStore } from 'zustand';
import { inOneLine } from '../../../common/cutText';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { parseTags } from '../../utils/notes/tags';
import type { NoteEditing } from '../note/NoteEditing';
import { NoteTagPopover } from '../tags/NoteTagPopover';

interface TagsButtonProps {
  readonly editing: NoteEditing;
  readonly maxWidth: number;
}

/** The first tag of the note and how many more there are. Opens the field that changes them. */
export function TagsButton({ editing, maxWidth }: TagsButtonProps) {
  const text = useStore(editing.store, (state) => state.tags);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Three tags a, b and c give '#a' and the badge '+2'. Without tags first is undefined, which
  // selects the placeholder and the tooltip for adding; others is then empty and the badge is left
  // out.
  const [first, ...others] = parseTags(text);

  return (
    <>
      <Tooltip describeChild title={first === undefined ? '添加标签' : '管理标签'}>
        <ButtonBase
          aria-haspopup="dialog"
          aria-expanded={anchor !== null}
          onClick={(event) => setAnchor(event.currentTarget)}
          sx={{ ...buttonSx, maxWidth }}
        >
          <Box component="span" sx={{ ...ellipsisSx }}>
            {first === undefined ? '# 标签' : `#${inOneLine(first)}`}
          </Box>
          {others.length > 0 && (
            <Box component="span" sx={badgeSx}>
              {`+${others.length}`}
            </Box>
          )}
        </ButtonBase>
      </Tooltip>
      <NoteTagPopover editing={editing} anchorEl={anchor} onClose={() => setAnchor(null)} />
    </>
  );
}

/**
 * The aria-expanded selector keeps the hover look while the popover is open, even when the pointer
 * has left the button.
 */
const buttonSx = {
  height: 28,
  gap: '6px',
  paddingX: '10px',
  borderRadius: '8px',
  fontSize: '12.5px',
  color: 'text.secondary',
  transition: 'color 160ms ease, background-color 160ms ease',
  '&:hover, &[aria-expanded="true"]': { color: 'text.primary', backgroundColor: 'action.hover' },
} as const;

/**
 * The badge must not shrink: when maxWidth is tight, the first tag gives way and the count stays
 * readable.
 */
const badgeSx = {
  flexShrink: 0,
  paddingX: '5px',
  borderRadius: '999px',
  fontSize: '11px',
  lineHeight: '16px',
  backgroundColor: 'action.selected',
} as const;
