/*
 * Runs a given import function over the files of one folder and merges the answers into one
 * report. Each answer, be it a failure, a plain report or that of a V1 export, is first brought to
 * one shape, so the loop only has to add.
 */
import path from 'node:path';
import type {
  FolderImportReport,
  ImportReport,
  NotesFileImport,
} from '../../../../common/types/files/noteTransfer';
import type { ResultEnvelope } from '../../../../common/types/result';
import { MAX_REPORTED_ERRORS } from '../../notes/reportedErrors';

type Answer = ResultEnvelope<NotesFileImport>;

/** Imports the named files of a folder one after another, and adds up the notes that were made and what failed. */
export async function importFiles(
  folderPath: string,
  names: readonly string[],
  importFile: (filePath: string) => Promise<Answer>,
): Promise<FolderImportReport> {
  const totals = { totalFiles: names.length, totalSuccess: 0, totalErrors: 0 };
  const errors: string[] = [];
  for (const name of names) {
    const report = toReport(await importFile(path.join(folderPath, name)));
    totals.totalSuccess += report?.successCount ?? 0;
    totals.totalErrors += report?.errorCount ?? 0;
    for (const error of report?.errors ?? []) errors.push(`${name}: ${error}`);
  }
  // Only the merged list is cut, so totalErrors can be larger than its length.
  return { folderPath, ...totals, errors: errors.slice(0, MAX_REPORTED_ERRORS) };
}

function toReport(answer: Answer): ImportReport | undefined {
  // A file that fails as a whole counts as one error.
  if (!answer.success) return { successCount: 0, errorCount: 1, errors: [answer.error] };
  if (!answer.data || !('details' in answer.data)) return answer.data;
  const { notes, todos } = answer.data.details;
  return { ...notes, errorCount: answer.data.totalErrors, errors: [...notes.errors, ...todos.errors] };
}
