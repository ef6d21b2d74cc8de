import { useEffect, useState } from 'react';
import { useStore } from '../../store/useStore';
import { NO_FILTERS, type NoteFilters } from './noteFilters';

const TAG_REQUEST = 'tag:';

/** The filters of the notes list. A click on a tag anywhere in the page selects it here. */
export function useNoteFilters(): readonly [
  filters: NoteFilters,
  setFilters: (filters: NoteFilters) => void,
] {
  const [filters, setFilters] = useState(NO_FILTERS);
  const request = useStore((state) => state.searchQuery);
  useEffect(() => {
    if (!request) return;
    const { setSearchQuery, loadNotes } = useStore.getState();
    setSearchQuery('');
    if (request.startsWith(TAG_REQUEST)) {
      setFilters((present) => ({ ...present, tags: [request.slice(TAG_REQUEST.length)] }));
    } else {
      void loadNotes(); // Somebody has put search results in the place of the notes.
    }
  }, [request]);
  return [filters, setFilters];
}
