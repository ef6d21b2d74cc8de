import type { PageNote } from '../../../common/types/notes/note';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { RETRY_MS } from '../../store/saving/sendAgain';
import { useStore } from '../../store/useStore';
import type { EarlyWords } from '../../ui/latePanel/EarlyWords';
import { reportResult } from '../../ui/notify/notify';
import { pause } from '../../utils/time/pause';

/** What can be saved is saved before. */
const AFTER_ALL_SAVES = 3;

/**
 * Makes the note for which the user is typing. While that fails, as on a full disk, the words go on gathering: with the focus
 * back in the note that was left, they would replace what is selected there. Answers nothing when none is wanted any more.
 */
export async function makeNoteFor(words: EarlyWords): Promise<PageNote['id'] | undefined> {
  const makeNote = () => useStore.getState().createNote({ selectAfterCreate: false });
  let answer = await makeNote();
  reportResult(answer, '新建笔记');
  const letClose = registerEditorFlush(({ reason }) => {
    if (answer.success || reason !== 'close' || words.isEmpty()) return;
    reportResult(answer, '新建笔记'); // Nothing else shows these words, or why the window stays.
    throw new Error(answer.error);
  }, AFTER_ALL_SAVES);
  while (!answer.success) {
    await pause(RETRY_MS);
    // The user has gone on elsewhere without having typed a word.
    if (words.isEmpty() && !words.isAwaited()) break;
    answer = await makeNote();
  }
  letClose();
  if (answer.success) return answer.data.id;
  words.giveUp();
  return undefined;
}
