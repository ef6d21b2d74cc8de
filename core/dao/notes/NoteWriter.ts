import type { NoteRecord } from '../../../common/types/notes/note';
import { storedNow } from '../../utils/time/storedTime';
import type { ChangeLogDAO } from '../ChangeLogDAO';
import { CHANGE_TIME, writeAssignments } from '../changeTimes';
import type { DatabaseManager } from '../DatabaseManager';
import { prepareOnce } from '../prepareOnce';
import type { TagDAO } from '../TagDAO';
import type { TaskOptions } from '../taskFollower';
import { findLiveNote, type NoteId } from './lookups';
import { changedColumns, type NewNoteColumns, type NoteColumnChanges, newNoteRow } from './noteColumns';
import { syncTagUsage } from './syncTagUsage';

export interface LogOptions {
  /** For what came from another device: the change log holds what was done on this one. */
  readonly skipChangeLog?: boolean;
}

export interface TagSyncOptions {
  /** For a caller that writes many notes and has the tags counted once, at the end. */
  readonly skipTagSync?: boolean;
}

export type WriteOptions = LogOptions & TagSyncOptions & TaskOptions;

/** Creates and changes notes. A row is written together with its entry in the change log or not at all. */
export class NoteWriter {
  constructor(
    private readonly manager: DatabaseManager,
    private readonly changeLog: ChangeLogDAO,
    private readonly tags: TagDAO,
  ) {}

  createInTransaction(fields: NewNoteColumns, { skipChangeLog = false }: LogOptions = {}): NoteRecord {
    const db = this.manager.getDatabase();
    const note = prepareOnce<NoteRecord>(
      db,
      `INSERT INTO notes (sync_id, title, content, tags, category, note_type, is_pinned, is_favorite, meta,
                          created_at, updated_at)
       VALUES (@sync_id, @title, @content, @tags, @category, @note_type, @is_pinned, @is_favorite, @meta,
               @created_at, @updated_at)
       RETURNING *`,
    ).get(newNoteRow(fields, storedNow()));
    if (!note) throw new Error('The database gave no answer to the new note');

    if (note.tags) syncTagUsage(db, this.tags);
    if (skipChangeLog) return note;
    this.changeLog.logChange('note', note.id, 'create', note);
    this.manager.taskFollower?.noteEdited('', note, { tasksOf: 'another time' });
    return findLiveNote(db, note.id) ?? note;
  }

  updateInTransaction(
    id: NoteId,
    changes: NoteColumnChanges,
    { skipTagSync = false, ...options }: WriteOptions = {},
  ): NoteRecord | null {
    const { note, changesTagUsage } = this.change(id, changes, options);
    if (changesTagUsage && !skipTagSync) syncTagUsage(this.manager.getDatabase(), this.tags);
    return note;
  }

  batchUpdate(ids: readonly NoteId[], changes: NoteColumnChanges): void {
    this.manager.transaction(() => {
      const outcomes = ids.map((id) => this.change(id, changes));
      if (outcomes.some(({ changesTagUsage }) => changesTagUsage)) {
        syncTagUsage(this.manager.getDatabase(), this.tags);
      }
    })();
  }

  /** No entry in the change log: it is no edit. */
  togglePin(id: NoteId): NoteRecord | null {
    const db = this.manager.getDatabase();
    prepareOnce(
      db,
      `UPDATE notes SET is_pinned = CASE WHEN is_pinned THEN 0 ELSE 1 END, updated_at = ${CHANGE_TIME}
       WHERE id = @id AND is_deleted = 0`,
    ).run({ id, now: storedNow() });
    return findLiveNote(db, id);
  }

  /** An edit never reaches a note in the trash; what came from another device does, and can take it out of there. */
  private change(
    id: NoteId,
    changes: NoteColumnChanges,
    { skipChangeLog = false, tasksOf }: LogOptions & TaskOptions = {},
  ): Change {
    const db = this.manager.getDatabase();
    const now = storedNow();
    const columns = changedColumns(changes, { now, stampsChange: !skipChangeLog });
    if (columns.length === 0) return { note: findLiveNote(db, id), changesTagUsage: false };

    const before = prepareOnce<TagState>(db, 'SELECT tags, is_deleted, content FROM notes WHERE id = ?').get(
      id,
    );
    const assignments = writeAssignments(columns, changes.updated_at);
    const after = prepareOnce<NoteRecord>(
      db,
      `UPDATE notes SET ${assignments} WHERE id = @id${skipChangeLog ? '' : ' AND is_deleted = 0'} RETURNING *`,
    ).get({ ...Object.fromEntries(columns), now, id });
    if (!before || !after) return { note: null, changesTagUsage: false };

    if (!skipChangeLog && after.content !== before.content)
      this.manager.taskFollower?.noteEdited(before.content, after, { tasksOf });
    const note = findLiveNote(db, id);
    if (note && !skipChangeLog) this.changeLog.logChange('note', id, 'update', note);
    return { note, changesTagUsage: !haveSameUsage(before, after) };
  }
}

interface Change {
  /** The live note afterwards. */
  readonly note: NoteRecord | null;
  readonly changesTagUsage: boolean;
}

interface TagState extends Pick<NoteRecord, 'is_deleted' | 'content'> {
  readonly tags: string | null;
}

/** Each automatic save sends the tags along, mostly unchanged. */
function haveSameUsage(before: TagState, after: TagState): boolean {
  return (before.tags ?? '') === (after.tags ?? '') && before.is_deleted === after.is_deleted;
}
