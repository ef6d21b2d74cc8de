import { errorMessage } from '../../../common/errorMessage';
import { openNote } from '../../markdown/links/openNote';
import { notifyError } from '../../ui/notify/notify';

/** Selects the note. A window that has a note of its own opens another one for it. */
export function showNote(id: number): void {
  openNote(String(id)).catch((error) => notifyError(`打开失败：${errorMessage(error) || '未知原因'}`));
}
