import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { getSomeNotesApi } from '../../api/notes';
import { searchNoteIdsApi } from '../../api/search';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import { useSearch } from '../../ui/lists/useSearch';
import { useSearchOrLoad } from '../../ui/lists/useSearchOrLoad';
import { findNewestId, useOpenedIds } from './begunNotes';

/** In typing. In the notes of many years the search itself takes a quarter of a second more. */
const PAUSE_MS = 100;
/** More than the list shows at first. */
const FIRST_HITS = 50;

interface SearchAnswer {
  readonly text: string;
  /** The best match first. */
  readonly ids: readonly PageNote['id'][];
  /** The newest note when the core answered. */
  readonly newestId: PageNote['id'];
  /** The newest one of the first answer to this text. */
  readonly newestAtFirst: PageNote['id'];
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
    searchAPI: searchNoteIdsApi,
    debounceDelay: 0, // `useSearchOrLoad` has waited for a pause already.
    onSearchResult: (ids, searched) => {
      // Somebody who types on doesn't want the answer to the beginning of it.
      if (searched.trim() !== latestText.current.trim()) return;
      const newestId = findNewestId(ids);
      setAnswer((last) => {
        const newestAtFirst = last?.text === searched ? last.newestAtFirst : newestId;
        return searched ? { text: searched, ids, newestId, newestAtFirst } : null;
      });
      holdFirst(ids).catch((error) => console.error('Search error:', error));
    },
    onError: (message) => console.error('Search error:', message),
  });
  const { localSearchQuery: text, setLocalSearchQuery } = useSearchOrLoad({
    searchFunction: search,
    loadFunction: () => void useStore.getState().loadNotes(),
    loadOnMount: false,
    debounceDelay: PAUSE_MS,
  });
  const latestText = useRef(text);
  const setText = (next: string) => {
    latestText.current = next;
    if (!next.trim()) clearSearch();
    setLocalSearchQuery(next);
  };
  useSearchRequests(setText);

  // What has come since, as from another computer, may be wanted, too.
  const hasArrivals = answer !== null && allNotes.some(({ id }) => id > answer.newestId);
  const searchAgain = useEffectEvent(() => void search(text));
  useEffect(() => {
    if (hasArrivals) searchAgain();
  }, [hasArrivals]);

  const openedIds = useOpenedIds();
  const notes = useMemo(
    () => (answer ? pickFound(allNotes, answer, openedIds) : allNotes),
    [allNotes, answer, openedIds],
  );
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

/** After a start it can take a while until the page has all notes. */
async function holdFirst(ids: SearchAnswer['ids']): Promise<void> {
  const { notes, holdNotes } = useStore.getState();
  const known = new Set(notes.map(({ id }) => id));
  const missing = ids.slice(0, FIRST_HITS).filter((id) => !known.has(id));
  if (missing.length === 0) return;
  const found = await getSomeNotesApi(missing);
  holdNotes(found.filter((note) => note !== null).map(toPageNote));
}

/** As the page has them now. Notes that the user has begun since the search come first: they are what they work on. */
function pickFound(
  notes: readonly PageNote[],
  { ids, newestAtFirst }: SearchAnswer,
  openedIds: ReadonlySet<PageNote['id']>,
): readonly PageNote[] {
  const notesById = new Map(notes.map((note) => [note.id, note]));
  const begun = notes.filter(({ id }) => id > newestAtFirst && openedIds.has(id));
  const found = ids.map((id) => notesById.get(id)).filter((note) => note !== undefined);
  return [...new Set([...begun, ...found])];
}
