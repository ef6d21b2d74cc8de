import { setImmediate } from 'node:timers/promises';
import type { ImportReport } from '../../../common/types/files/noteTransfer';
import type { NewNote, NoteRecord } from '../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../common/types/result';
import { readImportedNote } from './readImportedNote';
import { MAX_REPORTED_ERRORS } from './reportedErrors';

/** Answers for each note, in their order. */
export type CreateNotes = (notes: readonly NewNote[]) => Promise<readonly ResultEnvelope<NoteRecord>[]>;

/** One note that fails doesn't hold up the others. */
export async function importNotes(notes: readonly unknown[], create: CreateNotes): Promise<ImportReport> {
  const errors: string[] = [];
  const report = (error?: string, title?: string) =>
    errors.push(`导入笔记失败: ${error || '创建失败'}${title ? `（${title}）` : ''}`);
  let batch: NewNote[] = [];
  const createBatch = async () => {
    for (const [index, answer] of (await create(batch)).entries()) {
      if (!answer.success) report(answer.error, batch[index]?.title);
    }
    batch = [];
    await setImmediate(); // Thousands of notes must not hold up everything else.
  };
  for (const note of notes) {
    // A file may hold anything. What is no record would become an empty note.
    const isRecord = typeof note === 'object' && note !== null;
    if (isRecord) batch.push(readImportedNote(note));
    if (!isRecord || isFull(batch)) await createBatch();
    if (!isRecord) report();
  }
  await createBatch();
  return {
    successCount: notes.length - errors.length,
    errorCount: errors.length,
    errors: errors.slice(0, MAX_REPORTED_ERRORS),
  };
}

/** More notes would gain little, and hold up the windows. */
export function isFull(batch: readonly NewNote[]): boolean {
  const length = batch.reduce((sum, { content }) => sum + (content?.length ?? 0), 0);
  return batch.length === 50 || length > 200_000;
}
