/*
 * Sends edits of notes to the core and changes the page only after the answer: the list takes the
 * record that the core returns, not the fields that were sent. A missing record throws inside
 * `attempt` before `set` is reached, so the list stays as it was. Backlinks and the counts of
 * whiteboard elements follow from the same record, while a batch of tags loads the whole list
 * again.
 */
import type { NoteChanges, PageNote } from '../../../../common/types/notes/note';
import { batchSetTagsApi, createNoteApi, togglePinNoteApi, updateNoteApi } from '../../../api/notes';
import { debugLogger } from '../../../utils/debugLogger';
import { attempt } from '../attempt';
import type { SettingsCopy } from '../settingsCopy';
import type { Slice } from '../slice';
import { countElements, withCount } from './elementCounts';
import { updateLinkGraph } from './linkGraph';
import { addNotes, placeNote, readNote, replaceNote } from './noteList';
import type { NoteState } from './noteState';

type NoteEdits = Pick<
  NoteState,
  'selectedNoteId' | 'setSelectedNoteId' | 'createNote' | 'updateNote' | 'togglePinNote' | 'batchSetTags'
>;
type Others = Pick<NoteState, 'notes' | 'searchQuery' | 'whiteboardElementCounts' | 'loadNotes'> &
  Pick<SettingsCopy, 'christmasMode'>;

export const createNoteEdits: Slice<NoteEdits, Others> = (set, get) => ({
  selectedNoteId: null,
  setSelectedNoteId: (selectedNoteId) => set({ selectedNoteId }),

  createNote: ({ selectAfterCreate = true, ...fields } = {}) =>
    attempt('Failed to create note', async () => {
      // The caller's fields come last and win over these defaults, even one that is given as
      // undefined.
      const answer = await createNoteApi({
        title: '',
        content: '',
        tags: [],
        note_type: 'markdown',
        ...fields,
      });
      const note = readNote(answer, 'Failed to create note');
      // `addNotes` doesn't look for a note with the same id. One that is there already, perhaps
      // through an event of the core, must go first or it would stand in the list twice.
      set(({ notes, selectedNoteId }) => ({
        notes: addNotes(
          notes.filter((other) => String(other.id) !== String(note.id)),
          [note],
        ),
        selectedNoteId: selectAfterCreate ? note.id : selectedNoteId,
      }));
      updateLinkGraph((graph) => graph.indexNote(note));
      if (get().christmasMode) celebrate();
      return { success: true, data: note };
    }),

  updateNote: (id, changes) =>
    attempt('Failed to update note', async () => {
      const answer = await updateNoteApi(id, changes);
      // This answer is an envelope with its own error, unlike those of creating and pinning, so it
      // is checked before the record is read.
      if (!answer.success) throw new Error(answer.error);
      const note = readNote(answer.data, 'Failed to update note');
      const count = countChangedElements(note, changes);
      // List and count change in one step, so no screen sees the new scene with the old number. An
      // undefined count keeps the last one: a scene that can't be read doesn't turn into zero.
      set(({ notes, whiteboardElementCounts }) => ({
        notes: replaceNote(notes, note),
        whiteboardElementCounts:
          count === undefined ? whiteboardElementCounts : withCount(whiteboardElementCounts, note.id, count),
      }));
      // The content of a whiteboard is the JSON of a scene, not text to be searched for links.
      if (note.note_type !== 'whiteboard') updateLinkGraph((graph) => graph.indexNote(note));
      return { success: true, data: note, message: answer.message };
    }),

  togglePinNote: (id) =>
    attempt('Failed to toggle pin note', async () => {
      const note = readNote(await togglePinNoteApi(id), 'Failed to toggle pin note');
      // What a search has found stays in its order.
      const place = get().searchQuery.trim() ? replaceNote : placeNote;
      // `placeNote` moves the note to its new place among the pinned or the other ones, and
      // `replaceNote` leaves it where it stands. The search text is read after the answer, so the
      // choice fits the list now shown.
      set(({ notes }) => ({ notes: place(notes, note) }));
      return { success: true, data: note };
    }),

  batchSetTags: async (noteIds, tags, replaceMode = false) => {
    if (noteIds.length === 0) return { success: false, error: '无效的参数' };
    return attempt('Failed to batch set tags', async () => {
      const data = await batchSetTagsApi({ noteIds, tags, replaceMode });
      // The answer isn't laid into the list, so the notes are loaded anew, and the caller hears of
      // success only after that.
      await get().loadNotes();
      return { success: true, data };
    });
  },
});

/** Nothing for a text, and for a scene that can't be read. */
function countChangedElements(note: PageNote, changes: NoteChanges): number | undefined {
  // The content just sent is preferred. When only the title has changed, the scene of the returned
  // record is counted: `{"elements":[{},{}]}` gives 2.
  const scene = note.note_type === 'whiteboard' ? (changes.content ?? note.content) : '';
  const count = scene ? countElements(scene) : undefined;
  if (count !== undefined) {
    debugLogger.log(`[Store] 更新画布元素数量缓存: noteId=${note.id}, count=${count}`);
  }
  return count;
}

function celebrate(): void {
  window.dispatchEvent(new CustomEvent('zezar:christmas-celebrate', { detail: { kind: 'note' } }));
}
