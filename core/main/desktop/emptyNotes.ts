import type { ServiceTable } from '../../services/serviceTable';
import type { WindowManager } from '../../services/windows/WindowManager';

/** A quick note in which nobody has written goes to the trash with its window. */
export function removeEmptyNotes(
  windows: WindowManager,
  { noteService, dbManager }: Pick<ServiceTable, 'noteService' | 'dbManager'>,
): void {
  windows.on('new-note-left', async (id) => {
    const answer = await noteService?.getNoteById(id);
    if (!answer?.success || !answer.data) return;
    const { title, content, tags } = answer.data;
    if (title || content || tags) return;
    await dbManager?.whenWritable(() => noteService?.deleteNote(id));
  });
}
