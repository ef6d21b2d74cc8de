/*
 * Moves a note to another day by rewriting its creation time through the store, then offers to
 * undo that. Refusals and failed updates are reported to the user here, so a caller needs only the
 * boolean.
 */
import { format, isSameDay, min, set } from 'date-fns';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { notifyError, notifyWithAction } from '../../ui/notify/notify';
import { noteActivityDate } from './noteCalendar';

/** Changes the day on which the note counts as written, and keeps its time of day. Answers whether it was moved. */
export async function moveNoteToDay(note: PageNote, day: Date): Promise<boolean> {
  const from = noteActivityDate(note);
  if (!from) return false;
  const now = new Date();
  const timeOfDay = { hours: from.getHours(), minutes: from.getMinutes(), seconds: from.getSeconds() };
  const wanted = set(day, { ...timeOfDay, milliseconds: 0 });
  // A later hour of today passes this check and is cut back to the present below.
  if (wanted > now && !isSameDay(wanted, now)) {
    notifyError('不能把笔记移到未来的日子');
    return false;
  }
  // A note from 18:00 that is dropped on today at 15:00 gets 15:00, so no creation time lies in
  // the future.
  const target = min([wanted, now]);
  if (isSameDay(target, from)) return false;

  const setCreation = (time: Date) =>
    useStore.getState().updateNote(note.id, { created_at: time.toISOString() });
  const answer = await setCreation(target);
  if (!answer.success) {
    notifyError(answer.error || '修改创建日期失败');
    return false;
  }
  notifyWithAction(`已把「${note.title || '未命名笔记'}」移到 ${format(target, 'M 月 d 日')}`, {
    label: '撤销',
    // Writes back the full earlier moment, including the milliseconds that the move dropped.
    onClick: () => void setCreation(from),
  });
  return true;
}
