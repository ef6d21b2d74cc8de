import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { getSomeNotesApi } from '../../api/notes';
import { searchNoteIdsApi } from '../../api/search';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import { useSearch } from '../../ui/lists/useSearch';
import { useSearchOrLoad } from '../../ui/lists/useSearchOrLoad';

/** In typing. In the notes of many years the search itself takes a quarter of a second more. */
const PAUSE_MS = 100;
/** More than the list shows at first. */
const FIRST_HITS = 50;

/** What there was when the core answered. */
interface Moment {
  readonly newestId: PageNote['id'];
  readonly time: PageNote['created_at'];
}

interface SearchAnswer extends Moment {
  readonly text: string;
  /** The best match first. */
  readonly ids: readonly PageNote['id'][];
  /** Of the first answer to this text. */
  readonly since: Moment;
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
      const now = readMoment(ids);
      const answered = { ...now, text: searched, ids };
      setAnswer((last) =>
        searched ? { ...answered, since: last?.text === searched ? last.since : now } : null,
      );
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

  // What has come from another computer since may be wanted, too.
  const hasArrivals = answer !== null && allNotes.some((note) => isArrival(note, answer));
  const searchAgain = useEffectEvent(() => void search(text));
  useEffect(() => {
    if (hasArrivals) searchAgain();
  }, [hasArrivals]);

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

/** After a start it can take a while until the page has all notes. */
async function holdFirst(ids: SearchAnswer['ids']): Promise<void> {
  const { notes, holdNotes } = useStore.getState();
  const known = new Set(notes.map(({ id }) => id));
  const missing = ids.slice(0, FIRST_HITS).filter((id) => !known.has(id));
  if (missing.length === 0) return;
  const found = await getSomeNotesApi(missing);
  holdNotes(found.filter((note) => note !== null).map(toPageNote));
}

function readMoment(found: SearchAnswer['ids']): Moment {
  const { notes, isLoading } = useStore.getState();
  // Before all notes are loaded nobody can tell which of them are newer than the search.
  const isComplete = notes.length > 0 && !isLoading;
  const known = [...notes.map(({ id }) => id), ...found];
  const newestId = isComplete ? known.reduce((newest, id) => Math.max(newest, id), 0) : Infinity;
  return { newestId, time: new Date().toISOString().slice(0, 19).replace('T', ' ') };
}

/** Older than the search, which can't have seen it. */
function isArrival({ id, created_at }: PageNote, { newestId, since }: SearchAnswer): boolean {
  return id > newestId && created_at < since.time;
}

/** As the page has them now. Notes written since the search come first: they are what the user works on. */
function pickFound(notes: readonly PageNote[], { ids, since }: SearchAnswer): readonly PageNote[] {
  const notesById = new Map(notes.map((note) => [note.id, note]));
  const written = notes.filter((note) => note.id > since.newestId && note.created_at >= since.time);
  const found = ids.map((id) => notesById.get(id)).filter((note) => note !== undefined);
  return [...new Set([...written, ...found])];
}
