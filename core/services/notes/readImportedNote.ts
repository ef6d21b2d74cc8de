import type { ImportedNote } from '../../../common/types/files/noteTransfer';
import { type NewNote, NOTE_TYPES, type NoteRecord } from '../../../common/types/notes/note';
import { markStoredTime } from '../../utils/time/storedTime';

/** The program's own exports hold whole records. */
type OwnFields = Partial<Pick<NoteRecord, 'sync_id' | 'note_type'>>;

export function readImportedNote(note: ImportedNote & OwnFields): NewNote {
  const created_at = note.created_at || note.createdAt;
  const updated_at = note.updated_at || note.updatedAt;
  // Files of other programs hold local times in the same form.
  const isRecord = Boolean(note.sync_id);
  return {
    title: note.title,
    content: note.content,
    tags: note.tags,
    category: note.category,
    note_type: NOTE_TYPES.find((type) => type === note.note_type),
    created_at: isRecord ? markStoredTime(created_at) : created_at,
    updated_at: isRecord ? markStoredTime(updated_at) : updated_at,
  };
}
