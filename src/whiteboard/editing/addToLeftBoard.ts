import { getNoteByIdApi } from '../../api/notes';
import { saveQueue } from '../../store/saving/pageSaves';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { readDrawing } from '../scene/componentScene';
import { BoardNote } from './BoardNote';
import { loadDrawingOrFail } from './loadBoard';
import type { WhiteboardEditing } from './WhiteboardEditing';

/** For what comes only after the user has left its board, which may have been opened again since. */
export async function addToLeftBoard(
  editing: WhiteboardEditing,
  { id, notes }: BoardNote,
  addition: Pick<Drawing, 'elements' | 'files'>,
): Promise<void> {
  const add = ({ elements, appState, files }: Drawing) => ({
    elements: [...elements, ...addition.elements],
    appState,
    files: { ...files, ...addition.files },
  });
  const { api } = editing.store.getState();
  if (api && editing.openBoard?.note.id === id) return editing.commitScene(add(readDrawing(api)));
  await saveQueue.add(id, async () => {
    const note = await getNoteByIdApi(id);
    const drawing = await loadDrawingOrFail(note.content ?? '');
    await new BoardNote(note, notes).writeDrawing(add(drawing));
  });
}
