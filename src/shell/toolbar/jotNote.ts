import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { EarlyWords, placeOf } from '../../editor/note/earlyWords';
import { makeNoteFor } from '../../editor/note/makeNoteFor';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';

/** Opens an empty note in a small window of its own. */
export async function jotNote(): Promise<void> {
  const answer = await useStore.getState().createNote();
  reportResult(answer, '新建笔记');
  if (answer.success) await openNoteWindow(answer.data.id);
}

/** The same for a key, after which the user types at once. */
export function createNoteInWindow(): Promise<void> {
  return createNoteElsewhere(openNoteWindow);
}

/** This window goes on showing what it shows. `open` answers whether another one comes. */
export async function createNoteElsewhere(open: (id: PageNote['id']) => Promise<boolean>): Promise<void> {
  const words = new EarlyWords();
  const id = await makeNoteFor(words);
  if (id === undefined) return;
  void words.belongElsewhere(placeOf(id), id);
  if (!(await open(id))) words.giveUp(id);
}

/** Answers whether it is open. */
async function openNoteWindow(id: PageNote['id']): Promise<boolean> {
  try {
    await appBridge.createNoteWindow(id);
    return true;
  } catch (error) {
    console.error('快速输入失败:', error);
    reportResult({ success: false, error: errorMessage(error) }, '打开独立窗口');
    return false;
  }
}
