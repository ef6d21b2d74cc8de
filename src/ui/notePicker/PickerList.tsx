/*
 * Renders a scrolling list in which just the rows in or near the visible part exist in the DOM.
 * The virtualizer gets the number of notes and the scrolling element, and answers with an index
 * and an offset for each row to draw; the rows stand absolutely in a box as high as the whole
 * list. The selection isn't kept here: clicks and double clicks are reported through the
 * callbacks, and the selected index comes back as a prop.
 */
import Box from '@mui/material/Box';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemText from '@mui/material/ListItemText';
import { useVirtualizer } from '@tanstack/react-virtual';
import { useEffect, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { CheckIcon } from '../../icons/actionIcons';
import { ZezarNoteIcon, ZezarWhiteboardIcon } from '../../icons/appIcons';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { thinScrollbarSx } from '../styles/scrollbars';
import { describeNote, nameNote } from './listNotes';

const LIST_HEIGHT = 300;
/**
 * Pixels from the top of one row to the top of the next. A row is drawn 2 pixels shorter, which
 * leaves a gap between neighbours.
 */
const ROW_HEIGHT = 56;

interface PickerListProps {
  readonly label: string;
  readonly emptyText: string;
  readonly notes: readonly PageNote[];
  /** -1 for none. */
  readonly selectedIndex: number;
  readonly disabled: boolean;
  readonly onSelect: (note: PageNote) => void;
  readonly onPick: (note: PageNote) => void;
}

/** Draws only the rows that can be seen: there may be thousands. */
export function PickerList({ label, emptyText, notes, selectedIndex, disabled, ...on }: PickerListProps) {
  // Kept in state and not in a ref, so that the arrival of the element causes a render in which
  // the virtualizer can find it.
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const rows = useVirtualizer({
    count: notes.length,
    getScrollElement: () => scroller,
    // Rows are never measured, so this estimate is their real spacing: the row with index 3 starts
    // at 168, and 100 notes make a box 5600 pixels high. Rows of differing heights would overlap
    // or leave holes.
    estimateSize: () => ROW_HEIGHT,
    overscan: 4,
  });
  // The arrow keys can move the selection to a row that isn't drawn yet, so the list has to follow
  // it.
  useEffect(() => {
    if (selectedIndex !== -1) rows.scrollToIndex(selectedIndex);
  }, [rows, selectedIndex]);

  return (
    <Box ref={setScroller} sx={{ ...thinScrollbarSx, height: LIST_HEIGHT, marginTop: 1, overflowY: 'auto' }}>
      {notes.length === 0 && (
        <Box
          sx={{
            height: '100%',
            display: 'grid',
            placeItems: 'center',
            fontSize: 14,
            color: 'text.secondary',
          }}
        >
          {emptyText}
        </Box>
      )}
      <Box role="listbox" aria-label={label} style={{ position: 'relative', height: rows.getTotalSize() }}>
        {rows.getVirtualItems().map(({ index, start }) => {
          const note = notes[index];
          // The index comes from the virtualizer and not from the array itself, so one without a
          // note draws nothing.
          if (!note) return null;
          const isSelected = index === selectedIndex;
          const Icon = isWhiteboardNote(note) ? ZezarWhiteboardIcon : ZezarNoteIcon;
          // Rows are left out of the tab order: the focus stays in the search field, whose key
          // handler moves the selection.
          return (
            <ListItemButton
              key={note.id}
              role="option"
              tabIndex={-1}
              aria-selected={isSelected}
              selected={isSelected}
              disabled={disabled}
              onMouseDown={(event) => event.preventDefault() /* the keys go on working in the search field */}
              onClick={() => on.onSelect(note)}
              onDoubleClick={() => on.onPick(note)}
              style={{ top: start }}
              sx={{
                position: 'absolute',
                insetInline: 0,
                height: ROW_HEIGHT - 2,
                margin: 0,
                gap: 1.5,
                '&&.Mui-selected': { backgroundColor: 'action.selected' },
              }}
            >
              <Icon sx={{ fontSize: 20, color: 'text.secondary' }} />
              <ListItemText
                primary={nameNote(note)}
                secondary={describeNote(note)}
                slotProps={{
                  primary: { noWrap: true, sx: { fontSize: 14 } },
                  secondary: { noWrap: true, sx: { fontSize: 12 } },
                }}
              />
              {isSelected && <CheckIcon color="primary" sx={{ fontSize: 18 }} />}
            </ListItemButton>
          );
        })}
      </Box>
    </Box>
  );
}
