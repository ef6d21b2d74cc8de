/*
 * Three actions bring notes into the list that the page did not load itself. `upsertNotesFromMain`
 * and `holdNotes` also hand what they took in to the link graph, while `updateNoteInList` touches
 * the list alone.
 */
import { parseTags } from '../../../../common/parseTags';
import type { Slice } from '../slice';
import { updateLinkGraph } from './linkGraph';
import { mergeNotes, replaceNote, toPageNote } from './noteList';
import type { NoteState } from './noteState';

/** Notes that the core has changed or made by itself, or for another window. */
export const createNotePushes: Slice<
  Pick<NoteState, 'upsertNotesFromMain' | 'holdNotes' | 'updateNoteInList'>,
  Pick<NoteState, 'notes'>
> = (set, get) => ({
  upsertNotesFromMain: (records) => {
    const list = Array.isArray(records) ? records : [];
    // A record without an id, or one marked as deleted, is dropped here and changes nothing in the
    // list.
    const incoming = list.filter((note) => note?.id && !note.is_deleted).map(toPageNote);
    if (incoming.length === 0) return;
    set(({ notes }) => ({ notes: mergeNotes(notes, incoming) }));
    updateLinkGraph((graph) => graph.indexNotes(incoming));
  },

  holdNotes: (wanted) => {
    // For an id that is already listed, the page's own copy stays.
    const missing = wanted.filter(({ id }) => !get().notes.some((note) => note.id === id));
    if (missing.length === 0) return;
    set(({ notes }) => ({ notes: [...missing, ...notes] }));
    updateLinkGraph((graph) => graph.indexNotes(missing));
  },

  updateNoteInList: ({ tags, ...change }) => {
    const note = get().notes.find((other) => other.id === change.id);
    if (!note) return;
    // A record carries tags as text, so 'a,b' becomes ['a', 'b']; a change without tags keeps the
    // present list.
    const changed = { ...note, ...change, tags: tags === undefined ? note.tags : parseTags(tags) };
    set(({ notes }) => ({ notes: replaceNote(notes, changed) }));
  },
});
