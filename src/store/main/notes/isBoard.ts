import type { PageNote } from '../../../../common/types/notes/note';
import { findNoteById } from '../../../utils/notes/noteLookup';
import { isWhiteboardNote } from '../../../utils/whiteboards/whiteboardContent';
import { useStore } from '../../useStore';

/** Whether the note of this id is a whiteboard. */
export function isBoard(id: PageNote['id'] | null): boolean {
  const note = findNoteById(useStore.getState().notes, id);
  return note !== null && isWhiteboardNote(note);
}
