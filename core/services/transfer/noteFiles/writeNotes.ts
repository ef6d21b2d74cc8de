import type { NoteFileFormat, NotesExport } from '../../../../common/types/files/noteTransfer';
import type { NoteRecord } from '../../../../common/types/notes/note';

const CSV_COLUMNS = ['title', 'content', 'tags', 'category', 'created_at', 'updated_at'] as const;

/** The text of an export file. */
export function writeNotes(exported: NotesExport, format: NoteFileFormat): string {
  switch (format) {
    case 'json':
      return JSON.stringify(exported, null, 2);
    case 'csv':
      return [CSV_COLUMNS.join(','), ...exported.notes.map(toCsvRecord)].join('\n');
    case 'txt':
      return exported.notes.map(toText).join('');
    case 'md':
      return exported.notes.map(toMarkdown).join('\n\n');
  }
}

function toCsvRecord(note: NoteRecord): string {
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
    `# ${note.title}`,
    ...(note.tags ? [`**标签:** ${note.tags}`] : []),
    `**分类:** ${note.category}`,
    `**创建时间:** ${note.created_at}`,
    `**更新时间:** ${note.updated_at}`,
    '---',
    note.content,
  ];
  return `${paragraphs.join('\n\n')}\n\n`;
}
