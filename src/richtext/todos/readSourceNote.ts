import { getNoteByIdApi } from '../../api/notes';
import { useStore } from '../../store/useStore';
import type { LinkedItem } from '../../utils/links/itemLinks';
import { findNoteById } from '../../utils/notes/noteLookup';
import { isStoredNote } from '../isStoredNote';

/** The note that an editor shows. The list lacks it during a search, and in a window of its own. */
export async function readSourceNote(noteId: number | string | null | undefined): Promise<LinkedItem | null> {
  const listed = findNoteById(useStore.getState().notes, noteId);
  if (listed || !isStoredNote(noteId)) return listed;
  try {
    return await getNoteByIdApi(Number(noteId));
  } catch (error) {
    console.warn('读取笔记失败:', error);
    return null;
  }
}
