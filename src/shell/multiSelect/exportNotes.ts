import type { NoteRecord } from '../../../common/types/notes/note';
import type { NoteDocumentAnswer } from '../../../common/types/notes/noteDocument';
import { requireBridge } from '../../api/bridge';
import { getNoteByIdApi } from '../../api/notes';
import { flushEditorSaves } from '../../store/saving/saveBarrier';

type Exported = Extract<NoteDocumentAnswer, { readonly success: true }>;

/** Answers null when the user has chosen no file. */
export async function exportNotes(ids: readonly (number | string)[]): Promise<Exported | null> {
  await flushEditorSaves();
  const documents: NoteRecord[] = [];
  for (const id of ids) documents.push(await readNote(Number(id)));

  const title = `笔记导出-${documents.length}篇`;
  const answer = await requireBridge().notes.exportDocument({ format: 'batch', title, documents });
  if (answer.success) return answer;
  if (answer.canceled) return null;
  throw new Error(answer.error || '导出失败');
}

async function readNote(id: number): Promise<NoteRecord> {
  const note = await getNoteByIdApi(id);
  if (!note?.id) throw new Error('读取笔记失败，请重试');
  return note;
}
