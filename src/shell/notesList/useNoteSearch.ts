import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { searchNotesApi } from '../../api/search';
import { useStore } from '../../store/useStore';
import { useSearch } from '../../ui/lists/useSearch';
import { useSearchOrLoad } from '../../ui/lists/useSearchOrLoad';

interface SearchAnswer {
  /** The best match first. */
  readonly ids: readonly PageNote['id'][];
  /** The newest note of that moment. */
  readonly newestId: PageNote['id'];
}

interface NoteSearch {
  readonly text: string;
  readonly setText: (text: string) => void;
  /** None until there is one, and without a text. */
  readonly answer: SearchAnswer | null;
  /** What was found, or all notes. */
  readonly notes: readonly PageNote[];
}

/**
 * The search of the notes list. Its answer is kept here and names the notes alone: the store goes on holding all of them,
 * because links between notes are looked up there.
 */
export function useNoteSearch(): NoteSearch {
  const allNotes = useStore((state) => state.notes);
  const [answer, setAnswer] = useState<SearchAnswer | null>(null);
  const { search, clearSearch } = useSearch({
    searchAPI: searchNotesApi,
    onSearchResult: (found, searched) => {
      // Somebody who types on doesn't want the answer to the beginning of it.
      if (searched.trim() === latestText.current.trim()) setAnswer(searched ? toAnswer(found) : null);
    },
    onError: (message) => console.error('Search error:', message),
  });
  const { localSearchQuery: text, setLocalSearchQuery } = useSearchOrLoad({
    searchFunction: search,
    loadFunction: () => void useStore.getState().loadNotes(),
    loadOnMount: false,
  });
  const latestText = useRef(text);
  const setText = (next: string) => {
    latestText.current = next;
    if (!next.trim()) clearSearch();
    setLocalSearchQuery(next);
  };
  useSearchRequests(setText);

  const notes = useMemo(() => (answer ? pickFound(allNotes, answer) : allNotes), [allNotes, answer]);
  return { text, setText, answer, notes };
}

/** Other screens ask for a search. */
function useSearchRequests(search: (text: string) => void): void {
  const request = useStore((state) => state.noteSearchRequest);
  const take = useEffectEvent(() => {
    const taken = useStore.getState().consumeNoteSearchRequest();
    if (taken) search(taken.query);
  });
  useEffect(() => {
    if (request) take();
  }, [request]);
}

function toAnswer(found: readonly PageNote[]): SearchAnswer {
  const { notes } = useStore.getState();
  const ids = found.map((note) => note.id);
  // Before the notes are loaded none of them is newer than the search.
  const newestId =
    notes.length > 0 ? [...notes, ...found].reduce((newest, { id }) => Math.max(newest, id), 0) : Infinity;
  return { ids, newestId };
}

/** As the page has them now. Notes written since the search come first: they are what the user works on. */
function pickFound(notes: readonly PageNote[], { ids, newestId }: SearchAnswer): readonly PageNote[] {
  const notesById = new Map(notes.map((note) => [note.id, note]));
  const found = ids.map((id) => notesById.get(id)).filter((note) => note !== undefined);
  return [...notes.filter((note) => note.id > newestId), ...found];
}
