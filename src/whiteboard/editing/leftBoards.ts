import { errorMessage } from '../../../common/errorMessage';
import type { WhiteboardAppState } from '../../../common/types/notes/whiteboard';
import { backgroundBoardSaves, saveQueue } from '../../store/saving/pageSaves';
import type { UnsavedText } from '../../store/saving/UnsavedText';
import { notifyWithAction } from '../../ui/notify/notify';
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
  const follow = (save: Promise<void>) =>
    save.catch((error) => {
      console.error(FAILURES[departure], error);
      notifyWithAction(
        `「${findNote(note.id)?.title || '未命名画布'}」的修改没保存上：${errorMessage(error) || '未知原因'}`,
        { label: '重试', onClick: () => follow(backgroundBoardSaves.retry(text)) },
        'error',
      );
    });
  void follow(backgroundBoardSaves.save(text, { updateNote, findNote }));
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
