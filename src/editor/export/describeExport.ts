/*
 * Turns the answer to an export into the closing message: an error if it failed, a warning if it
 * succeeded with a remark, otherwise a success.
 */
import type { NoteDocumentAnswer } from '../../../common/types/notes/noteDocument';
import type { LongWorkEnding } from '../../../common/types/system/longWork';

/** Nothing when the user has chosen no file. */
export function describeExport(answer: NoteDocumentAnswer, what = '已导出'): LongWorkEnding | undefined {
  if (answer.success) {
    const message = `${what}到 ${answer.filePath}`;
    if (!answer.warning) return { severity: 'success', message };
    return { severity: 'warning', message: `${message}；${answer.warning}` };
  }
  // An empty error text also gives way to the general wording.
  return answer.canceled ? undefined : { severity: 'error', message: answer.error || '导出失败' };
}
