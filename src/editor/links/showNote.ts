import { openNote } from '../../markdown/links/openNote';
import { notifyFailure } from '../../ui/notify/notify';

/** Selects the note. A window that has a note of its own opens another one for it. */
export function showNote(id: number): void {
  openNote(String(id)).catch((error) => notifyFailure(error, '打开失败'));
}
