import type { PageNote } from '../../../common/types/notes/note';
import { type FlushOptions, registerEditorFlush } from '../../store/saving/saveBarrier';
import { useStore } from '../../store/useStore';
import type { EarlyWords } from '../../ui/latePanel/EarlyWords';
import { reportResult } from '../../ui/notify/notify';
import { pause } from '../../utils/time/pause';

type NoteId = PageNote['id'];

const PAUSE_MS = 5000;
/** What can be saved is saved before. */
const AFTER_ALL_SAVES = 3;

/**
 * Makes the note for which the user is typing. While that fails, as on a full disk, the words go on gathering: with the focus
 * back in the note that was left, they would replace what is selected there. Answers nothing when none is wanted any more.
 */
export async function makeNoteFor(words: EarlyWords): Promise<NoteId | undefined> {
  const answer = await makeNote();
  reportResult(answer, '新建笔记');
  if (answer.success) return answer.data.id;

  const keepOpen = ({ reason }: FlushOptions) => {
    if (reason !== 'close' || words.isEmpty()) return;
    reportResult(answer, '新建笔记'); // Nothing else shows these words, or why the window stays.
    throw new Error(answer.error);
  };
  const letClose = registerEditorFlush(keepOpen, AFTER_ALL_SAVES);
  const noteId = await makeLater(words);
  letClose();
  if (noteId === undefined) words.giveUp();
  return noteId;
}

/** Nothing when the user has gone on elsewhere without having typed a word. */
async function makeLater(words: EarlyWords): Promise<NoteId | undefined> {
  for (;;) {
    await pause(PAUSE_MS);
    if (words.isEmpty() && !words.isAwaited()) return undefined;
    const answer = await makeNote();
    if (answer.success) return answer.data.id;
  }
}

function makeNote() {
  return useStore.getState().createNote({ selectAfterCreate: false });
}
