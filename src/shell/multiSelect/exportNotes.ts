/*
 * Saves open edits, reads each note in full, and passes them all to the bridge in one call, whose
 * answer becomes the ending of the long work.
 */
import type { NoteRecord } from '../../../common/types/notes/note';
import type { LongWorkEnding } from '../../../common/types/system/longWork';
import { requireBridge } from '../../api/bridge';
import { getNoteByIdApi } from '../../api/notes';
import { describeExport } from '../../editor/export/describeExport';
import { flushEditorSaves } from '../../store/saving/saveBarrier';

/** Writes them to one ZIP file, and answers how that went. */
export async function exportNotes(ids: readonly (number | string)[]): Promise<LongWorkEnding | undefined> {
  // Has to come before the reading, or the file could miss what was typed last.
  await flushEditorSaves();
  const documents: NoteRecord[] = [];
  // One after the other, so the documents keep the order of the ids.
  for (const id of ids) documents.push(await readNote(Number(id)));

  const title = `笔记导出-${documents.length}篇`;
  const answer = await requireBridge().notes.exportDocument({ format: 'batch', title, documents });
  return describeExport(answer, `已导出 ${documents.length} 篇笔记`);
}

/**
 * Throws if there is no note, which ends the whole export before the bridge is asked: no file
 * comes out with a note left out silently.
 */
async function readNote(id: number): Promise<NoteRecord> {
  const note = await getNoteByIdApi(id);
  if (!note?.id) throw new Error('读取笔记失败，请重试');
  return note;
}
