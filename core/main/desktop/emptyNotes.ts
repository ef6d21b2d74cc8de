import type { NoteRecord } from '../../../common/types/notes/note';
import type { ServiceTable } from '../../services/serviceTable';
import type { WindowManager } from '../../services/windows/WindowManager';
import { sceneElements } from '../../utils/sceneElements';

/**
 * A quick note in which nobody has written goes to the trash with its window, unless another one shows it: the user may go on there.
 * The answered function waits until that is done.
 */
export function removeEmptyNotes(
  windows: WindowManager,
  { noteService, dbManager }: Pick<ServiceTable, 'noteService' | 'dbManager'>,
): () => Promise<unknown> {
  const removals = new Set<Promise<void>>();
  const remove = async (id: number) => {
    const answer = await noteService?.getNoteById(id);
    if (!answer?.success || !answer.data) return;
    const { title, tags } = answer.data;
    if (title || tags || !isEmpty(answer.data) || (await isShown(windows, id))) return;
    await dbManager?.whenWritable(() => noteService?.deleteNote(id));
  };
  windows.on('new-note-left', (id) => {
    const removal = remove(id)
      .catch((error) => console.warn('空的随手记没有移到回收站:', error))
      .finally(() => removals.delete(removal));
    removals.add(removal);
  });
  return () => Promise.allSettled(removals);
}

function isEmpty({ content, note_type }: NoteRecord): boolean {
  return content === '' || (note_type === 'whiteboard' && sceneElements(content)?.length === 0);
}

async function isShown(windows: WindowManager, id: number): Promise<boolean> {
  if (windows.isNoteOpenInWindow(id)) return true;
  // A page that does not answer shows no note.
  const shown = await windows.mainWindow?.readPageValue('__zezarVisibleNoteId').catch(() => null);
  return shown === id;
}
