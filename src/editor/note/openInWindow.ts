import type { PageNote } from '../../../common/types/notes/note';
import type { Point } from '../../../common/types/system/window';
import { requireBridge } from '../../api/bridge';
import { getNoteByIdApi } from '../../api/notes';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { catchWords, isTypingAhead } from '../../ui/latePanel/EarlyWords';
import { passOn } from '../../ui/latePanel/passOn';
import { notifyError } from '../../ui/notify/notify';
import { debugLogger } from '../../utils/debugLogger';
import { closePopups } from '../../utils/dom/closePopups';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { saveWords } from './earlyNoteWords';
import { placeOf } from './placeOf';
import { handOverWriting } from './writingPlace';

/** The latest note that was wanted in a window of its own. */
let latest: PageNote['id'] | undefined;

/**
 * Shows a note in a window of its own, at a point of the screen or where the core finds room. The user goes on writing there, and
 * types for it here until it has the keyboard.
 */
export async function openInWindow(note: PageNote, position?: Partial<Point>): Promise<void> {
  const { id } = note;
  // The second press of a double click would open a further window, and each would take some of the words.
  if (latest === id && isTypingAhead()) return;
  latest = id;
  closePopups(); // Until then, a menu has the keyboard of the text.
  handOverWriting(id);
  const open = () => openWindow(id, position);
  const keep = async (words: string) => saveWords(id, words, (await getNoteByIdApi(id)).content ?? '');
  if (isWhiteboardNote(note)) await open();
  else await catchWords((words) => passOn(words, { place: placeOf(id), open, keep }));
}

/** Answers whether it is open. */
async function openWindow(id: PageNote['id'], position?: Partial<Point>): Promise<boolean> {
  try {
    // An edit there must not be based on an older text than the one here.
    await flushEditorSaves();
    await requireBridge().createNoteWindow(id, position);
    debugLogger.log('笔记独立窗口创建成功');
    return true;
  } catch (error) {
    console.error('打开独立窗口失败:', error);
    notifyError('打开独立窗口失败');
    return false;
  }
}
