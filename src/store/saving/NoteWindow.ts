import type { PageNote } from '../../../common/types/notes/note';
import { findNoteById } from '../../utils/notes/noteLookup';
import { readAllNotes } from '../main/notes/AllNotes';
import type { NoteState } from '../main/notes/noteState';
import { useStandaloneStore } from '../useStandaloneStore';
import { useStore } from '../useStore';
import type { NoteSource } from './TextBase';

/** Where an editor gets its note from, and where it saves it. */
export interface NoteWindow extends NoteSource {
  readonly togglePinNote: (
    id: PageNote['id'],
  ) => Promise<{ readonly success: boolean; readonly error?: string }>;
  /** For a note that the core has changed by itself. */
  readonly reloadNote?: (id: PageNote['id']) => Promise<unknown>;
  /** Missing where the editor shows no note of the program. */
  readonly renameWikiLinks?: NoteState['renameWikiLinks'];
  readonly readAllNotes?: typeof readAllNotes;
  /** Answers how to end it. */
  readonly onNotesGone?: (tell: () => void) => () => void;
}

export const mainNoteWindow: NoteWindow = {
  updateNote: (id, changes) => useStore.getState().updateNote(id, changes),
  findNote: (id) => findNoteById(useStore.getState().notes, id) ?? undefined,
  togglePinNote: (id) => useStore.getState().togglePinNote(id),
  reloadNote: () => useStore.getState().loadNotes(),
  renameWikiLinks: (oldTitle, newTitle) => useStore.getState().renameWikiLinks(oldTitle, newTitle),
  readAllNotes,
  onNotesGone: (tell) =>
    useStore.subscribe(({ notes }, before) => {
      if (notes.length < before.notes.length) tell();
    }),
};

/** A window that shows one note. */
export const singleNoteWindow: NoteWindow = {
  updateNote: (id, changes) => useStandaloneStore.getState().updateNote(id, changes),
  findNote: (id) => findNoteById(useStandaloneStore.getState().notes, id) ?? undefined,
  reloadNote: (id) => useStandaloneStore.getState().loadNote(id),
  togglePinNote: async (id) => ({ success: await useStandaloneStore.getState().togglePinNote(id) }),
  renameWikiLinks: mainNoteWindow.renameWikiLinks,
  readAllNotes,
};
