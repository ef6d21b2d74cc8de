import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';
import { type MouseEvent, memo, useMemo, useState } from 'react';
import type { PageNote } from '../../../common/types/note';
import { translate } from '../../i18n/translate';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { type MultiSelectListeners, useMultiSelectBridge } from '../../todos/filters/useMultiSelectBridge';
import { noteDisplayTitle, notePreviewSnippet } from '../../utils/noteTitles';
import { DropHint } from './DropHint';
import { formatNoteListTime } from './formatNoteListTime';
import { EmptyList, LoadingNotes } from './ListMessage';
import { NoteListItem } from './NoteListItem';
import { NoteMenu } from './NoteMenu';
import { NoteRows } from './NoteRows';
import { countFilters, filterNotes } from './noteFilters';
import { SearchBar } from './SearchBar';
import { useFirstLoad } from './useFirstLoad';
import { useNoteDrag } from './useNoteDrag';
import { useNoteFilters } from './useNoteFilters';
import { useNoteSearch } from './useNoteSearch';
import { useRowActions } from './useRowActions';

interface OpenMenu {
  readonly note: PageNote;
  /** None once the menu is closed. */
  readonly anchor: HTMLElement | null;
}

const FADE_IN = {
  animation: 'fadeIn 200ms ease',
  '@keyframes fadeIn': { from: { opacity: 0 } },
  '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
} as const;

/** The notes outside the trash: here they are found, opened, selected and thrown away. */
export const NoteListPanel = memo(function NoteListPanel(listeners: MultiSelectListeners) {
  useStore((state) => state.language); // which the texts below follow
  const isStoreLoading = useStore((state) => state.isLoading);
  const selectedNoteId = useStore((state) => state.selectedNoteId);
  const { noteListPreview, noteListTime } = usePrefsStore();
  const firstLoad = useFirstLoad();
  const search = useNoteSearch();
  const [filters, setFilters] = useNoteFilters();
  const notes = useMemo(() => filterNotes(search.notes, filters), [search.notes, filters]);
  const multiSelect = useMultiSelectBridge({ ...listeners, items: notes, itemType: '笔记' });
  const { isMultiSelectMode } = multiSelect;
  const startDrag = useNoteDrag();
  const [menu, setMenu] = useState<OpenMenu | null>(null);

  const openMenu = (event: MouseEvent<HTMLElement>, note: PageNote) => {
    event.preventDefault();
    setMenu({ note, anchor: event.currentTarget });
  };
  const actions = useRowActions({
    onClick: (_event, note) => {
      if (isMultiSelectMode) multiSelect.toggleSelection(note.id);
      else useStore.getState().setSelectedNoteId(note.id);
    },
    onMouseDown: (event, note) => {
      if (event.button === 0 && !isMultiSelectMode) startDrag(event, note);
    },
    onContextMenu: openMenu,
    onMenuClick: openMenu,
  });

  const drawRow = (note: PageNote, tabIndex: number) => (
    <NoteListItem
      component="div"
      note={note}
      title={noteDisplayTitle(note, translate('notes.untitled'))}
      preview={noteListPreview ? notePreviewSnippet(note, translate('notes.emptyNote')) : undefined}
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

  const narrowing = useMemo(() => ({ answer: search.answer, filters }), [search.answer, filters]);
  const isNarrowed = search.text.trim() !== '' || countFilters(filters) > 0;
  const isFilling = isStoreLoading && notes.length === 0 && firstLoad !== 'running';
  const isLoading = isFilling || firstLoad === 'running';

  return (
    <Box
      data-note-file-drop="true"
      sx={{ position: 'relative', display: 'flex', flexDirection: 'column', height: '100%', minHeight: 0 }}
    >
      <Box sx={{ padding: '10px 10px 8px' }}>
        {isFilling ? (
          <Skeleton variant="rounded" height={40} />
        ) : (
          <SearchBar
            text={search.text}
            onSearch={search.setText}
            filters={filters}
            onFilter={setFilters}
            noteCount={notes.length}
          />
        )}
      </Box>
      {isLoading ? (
        <LoadingNotes />
      ) : (
        <Box sx={[{ position: 'relative', flex: 1, minHeight: 0 }, firstLoad === 'done' && FADE_IN]}>
          {notes.length === 0 && <EmptyList isNarrowed={isNarrowed} />}
          <NoteRows notes={notes} selectedNoteId={selectedNoteId} narrowing={narrowing} drawRow={drawRow} />
        </Box>
      )}
      {menu && (
        <NoteMenu
          {...menu}
          onClose={() => setMenu({ ...menu, anchor: null })}
          shownNotes={notes}
          onMultiSelect={isMultiSelectMode ? undefined : () => multiSelect.enterMultiSelectMode(menu.note.id)}
        />
      )}
      <DropHint />
    </Box>
  );
});
