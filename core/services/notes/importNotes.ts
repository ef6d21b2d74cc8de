import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { fieldsOf } from '../../../common/isRecord';
import { renewReferences } from '../../../common/markdown/noteAddresses';
import type { ImportReport } from '../../../common/types/files/noteTransfer';
import type { NewNote, NoteRecord } from '../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../common/types/result';
import { readImportedNote } from './readImportedNote';
import { MAX_REPORTED_ERRORS } from './reportedErrors';

/** Notes that come together can name each other by the ids that they will have. */
export interface ArrivingNote extends NewNote {
  readonly sync_id?: string;
}

/** Answers for each note, in their order. */
export type CreateNotes = (notes: readonly ArrivingNote[]) => Promise<readonly ResultEnvelope<NoteRecord>[]>;

/** One note that fails doesn't hold up the others. */
export async function importNotes(notes: readonly unknown[], create: CreateNotes): Promise<ImportReport> {
  const errors: string[] = [];
  const report = (error?: string, title?: string) =>
    errors.push(`导入笔记失败: ${error || '创建失败'}${title ? `（${title}）` : ''}`);
  const read = createReader(notes);
  let batch: ArrivingNote[] = [];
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
    if (isRecord) batch.push(read(note));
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

/** The notes get new ids, as the former ones can still be here, and name each other by these. */
function createReader(notes: readonly unknown[]): (note: object) => ArrivingNote {
  const newIds = new Map<string, string>();
  for (const { sync_id } of notes.map(fieldsOf)) {
    if (typeof sync_id === 'string' && sync_id) newIds.set(sync_id, randomUUID());
  }
  const unusedIds = new Set(newIds.values());
  return (note) => {
    const { content, ...others } = readImportedNote(note);
    const sync_id = newIds.get(String(fieldsOf(note).sync_id)) ?? '';
    return {
      ...others,
      content: typeof content === 'string' ? renewReferences(content, newIds) : content,
      sync_id: unusedIds.delete(sync_id) ? sync_id : undefined, // A file can hold a note twice.
    };
  };
}

/** More notes would gain little, and hold up the windows. */
export function isFull(batch: readonly ArrivingNote[]): boolean {
  const length = batch.reduce((sum, { content }) => sum + (content?.length ?? 0), 0);
  return batch.length === 50 || length > 200_000;
}
