import { getNoteByIdApi } from '../../api/notes';
import { BackgroundSaves } from './BackgroundSaves';
import { SaveQueue } from './SaveQueue';
import { flushEditorSaves, registerEditorFlush } from './saveBarrier';
import { isRefused } from './saveOutcome';
import { RETRY_MS } from './sendAgain';

/** Every change of a note's content goes through this queue. */
export const saveQueue = new SaveQueue((id) => getNoteByIdApi(id).then(() => false, isRefused), retrySoon);

export const backgroundSaves = new BackgroundSaves(saveQueue);
/** Apart from the texts: the editor of a whiteboard's title must not take its drawing back. */
export const backgroundBoardSaves = new BackgroundSaves(saveQueue);

/**
 * Before notes go to the trash: what is typed in them goes along. A failure doesn't stop the deletion, as the text stays in
 * its draft.
 */
export async function saveBeforeDeleting(): Promise<void> {
  try {
    await flushEditorSaves();
  } catch (error) {
    console.warn('删除前保存失败，文字保留在草稿中:', error);
  }
}

// After the editors, so that a newer text of theirs is there before an older one is tried again.
registerEditorFlush(async () => {
  await saveQueue
    .flush()
    .catch(() => Promise.all([backgroundSaves.retryFailed(), backgroundBoardSaves.retryFailed()]));
  await saveQueue.flush();
}, 1);

let isRetryDue = false;

function retrySoon(): void {
  if (isRetryDue) return;
  isRetryDue = true;
  setTimeout(() => {
    isRetryDue = false;
    // What fails again comes back here.
    flushEditorSaves({ reason: 'retry' }).catch((error) => console.warn('重试保存失败:', error));
  }, RETRY_MS);
}
