import type { NoteService } from '../notes/NoteService';
import type { WindowManager } from '../windows/WindowManager';

/** Makes an empty note and opens it in a window of its own. */
export async function openQuickNote(
  notes: Pick<NoteService, 'createNote'>,
  windows: Pick<WindowManager, 'createNoteWindow'>,
): Promise<void> {
  const answer = await notes.createNote({ title: '', content: '', category: '', tags: [] });
  if (!answer.success) throw new Error(answer.error);
  if (answer.data) await windows.createNoteWindow(answer.data.id, { isNew: true });
}
