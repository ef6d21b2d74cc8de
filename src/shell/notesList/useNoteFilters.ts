import { useEffect, useMemo, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { findNewestId, useOpenedIds } from './begunNotes';
import { countFilters, filterNotes, NO_FILTERS, type NoteFilters } from './noteFilters';

const TAG_REQUEST = 'tag:';

interface Choice {
  readonly filters: NoteFilters;
  /** The newest note when it was made. */
  readonly newestId: PageNote['id'];
}

interface FilteredNotes extends Pick<Choice, 'filters'> {
  readonly setFilters: (filters: NoteFilters) => void;
  /** Those that pass, and those that the user has begun since: they are what they work on. */
  readonly notes: readonly PageNote[];
}

/** The filters of the notes list. A click on a tag anywhere in the page selects it here. */
export function useNoteFilters(found: readonly PageNote[]): FilteredNotes {
  const [{ filters, newestId }, setChoice] = useState<Choice>({ filters: NO_FILTERS, newestId: Infinity });
  const setFilters = (chosen: NoteFilters) => setChoice({ filters: chosen, newestId: findNewestId() });
  const request = useStore((state) => state.searchQuery);
  useEffect(() => {
    if (!request) return;
    const { setSearchQuery, loadNotes } = useStore.getState();
    setSearchQuery('');
    if (request.startsWith(TAG_REQUEST)) {
      const tags = [request.slice(TAG_REQUEST.length)];
      setChoice((present) => ({ filters: { ...present.filters, tags }, newestId: findNewestId() }));
    } else {
      void loadNotes(); // Somebody has put search results in the place of the notes.
    }
  }, [request]);

  const openedIds = useOpenedIds();
  const notes = useMemo(() => {
    const passing = filterNotes(found, filters);
    if (countFilters(filters) === 0) return passing;
    const kept = new Set(passing);
    const isBegun = ({ id, is_deleted }: PageNote) => id > newestId && openedIds.has(id) && !is_deleted;
    return found.filter((note) => kept.has(note) || isBegun(note));
  }, [found, filters, newestId, openedIds]);
  return { filters, setFilters, notes };
}
