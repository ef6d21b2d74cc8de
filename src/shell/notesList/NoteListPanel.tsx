/*
 * Puts the search bar above the rows, or above a notice that notes are loading or that there are
 * none. The notes pass through the text search first and the filters second; what is left feeds
 * the multi-select handling, the count in the bar and the rows.
 */
import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';
import { memo, useMemo } from 'react';
import { useI18n } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { type MultiSelectListeners, useMultiSelectBridge } from '../../ui/lists/useMultiSelectBridge';
import { stillForm } from '../../ui/styles/stillForm';
import { DropHint } from './DropHint';
import { EmptyList, LoadingNotes } from './ListMessage';
import { NoteList } from './NoteList';
import { countFilters } from './noteFilters';
import { SearchBar } from './SearchBar';
import { useFirstLoad } from './useFirstLoad';
import { useNoteFilters } from './useNoteFilters';
import { useNoteSearch } from './useNoteSearch';

/**
 * With no end given, the fade runs up to the element's own opacity.
 */
const FADE_IN = {
  animation: 'fadeIn 200ms ease',
  '@keyframes fadeIn': { from: { opacity: 0 } },
  ...stillForm(),
} as const;

/** The notes outside the trash: here they are found, opened, selected and thrown away. */
export const NoteListPanel = memo(function NoteListPanel(listeners: MultiSelectListeners) {
  useI18n(); // All texts here are drawn anew in another language.
  const search = useNoteSearch();
  const { filters, setFilters, notes } = useNoteFilters(search.notes);
  // NoteRows jumps to its top when this object changes. Built anew in every drawing, it would
  // throw the list back while somebody scrolls.
  const narrowing = useMemo(() => ({ answer: search.answer, filters }), [search.answer, filters]);
  // A text of nothing but blanks doesn't count as a search.
  const isNarrowed = search.text.trim() !== '' || countFilters(filters) > 0;
  const existing = useStore((state) => state.notes);
  // The selection gets the shown notes and all those of the store, as a note that a filter hides
  // still exists.
  const multiSelect = useMultiSelectBridge({ ...listeners, items: notes, existing, itemType: '笔记' });

  const firstLoad = useFirstLoad();
  const isLoading = useStore((state) => state.isLoading);
  // While this holds, a placeholder takes the place of the search bar.
  const isLoadedElsewhere =
    useStore((state) => state.notes.length === 0) && isLoading && firstLoad !== 'running';
  // What is looked for may be among those that are still on their way.
  const isWaiting = firstLoad === 'running' || (isLoading && notes.length === 0);

  // NoteList is drawn even without notes, so that the last rows can still fold away beneath the
  // notice. It gets a place only while neither an answer nor a filter narrows it: a scroll
  // position among a few results would mean nothing in the whole list.
  return (
    <Box
      data-note-file-drop="true"
      sx={{ position: 'relative', display: 'flex', flexDirection: 'column', height: '100%' }}
    >
      <Box sx={{ padding: '10px 10px 8px' }}>
        {isLoadedElsewhere ? (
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
      {isWaiting ? (
        <LoadingNotes />
      ) : (
        <Box sx={[{ position: 'relative', flex: 1, minHeight: 0 }, firstLoad === 'done' && FADE_IN]}>
          {notes.length === 0 && <EmptyList isNarrowed={isNarrowed} />}
          <NoteList
            notes={notes}
            narrowing={narrowing}
            place={search.answer || countFilters(filters) > 0 ? undefined : 'notes'}
            multiSelect={multiSelect}
          />
        </Box>
      )}
      <DropHint />
    </Box>
  );
});
