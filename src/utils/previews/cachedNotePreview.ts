import type { NoteType } from '../../../common/types/notes/note';
import { type NotePreview, notePreviewText } from './notePreviewText';

/** What lists need of a note. */
export interface ListedNote {
  readonly id: number | string;
  readonly title?: string | null;
  readonly content?: string | null;
  readonly note_type?: NoteType | null;
}

interface Entry extends Pick<ListedNote, 'content' | 'note_type'> {
  readonly preview: NotePreview;
}

const entries = new Map<ListedNote['id'], Entry>();

/** Lists draw often: each version of a note is read once. */
export function cachedNotePreview({ id, content, note_type }: ListedNote): NotePreview {
  const known = entries.get(id);
  if (known && known.content === content && known.note_type === note_type) return known.preview;
  const preview = notePreviewText(content, note_type);
  entries.set(id, { content, note_type, preview });
  return preview;
}
