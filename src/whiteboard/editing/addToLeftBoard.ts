/*
 * Puts finished elements and files onto a board that is no longer open. An undone addition goes
 * into the steps kept for that board; any other is merged into the stored note, which is read
 * inside the queued task so that the merge starts from what is stored when the task runs.
 */
import { getNoteByIdApi } from '../../api/notes';
import { saveQueue } from '../../store/saving/pageSaves';
import type { Addition } from '../scene/insertPictures';
import { BoardNote } from './BoardNote';
import { addToSteps } from './keptSteps';
import { loadDrawingOrFail } from './loadBoard';

/** For what comes only after the user has left its board. */
export async function addToLeftBoard(
  { id, notes }: BoardNote,
  addition: Addition,
  isUndone: boolean,
): Promise<void> {
  if (isUndone) return addToSteps(id, addition);
  await saveQueue.add(id, async () => {
    const note = await getNoteByIdApi(id);
    const { elements, appState, files } = await loadDrawingOrFail(note.content ?? '');
    await new BoardNote(note, notes).writeDrawing({
      elements: [...elements, ...addition.elements],
      appState,
      files: { ...files, ...addition.files },
    });
  });
}
