import type { PageNote } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { saveWords, writeIn } from '../../editor/note/earlyNoteWords';
import { makeNoteFor } from '../../editor/note/makeNoteFor';
import { placeOf } from '../../editor/note/placeOf';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import { catchWords, type EarlyWords } from '../../ui/latePanel/EarlyWords';
import { afterDialogs } from '../../ui/notify/closeOrAsk';
import { reportResult } from '../../ui/notify/notify';
import { findDialog } from '../../utils/dom/findFocusTrap';
import { focusView } from '../../utils/dom/focusView';
import { jotNote, openNoteWindow } from '../toolbar/jotNote';
import { openView } from '../views';

/** Shows the selected note, wherever the window is. */
export function showSelectedNote(): void {
  useStore.getState().setNoteTrashOpen(false); // The trash would stand in the place of the note.
  openView('notes');
}

/** The user types in it at once. A dialog stays with all that stands in it, and the note gets a window of its own. */
export function createAndShowNote(): Promise<void> {
  if (findDialog()) return jotNote();
  return catchWords(async (words) => {
    const noteId = await makeNoteFor(words);
    if (noteId === undefined) return;
    if (words.isWanted()) showNote(noteId);
    await writeIn(noteId, words);
  });
}

/**
 * Letters mean nothing to it, but without a place of their own they would go into the note that is open until then, or stays open
 * when this fails.
 */
export function createAndShowWhiteboard(label = '新建笔记'): unknown {
  const create = async (words: EarlyWords) => {
    const { createNote } = useStore.getState();
    const answer = await createNote({ note_type: 'whiteboard', selectAfterCreate: false });
    reportResult(answer, label);
    if (answer.success && words.isWanted()) showNote(answer.data.id);
    if (findDialog()) return words.giveUp(); // The user goes on in it.
    await words.take();
    if (document.activeElement === document.body) focusView();
  };
  return afterDialogs(() => catchWords(create));
}

/** For a note that another window has just made. Until this one has the keyboard, the user types for it there. */
export async function showNewNote(noteId: PageNote['id']): Promise<void> {
  if (findDialog()) {
    await openNoteWindow(noteId); // It asks for the words, too.
    return;
  }
  const bring = async (words: EarlyWords) => {
    try {
      useStore.getState().holdNotes([toPageNote(await getNoteByIdApi(noteId))]);
    } catch (error) {
      console.error('打开笔记失败:', error);
      return saveWords(noteId, await words.take());
    }
    showNote(noteId);
    return writeIn(noteId, words);
  };
  await catchWords(bring, { place: placeOf(noteId), isOffered: true });
}

function showNote(noteId: PageNote['id']): void {
  useStore.getState().setSelectedNoteId(noteId);
  showSelectedNote();
}
