import { exportNoteDocument } from '../../services/exports/exportNoteDocument';
import { getShell } from '../../shell';

/** Notes as documents for others to read. */
export function registerExportHandlers(): void {
  getShell().channels.handle('note:export-document', ({ window }, document) =>
    exportNoteDocument(document, window),
  );
}
