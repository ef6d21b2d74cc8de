import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { saveWords } from '../../editor/note/earlyNoteWords';
import { makeNoteFor } from '../../editor/note/makeNoteFor';
import { placeOf } from '../../editor/note/placeOf';
import { catchWords } from '../../ui/latePanel/EarlyWords';
import { passOn } from '../../ui/latePanel/passOn';
import { reportResult } from '../../ui/notify/notify';

/** Opens an empty note in a small window of its own, and the user types there at once. */
export function jotNote(): Promise<void> {
  return createNoteElsewhere(openNoteWindow);
}

/** This window goes on showing what it shows. `open` answers whether another one comes. */
export function createNoteElsewhere(open: (id: PageNote['id']) => Promise<boolean>): Promise<void> {
  return catchWords(async (words) => {
    const id = await makeNoteFor(words);
    if (id === undefined) return undefined;
    const keep = (text: string) => saveWords(id, text);
    // The window would take the keyboard from what the user writes by now.
    if (!words.isWanted()) return keep(await words.take());
    return passOn(words, { place: placeOf(id), open: () => open(id), keep });
  });
}

/** For a new note. Answers whether it is open. */
export async function openNoteWindow(id: PageNote['id']): Promise<boolean> {
  try {
    await appBridge.createNoteWindow(id, { isNew: true });
    return true;
  } catch (error) {
    console.error('快速输入失败:', error);
    reportResult({ success: false, error: errorMessage(error) }, '打开独立窗口');
    return false;
  }
}
