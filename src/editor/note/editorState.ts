import { parseTags } from '../../../common/parseTags';
import type { EditorDraftUpdates, NoteType, PageNote } from '../../../common/types/notes/note';

/** The note as it stands in the editor. */
export interface EditorState {
  /** Null when no note is shown. */
  readonly noteId: PageNote['id'] | null;
  readonly title: string;
  readonly content: string;
  /** As the user writes them: joined by ", ". */
  readonly tags: string;
  readonly noteType: NoteType;
  readonly isDirty: boolean;
  readonly isSaving: boolean;
  /** Why the last save failed. */
  readonly saveError: string | null;
  readonly lastSaved: string | null;
}

/** What the user can change. */
export type EditorEdit = Partial<Pick<EditorState, 'title' | 'content' | 'tags'>>;

export const NO_NOTE: EditorState = {
  noteId: null,
  title: '',
  content: '',
  tags: '',
  noteType: 'markdown',
  isDirty: false,
  isSaving: false,
  saveError: null,
  lastSaved: null,
};

export function readNote(note: PageNote): EditorState {
  return {
    ...NO_NOTE,
    noteId: note.id,
    title: note.title ?? '',
    // A text editor that comes a moment before its note must not find a scene here.
    content: note.note_type === 'whiteboard' ? '' : (note.content ?? ''),
    tags: note.tags.join(', '),
    noteType: note.note_type || 'markdown',
    lastSaved: note.updated_at ?? note.created_at ?? null,
  };
}

/** Text that was left in an editor before it could be saved. */
export function readUnsaved({ title, content, tags }: EditorDraftUpdates): EditorEdit {
  return {
    ...(title !== undefined && { title }),
    ...(typeof content === 'string' && { content }),
    ...(tags !== undefined && { tags: parseTags(tags).join(', ') }),
  };
}

/** Such a note was opened to be written in. */
export function isBrandNew({ title, content }: Pick<EditorState, 'title' | 'content'>): boolean {
  return content === '' && ['', '无标题', 'Untitled', '新笔记'].includes(title.trim());
}
