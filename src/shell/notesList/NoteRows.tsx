import Box from '@mui/material/Box';
import { useVirtualizer } from '@tanstack/react-virtual';
import { memo, type ReactElement, useLayoutEffect, useRef } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { translate } from '../../i18n/translate';
import { findPlace } from '../../store/scrollPlaces';
import { moveFocusByArrows } from '../../ui/lists/listKeys';
import { useKeptPlace } from '../../ui/lists/useKeptPlace';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { ListItemTransition } from './ListItemTransition';
import { useLeavingNotes } from './useLeavingNotes';
import { useSelectedInSight } from './useSelectedInSight';

export interface NoteRowsProps {
  readonly notes: readonly PageNote[];
  readonly selectedNoteId: PageNote['id'] | null;
  /** The list goes back to its top when this changes. */
  readonly narrowing: unknown;
  /** Under this name the list comes back where it was left. Without one it starts at its top. */
  readonly place?: string;
  readonly rowHeight: number;
  readonly drawRow: (note: PageNote, tabIndex: number) => ReactElement;
}

const GAP = 4;

/** Draws the rows that are in sight and a few around them, so that a long list costs no more than a short one. */
export function NoteRows({ notes, selectedNoteId, narrowing, place, rowHeight, drawRow }: NoteRowsProps) {
  const slotHeight = rowHeight + GAP;
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useVirtualizer({
    count: notes.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => slotHeight,
    overscan: 8,
    initialOffset: () => (place === undefined ? 0 : findPlace(place)),
  });
  const items = rows.getVirtualItems();
  const drawn = items.map(({ index }) => notes[index]).filter((note) => note !== undefined);
  const shown = useLeavingNotes(notes, drawn);

  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [narrowing]);
  useKeptPlace(scroller, place);
  const selectedIndex = notes.findIndex(({ id }) => id === selectedNoteId);
  useSelectedInSight(scroller, place, { noteId: selectedNoteId, index: selectedIndex, height: slotHeight });

  // One row is reached by the Tab key; from there the arrow keys go on.
  const entrance = drawn.find((note) => note.id === selectedNoteId) ?? drawn[0];
  return (
    <Box ref={scroller} sx={{ ...thinScrollbarSx, height: '100%', padding: '2px 0 8px 8px' }}>
      <Box
        role="list"
        aria-label={translate('common.notes')}
        onKeyDown={moveFocusByArrows}
        style={{ boxSizing: 'border-box', height: rows.getTotalSize(), paddingTop: items[0]?.start }}
      >
        {shown.map(({ note, isPresent }) => (
          <ListItemTransition key={note.id} in={isPresent}>
            <Slot note={note} height={slotHeight} tabIndex={note === entrance ? 0 : -1} drawRow={drawRow} />
          </ListItemTransition>
        ))}
      </Box>
    </Box>
  );
}

interface SlotProps extends Pick<NoteRowsProps, 'drawRow'> {
  readonly note: PageNote;
  readonly height: number;
  readonly tabIndex: number;
}

/** While one scrolls, the rows that stay don't even work out their texts again. */
const Slot = memo(function Slot({ note, height, tabIndex, drawRow }: SlotProps) {
  return <div style={{ height }}>{drawRow(note, tabIndex)}</div>;
});
