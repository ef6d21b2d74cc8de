/*
 * Joins the rows of the list to what can be done with them. NoteRows decides which notes are drawn
 * and calls drawRow for them; drawRow gathers the texts and states of one NoteListItem, and the
 * item's events come back through one actions object. From there a click goes to the multi-select
 * handling along with the store's setter, a press may start a drag, and a context menu event or
 * the menu button can open the one NoteMenu that the rows share.
 */
import { type MouseEvent, useState } from 'react';
import { inOneLine } from '../../../common/cutText';
import type { PageNote } from '../../../common/types/notes/note';
import { translate } from '../../i18n/translate';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import type { MultiSelect } from '../../ui/lists/useMultiSelect';
import { useEachMinute } from '../../utils/hooks/useEachMinute';
import { noteDisplayTitle, notePreviewSnippet } from '../../utils/notes/noteTitles';
import { formatNoteListTime } from './formatNoteListTime';
import { COMPACT_ROW_HEIGHT, NOTE_ROW_HEIGHT, NoteListItem } from './NoteListItem';
import { NoteMenu } from './NoteMenu';
import { NoteRows, type NoteRowsProps } from './NoteRows';
import { useNoteDrag } from './useNoteDrag';
import { useRowActions } from './useRowActions';

interface NoteListProps extends Pick<NoteRowsProps, 'notes' | 'narrowing' | 'place'> {
  readonly multiSelect: MultiSelect<PageNote['id']>;
}

interface OpenMenu {
  readonly note: PageNote;
  /** None once the menu is closed. */
  readonly anchor: HTMLElement | null;
}

/** The rows of the notes list, and what a press, a click or a menu does with one. */
export function NoteList({ notes, narrowing, place, multiSelect }: NoteListProps) {
  const selectedNoteId = useStore((state) => state.selectedNoteId);
  const { noteListPreview, noteListTime } = usePrefsStore();
  const rowHeight = noteListPreview ? NOTE_ROW_HEIGHT : COMPACT_ROW_HEIGHT;
  const { isMultiSelectMode } = multiSelect;
  const startDrag = useNoteDrag();
  // Null only until a menu is first opened. Closing clears the anchor alone, so that NoteMenu
  // stays mounted with its note while it fades.
  const [menu, setMenu] = useState<OpenMenu | null>(null);
  useEachMinute();

  // The anchor is the row after a right click and the button after a click on it. React clears
  // currentTarget once the handler is done, so the callback has to run during the event.
  const openMenu = (event: MouseEvent<HTMLElement>, note: PageNote) =>
    multiSelect.handleContextMenu(event, note.id, isMultiSelectMode, () =>
      setMenu({ note, anchor: event.currentTarget }),
    );
  const actions = useRowActions({
    onClick: (event, note) => {
      // The press has left the focus where it was, perhaps in the text of the note that goes.
      // Only a key, whose clicks have no count, needs the ring.
      event.currentTarget.focus({ preventScroll: true, focusVisible: event.detail === 0 });
      // The setter is fetched at the moment of the click, so the component needn't subscribe to
      // it.
      multiSelect.handleClick(event, note.id, useStore.getState().setSelectedNoteId);
    },
    onMouseDown: (event, note) => {
      // Button 0 is the main one, so a right press starts no drag. While several notes are being
      // picked, a press is left to the click that follows.
      if (event.button === 0 && !isMultiSelectMode) startDrag(event, note);
    },
    onContextMenu: openMenu,
    onMenuClick: openMenu,
  });

  // In multi-select mode no row is drawn as selected, but isCurrent goes on marking the open note.
  // Where updated_at is empty or zero, the time shown is that of created_at.
  const drawRow = (note: PageNote, tabIndex: number) => (
    <NoteListItem
      component="div"
      note={note}
      title={inOneLine(noteDisplayTitle(note, translate('notes.untitled')))}
      preview={noteListPreview ? notePreviewSnippet(note, translate('notes.emptyNote')) : undefined}
      compact={!noteListPreview}
      timeLabel={formatNoteListTime(note.updated_at || note.created_at, noteListTime)}
      selected={!isMultiSelectMode && note.id === selectedNoteId}
      isCurrent={note.id === selectedNoteId}
      menuOpen={menu?.anchor != null && menu.note.id === note.id}
      multiSelectMode={isMultiSelectMode}
      checked={multiSelect.isSelected(note.id)}
      actions={actions}
      tabIndex={tabIndex}
    />
  );

  return (
    <>
      <NoteRows
        // The rows' places are worked out once, for one height.
        key={rowHeight}
        rowHeight={rowHeight}
        notes={notes}
        selectedNoteId={selectedNoteId}
        narrowing={narrowing}
        place={place}
        drawRow={drawRow}
      />
      {menu && (
        <NoteMenu
          {...menu}
          onClose={() => setMenu({ ...menu, anchor: null })}
          shownNotes={notes}
          onMultiSelect={isMultiSelectMode ? undefined : () => multiSelect.enterMultiSelectMode(menu.note.id)}
        />
      )}
    </>
  );
}
