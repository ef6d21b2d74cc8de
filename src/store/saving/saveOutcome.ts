import { errorMessage, NOTE_NOT_FOUND } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';

/** Refuses a save for good. The text stays in its draft, so the page may close. */
export class SaveRefused extends Error {}

/** For a refused text whose draft stays. */
export const NOTE_GONE = '笔记已不在，改动会在下次启动时恢复为带“（恢复草稿）”的新笔记';

/** Throws when an answer says that nothing was saved. No answer is a good one. */
export function expectSaved(answer: unknown, failure = '保存未完成'): void {
  if (answer === false) throw new Error(failure);
  if (isRecord(answer) && (answer.success === false || answer.cancelled)) {
    throw new Error(String(answer.error || failure));
  }
}

/** Whether trying again is useless: the note is in the trash or gone, or the save itself said so. */
export function isRefused(error: unknown): boolean {
  return error instanceof SaveRefused || errorMessage(error) === NOTE_NOT_FOUND;
}
