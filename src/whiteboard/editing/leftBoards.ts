import type { WhiteboardAppState } from '../../../common/types/notes/whiteboard';
import { backgroundBoardSaves, saveQueue } from '../../store/saving/pageSaves';
import type { UnsavedText } from '../../store/saving/UnsavedText';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import type { BoardNote } from './BoardNote';

/** Another note takes the board's place, or the editor goes. */
export type Departure = 'switch' | 'close';

const FAILURES: Readonly<Record<Departure, string>> = {
  switch: '[WhiteboardEditor] 切换笔记流程出错',
  close: '[WhiteboardEditor] 卸载保存失败:',
};

/** Like text that an editor leaves behind: a failure is shown, the draft stays, and the save is tried again. */
export function saveLeftDrawing(
  note: BoardNote,
  drawing: Drawing,
  text: UnsavedText,
  departure: Departure,
): void {
  const { findNote } = note.notes;
  const updateNote = () => note.writeDrawing({ ...drawing, appState: keptView(drawing.appState, departure) });
  const names = { logAs: FAILURES[departure], untitled: '未命名画布' };
  backgroundBoardSaves.saveUnwatched(text, { updateNote, findNote }, names);
}

/** A view that can't be saved keeps no window open. */
export function saveLeftView(note: BoardNote, appState: WhiteboardAppState, departure: Departure): void {
  void saveQueue.add(note.id, () =>
    note.writeView(keptView(appState, departure)).catch((error) => console.error(FAILURES[departure], error)),
  );
}

function keptView(appState: WhiteboardAppState, departure: Departure): WhiteboardAppState {
  return departure === 'close'
    ? appState
    : { ...appState, scrollX: undefined, scrollY: undefined, zoom: undefined };
}
