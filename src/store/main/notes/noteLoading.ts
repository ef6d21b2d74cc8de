import type { NoteListOptions, PageNote } from '../../../../common/types/notes/note';
import { ALL_NOTES, getAllNotesApi } from '../../../api/notes';
import { searchNotesApi } from '../../../api/search';
import type { Slice } from '../slice';
import { readAllNotes } from './AllNotes';
import { countElementsOf } from './elementCounts';
import { updateLinkGraph } from './linkGraph';
import { keepUnchanged, mergeNotes, toPageNote } from './noteList';
import type { NoteState, TrashState } from './noteState';

type NoteLoading = Pick<
  NoteState,
  | 'notes'
  | 'whiteboardElementCounts'
  | 'isLoading'
  | 'searchQuery'
  | 'setSearchQuery'
  | 'setLoading'
  | 'loadNotes'
  | 'searchNotes'
>;

export const createNoteLoading: Slice<NoteLoading, Pick<TrashState, 'loadTrash'>> = (set, get) => {
  let wholeLoad: Promise<undefined> | undefined;
  let indexedNotes: NoteState['notes'] | undefined;
  let hasShownAll = false;

  const load = async (fetch: () => Promise<readonly PageNote[]>): Promise<undefined> => {
    if (get().notes.length === 0) set({ isLoading: true });
    try {
      const loaded = await fetch();
      const notes = keepUnchanged(get().notes, loaded);
      const whiteboardElementCounts = countElementsOf(notes, get().whiteboardElementCounts);
      const state = get();
      const isNew =
        notes !== state.notes || whiteboardElementCounts !== state.whiteboardElementCounts || state.isLoading;
      if (isNew) set({ notes, whiteboardElementCounts, isLoading: false });
      if (notes !== indexedNotes) updateLinkGraph((graph) => graph.rebuildFromNotes(notes));
      indexedNotes = notes;
    } catch (error) {
      console.error('Failed to load notes:', error);
      set({ isLoading: false });
    }
  };

  /** The user can begin with these while the texts of all others are on their way. Until then it goes on loading. */
  const showFirst = (first: readonly PageNote[]) => {
    // The page may hold some already, which others have changed or opened.
    const notes = mergeNotes(first, get().notes);
    set({ notes, whiteboardElementCounts: countElementsOf(notes, {}), isLoading: true });
  };

  const fetchAll = async () => {
    // Later it would take the changed notes out of their places until their texts are here.
    const notes = await readAllNotes(hasShownAll ? undefined : showFirst);
    hasShownAll = true;
    return notes;
  };

  return {
    notes: [],
    whiteboardElementCounts: {},
    isLoading: false,
    searchQuery: '',

    setLoading: (isLoading) => set({ isLoading }),
    setSearchQuery: (searchQuery) => set({ searchQuery }),
    loadNotes: async ({ deleted, ...options } = {}) => {
      if (deleted) return get().loadTrash();
      if (Object.keys(options).length > 0) return load(() => fetchSome(options));
      // Several screens ask at start, and one load serves them all. It is never too old for who joins it: the core answers
      // in order, so what the page has heard of by now happened before the core read the list that is still to come.
      wholeLoad ??= load(fetchAll).finally(() => {
        wholeLoad = undefined;
      });
      return wholeLoad;
    },
    searchNotes: async (query) => {
      const found = await searchNotesApi(query);
      if (found.success) set({ notes: found.data, searchQuery: query });
      return found;
    },
  };
};

async function fetchSome(options: NoteListOptions): Promise<readonly PageNote[]> {
  const { notes } = await getAllNotesApi({ limit: ALL_NOTES, ...options });
  return notes.map(toPageNote);
}
