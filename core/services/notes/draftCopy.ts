import { isRecord } from '../../../common/isRecord';
import { unlinkTasks } from '../../../common/markdown/tasks';
import type { EditorDraftUpdates, NoteRecord } from '../../../common/types/notes/note';
import type { NewNoteColumns } from '../../dao/notes/noteColumns';

/** The note's fields as they stood in the editor; a whiteboard's scene is text by now. */
export type DraftFields = EditorDraftUpdates & { readonly content?: string };

export function areFields(value: unknown): value is DraftFields {
  return isRecord(value);
}

export function readDraftFields(payload: string): DraftFields {
  const fields: unknown = JSON.parse(payload);
  if (!areFields(fields)) throw new Error('草稿内容不是对象');
  return fields;
}

export function isSaved(fields: DraftFields, note: NoteRecord): boolean {
  const columns: Readonly<Record<string, unknown>> = { ...note };
  return Object.entries(fields).every(([name, value]) => value === (columns[name] ?? ''));
}

/** A note of its own, for the user to compare. The note that was edited may be newer by now. */
export function toRecoveredNote(fields: DraftFields, note: NoteRecord | null): NewNoteColumns {
  const content = fields.content ?? note?.content ?? '';
  const noteType = fields.note_type || note?.note_type || 'markdown';
  return {
    title: `${fields.title || note?.title || '未命名笔记'}（恢复草稿）`,
    content: note && noteType === 'markdown' ? unlinkTasks(content) : content,
    note_type: noteType,
    tags: fields.tags ?? note?.tags ?? '',
  };
}
