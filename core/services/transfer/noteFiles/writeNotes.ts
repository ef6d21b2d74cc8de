/*
 * Renders exported notes as the text of one file in JSON, CSV, plain text or Markdown. JSON holds
 * the export as it was handed over, while the other formats show times on the local clock. For
 * plain text and Markdown the contents are rewritten first, one note after another, and then each
 * note is laid out and joined to the rest.
 */
import { format as formatMoment } from 'date-fns';
import { exportMarkdown } from '../../../../common/markdown/exportMarkdown';
import { escapeInline } from '../../../../common/markdown/plainText';
import { TypedText } from '../../../../common/markdown/typedText';
import type { NoteFileFormat, NotesExport } from '../../../../common/types/files/noteTransfer';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { markStoredTime } from '../../../utils/time/storedTime';
import { takeTurns } from '../../../utils/time/takeTurns';
import { readTime } from '../../../utils/time/timeText';
import { getMarkdownTools } from '../outsideCode';

/**
 * The header and the cells of each record both follow this order, so they stay in step.
 */
const CSV_COLUMNS = ['title', 'content', 'tags', 'category', 'created_at', 'updated_at'] as const;

/** The text of an export file. */
export async function writeNotes(exported: NotesExport, format: NoteFileFormat): Promise<string> {
  const tools = await getMarkdownTools();
  switch (format) {
    case 'json':
      return JSON.stringify(exported, null, 2);
    case 'csv':
      return [CSV_COLUMNS.join(','), ...exported.notes.map(onUsersClock).map(toCsvRecord)].join('\n');
    case 'txt':
      // A text file is read as it stands.
      return (await rewrite(exported.notes, new TypedText(tools).withoutEscapes))
        .map(onUsersClock)
        .map(toText)
        .join('');
    case 'md':
      return (await rewrite(exported.notes, (content) => exportMarkdown(content, tools)))
        .map(onUsersClock)
        .map(toMarkdown)
        .join('\n\n');
  }
}

/** People and spreadsheets take a time without a zone for one of their own, and so does the import. */
function onUsersClock(note: NoteRecord): NoteRecord {
  // A time that cannot be read is shown as stored, since date-fns throws on an invalid date.
  const show = (stored: string) => {
    const moment = readTime(markStoredTime(stored));
    return Number.isNaN(moment.getTime()) ? stored : formatMoment(moment, 'yyyy-MM-dd HH:mm:ss');
  };
  return { ...note, created_at: show(note.created_at), updated_at: show(note.updated_at) };
}

/** With other texts for those that are no whiteboards. */
async function rewrite(
  notes: readonly NoteRecord[],
  write: (content: string) => string,
): Promise<readonly NoteRecord[]> {
  const letOthersIn = takeTurns();
  const written: NoteRecord[] = [];
  for (const note of notes) {
    // Writing one note is synchronous, so this wait is where a long export can give way to other
    // work.
    await letOthersIn();
    const isText = note.note_type !== 'whiteboard';
    written.push(isText ? { ...note, content: write(note.content) } : note);
  }
  return written;
}

function toCsvRecord(note: NoteRecord): string {
  // Quotes around each cell keep commas and line breaks inside it, and a quote within is doubled:
  // a "b" becomes "a ""b""". Null gives an empty cell.
  return CSV_COLUMNS.map((column) => `"${String(note[column] ?? '').replaceAll('"', '""')}"`).join(',');
}

function toText(note: NoteRecord): string {
  const lines = [
    `标题: ${note.title}`,
    `分类: ${note.category}`,
    ...(note.tags ? [`标签: ${note.tags}`] : []),
    `创建时间: ${note.created_at}`,
    `更新时间: ${note.updated_at}`,
  ];
  return `${lines.join('\n')}\n\n内容:\n${note.content}\n\n${'='.repeat(50)}\n\n`;
}

function toMarkdown(note: NoteRecord): string {
  const paragraphs = [
    `# ${escapeInline(note.title)}`,
    ...(note.tags ? [`**标签:** ${escapeInline(note.tags)}`] : []),
    `**分类:** ${escapeInline(note.category)}`,
    `**创建时间:** ${note.created_at}`,
    `**更新时间:** ${note.updated_at}`,
    '---',
    note.content,
  ];
  // The blank lines matter: right below the line with the time, "---" would make that line a
  // heading.
  return `${paragraphs.join('\n\n')}\n\n`;
}
