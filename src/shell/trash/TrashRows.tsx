/*
 * Draws trashed notes with the row component of the notes list and gives them the trash's own
 * actions. Selection and policy come from the store, and a click on a row writes the selection
 * back there. One context menu serves all rows: useRowActions remembers which note it was opened
 * for, and that row is marked while it is open.
 */
import Box from '@mui/material/Box';
import { type MouseEvent, useMemo, useState } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';
import type { TrashPolicy } from '../../../common/types/notes/trash';
import { DeleteForeverIcon, RestoreIcon } from '../../icons/trashIcons';
import { useStore } from '../../store/useStore';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { noteDisplayTitle, notePreviewSnippet } from '../../utils/notes/noteTitles';
import { NOTE_ROW_HEIGHT, NoteListItem, type NoteRowActions } from '../notesList/NoteListItem';
import { NoteRows } from '../notesList/NoteRows';
import { trashDaysLabel, trashDaysLeft, trashDeletedLabel } from './trashCountdown';
import { untitledName } from './trashNoteTitle';
import { useTrashActions } from './useTrashActions';

/** From so many days on the time that is left stands out. */
const SOON = 3;

interface TrashRowsProps {
  readonly notes: readonly PageNote[];
  /** The list goes back to its top when it changes. */
  readonly search: string;
}

export function TrashRows({ notes, search }: TrashRowsProps) {
  const selectedId = useStore((state) => state.selectedTrashNoteId);
  const policy = useStore((state) => state.trashPolicy);
  const { actions, menu, menuNoteId } = useRowActions();

  // The title is forced into one line because rows have a fixed height, NOTE_ROW_HEIGHT.
  const drawRow = (note: PageNote, tabIndex: number) => (
    <NoteListItem
      note={note}
      title={inOneLine(noteDisplayTitle(note, untitledName(note)))}
      preview={notePreviewSnippet(note, '空笔记')}
      {...tellTime(note, policy)}
      selected={note.id === selectedId}
      isCurrent={note.id === selectedId}
      menuOpen={note.id === menuNoteId}
      actions={actions}
      muted
      component="div"
      tabIndex={tabIndex}
    />
  );
  return (
    <>
      <Box sx={{ flex: 1, minHeight: 0 }}>
        <NoteRows
          rowHeight={NOTE_ROW_HEIGHT}
          notes={notes}
          selectedNoteId={selectedId}
          narrowing={search}
          place={search ? undefined : 'trash'}
          drawRow={drawRow}
        />
      </Box>
      <ItemContextMenu {...menu} />
    </>
  );
}

/**
 * Without a countdown the row tells when the note was deleted. With one, 3 days left are drawn in
 * the warning colour and 4 in the usual one.
 */
function tellTime(note: PageNote, policy: TrashPolicy | null) {
  const daysLeft = trashDaysLeft(note, policy);
  if (daysLeft === null) return { timeLabel: trashDeletedLabel(note) };
  return {
    timeLabel: trashDaysLabel(daysLeft),
    timeColor: daysLeft <= SOON ? 'warning.main' : undefined,
  };
}

/**
 * Holds the shared menu and the handlers for the rows.
 */
function useRowActions() {
  const { restore, destroy } = useTrashActions();
  const [menu, openMenu] = useContextMenu();
  const [noteId, setNoteId] = useState<PageNote['id'] | null>(null);

  // Memoized, so the rows get the same object until one of the dependencies changes.
  const actions = useMemo<NoteRowActions>(() => {
    // The entries close over the note of this row, so they act on it even if another note is
    // selected.
    const open = (note: PageNote, anchor: Parameters<typeof openMenu>[0]) => {
      setNoteId(note.id);
      openMenu(anchor, [
        { label: '恢复', icon: <RestoreIcon fontSize="small" />, onClick: () => restore(note) },
        { key: 'line', divider: true },
        {
          label: '永久删除',
          icon: <DeleteForeverIcon fontSize="small" />,
          danger: true,
          onClick: () => destroy(note),
        },
      ]);
    };
    return {
      onClick: (_event, note) => useStore.getState().setSelectedTrashNoteId(note.id),
      onContextMenu: (event: MouseEvent, note) => {
        // Keeps the browser's own context menu away.
        event.preventDefault();
        open(note, { x: event.clientX, y: event.clientY });
      },
      // currentTarget is read during the event, as React clears it afterwards.
      onMenuClick: (event: MouseEvent, note) => open(note, { el: event.currentTarget }),
    };
  }, [openMenu, restore, destroy]);

  // The id outlives the menu; the anchor tells whether it is open, so a closed menu marks no row.
  return { actions, menu, menuNoteId: menu.anchor ? noteId : null };
}
