import { setImmediate } from 'node:timers/promises';
import type { ImportReport } from '../../../common/types/files/noteTransfer';
import type { NewNote, NoteRecord } from '../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../common/types/result';
import { readImportedNote } from './readImportedNote';
import { MAX_REPORTED_ERRORS } from './reportedErrors';

/** One note that fails doesn't hold up the others. */
export async function importNotes(
  notes: readonly unknown[],
  create: (note: NewNote) => ResultEnvelope<NoteRecord>,
): Promise<ImportReport> {
  const errors: string[] = [];
  for (const note of notes) {
    // A file may hold anything. What is no record would become an empty note.
    const answer = typeof note === 'object' && note ? create(readImportedNote(note)) : null;
    if (!answer?.success) errors.push(`导入笔记失败: ${answer?.error || '创建失败'}`);
    await setImmediate(); // Thousands of notes must not hold up everything else.
  }
  return {
    successCount: notes.length - errors.length,
    errorCount: errors.length,
    errors: errors.slice(0, MAX_REPORTED_ERRORS),
  };
}
