import { errorMessage } from '../../../common/errorMessage';
import { getNoteByIdApi } from '../../api/notes';
import { writeWithWayBack } from '../../markdown/history/textHistories';
import { saveQueue } from '../../store/saving/pageSaves';
import { isRefused } from '../../store/saving/saveOutcome';
import { useStore } from '../../store/useStore';
import { reportResult } from '../../ui/notify/notify';
import { linkUnlinkedMentions } from './mentions';

const LABEL = '转为双链';

/** Links the mentions of a title in a stored note. A failure is shown, and leaves nothing unsaved behind. */
export async function convertMentions(noteId: number, title: string): Promise<void> {
  if (saveQueue.hasFailed(noteId)) {
    reportResult({ success: false, error: '该笔记还有没保存上的修改' }, LABEL);
    return;
  }
  // In line with the editors, which may be saving the same note.
  try {
    await saveQueue.run(() => convertStored(noteId, title));
  } catch (error) {
    if (isRefused(error)) return;
    console.error('[UnlinkedMentionsPanel] 转链失败:', error);
    reportResult({ success: false, error: errorMessage(error) }, LABEL);
  }
}

async function convertStored(noteId: number, title: string): Promise<void> {
  const note = await getNoteByIdApi(noteId);
  if (note.is_deleted || note.note_type === 'whiteboard') return;
  const { content, count } = linkUnlinkedMentions(note.content, title);
  if (count === 0) return;
  await writeWithWayBack(useStore.getState(), noteId, { from: note.content, to: content });
}
