import type { ServiceTable } from '../../services/serviceTable';
import type { WindowManager } from '../../services/windows/WindowManager';

/** A quick note in which nobody has written goes to the trash with its window, unless another one shows it: the user may go on there. */
export function removeEmptyNotes(
  windows: WindowManager,
  { noteService, dbManager }: Pick<ServiceTable, 'noteService' | 'dbManager'>,
): void {
  windows.on('new-note-left', async (id) => {
    try {
      const answer = await noteService?.getNoteById(id);
      if (!answer?.success || !answer.data) return;
      const { title, content, tags } = answer.data;
      if (title || content || tags || (await isShown(windows, id))) return;
      await dbManager?.whenWritable(() => noteService?.deleteNote(id));
    } catch (error) {
      console.warn('空的随手记没有移到回收站:', error);
    }
  });
}

async function isShown(windows: WindowManager, id: number): Promise<boolean> {
  if (windows.isNoteOpenInWindow(id)) return true;
  // A page that does not answer shows no note.
  const shown = await windows.mainWindow?.readPageValue('__zezarVisibleNoteId').catch(() => null);
  return shown === id;
}
