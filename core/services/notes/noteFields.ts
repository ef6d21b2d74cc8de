import { formatTags, parseTags } from '../../../common/parseTags';
import type { NewNote, NoteChanges } from '../../../common/types/notes/note';
import type { ResultWith } from '../../../common/types/result';
import type { NewNoteColumns, NoteColumnChanges } from '../../dao/notes/noteColumns';
import { CLOCK_TOLERANCE, toStoredTime } from '../../utils/files/fileTimes';
import { formatStoredTime, markStoredTime } from '../../utils/time/storedTime';
import { readTime } from '../../utils/time/timeText';

/** What a new note is stored as. Anything else that a caller sends is left out. */
export function readNewNote(note: NewNote): NewNoteColumns {
  return {
    title: toTitle(note.title),
    content: note.content || '',
    tags: formatTags(parseTags(note.tags)),
    category: note.category || 'default',
    note_type: note.note_type || note.type || 'markdown',
    meta: note.meta || null,
    ...readTimes(note),
  };
}

/** A note written elsewhere stays on its day. Without a credible day, the time of its last change means nothing either. */
function readTimes({ created_at, updated_at }: NewNote): Pick<NewNoteColumns, 'created_at' | 'updated_at'> {
  const created = toStoredTime(created_at);
  if (!created) return {};
  const updated = toStoredTime(updated_at);
  return { created_at: created, updated_at: updated && updated > created ? updated : created };
}

/** What is not mentioned here goes to the database as it is. */
export function readNoteChanges({
  title,
  tags,
  created_at,
  ...others
}: NoteChanges): ResultWith<{ readonly columns: NoteColumnChanges }> {
  const created = created_at === undefined ? undefined : readMoment(created_at);
  if (created && Number.isNaN(created.getTime())) return { success: false, error: '创建时间格式不正确' };
  if (created && created.getTime() > Date.now() + CLOCK_TOLERANCE) {
    return { success: false, error: '创建时间不能晚于现在' };
  }
  return {
    success: true,
    columns: {
      ...others,
      ...(title !== undefined && { title: toTitle(title) }),
      ...(tags !== undefined && { tags: joinTags(tags) }),
      ...(created && { created_at: formatStoredTime(created) }),
    },
  };
}

/** Some pages put signs into their titles that nobody sees. */
function toTitle(title: unknown): string {
  return String(title || '')
    .replaceAll('\u200b', '')
    .trim();
}

function joinTags(tags: unknown): string {
  if (Array.isArray(tags)) return tags.join(',');
  return typeof tags === 'string' ? tags : '';
}

/** Callers that change a note may hand back the time it came with. */
function readMoment(time: unknown): Date {
  if (typeof time === 'string') return readTime(markStoredTime(time));
  return new Date(typeof time === 'number' || time instanceof Date ? time : Number.NaN);
}
