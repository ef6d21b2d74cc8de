/*
 * Turns a note into the document its format needs and passes it to the bridge, whose answer is
 * returned unchanged. Markdown goes alone, a bundle carries Markdown and page, other formats just
 * the page.
 */
import { exportMarkdown } from '../../../common/markdown/exportMarkdown';
import type {
  ExportFormat,
  NoteDocument,
  NoteDocumentAnswer,
} from '../../../common/types/notes/noteDocument';
import { findBridge } from '../../api/bridge';
import { protectCodeAndMath } from '../../markdown/normalise/protectCodeAndMath';
import { parseBlocks } from '../../markdown/parseBlocks';
import { buildExportHtml, type ExportedNote, UNTITLED } from './buildExportHtml';

/** Prepares the note; the core asks the user where to, and writes the file. */
export async function exportNoteDocument(
  format: ExportFormat,
  note: ExportedNote,
): Promise<NoteDocumentAnswer> {
  const notes = findBridge()?.notes;
  // Checked before anything is prepared, so a missing bridge costs no rendering.
  if (!notes?.exportDocument) throw new Error('导出功能不可用');
  return notes.exportDocument(await prepare(format, note));
}

async function prepare(format: ExportFormat, note: ExportedNote): Promise<NoteDocument> {
  const title = note.title || UNTITLED;
  const markdown = exportMarkdown(note.content, { parseBlocks, protect: protectCodeAndMath });
  if (format === 'md') return { format, title, markdown };
  // Only the html is picked here; the bundle below spreads the whole result, attachments included.
  if (format !== 'bundle') return { format, title, html: (await buildExportHtml(note, format)).html };
  return { format, title, markdown, ...(await buildExportHtml(note, format)) };
}
