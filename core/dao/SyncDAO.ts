import type { StoredTime } from '../../common/types/stored';
import type { SettingType } from '../../common/types/system/setting';
import type { TodoRecord } from '../../common/types/todos/todo';
import {
  type AgreedNote,
  doubtAgreedNotes,
  ensureAgreedNotes,
  findAgreedNote,
  listUnsettledNotes,
  writeAgreedNote,
} from './notes/agreedNotes';
import { ensureNoteRevisions } from './notes/revisions';
import { keepVersion, type NoteSnapshot } from './notes/versions';
import { StoredTables } from './StoredTables';

/** A setting with its value as the table keeps it. */
export interface SettingRow {
  readonly key: string;
  readonly value: string;
  readonly type: SettingType;
  readonly updated_at: StoredTime | null;
}

/** What only the synchronisation reads and writes. */
export class SyncDAO extends StoredTables {
  ensureNoteRevisions(): void {
    ensureNoteRevisions(this.getDB());
  }

  ensureAgreedNotes(): void {
    ensureAgreedNotes(this.getDB());
  }

  /** Every note's row id and revision, without reading any of the notes. */
  listNoteRevisions(): [id: number, revision: number][] {
    return this.prepare<[number, number]>(
      'SELECT id, ifnull(revision, 0) FROM notes LEFT JOIN sync_note_revisions ON note_id = id',
    )
      .raw()
      .all();
  }

  keepNoteVersion(id: number, snapshot: NoteSnapshot): void {
    keepVersion(this.getDB(), { ...snapshot, id });
  }

  /** Newest first. */
  listNoteVersions(id: number): NoteSnapshot[] {
    const sql =
      'SELECT snapshot FROM note_versions WHERE note_id = ? AND json_valid(snapshot) ORDER BY id DESC';
    return this.prepare<string>(sql)
      .pluck()
      .all(id)
      .map((snapshot) => JSON.parse(snapshot));
  }

  findAgreedNote(id: number): AgreedNote | undefined {
    return findAgreedNote(this.getDB(), id);
  }

  /** The notes that are not known to be the same in the sync folder, by sync id. */
  listUnsettledNotes(): string[] {
    return listUnsettledNotes(this.getDB());
  }

  /** For another sync folder, which may never have had them. */
  doubtAgreedNotes(): void {
    doubtAgreedNotes(this.getDB());
  }

  /** Null stands for the present note. */
  writeAgreedNote(id: number, note: object | null): void {
    writeAgreedNote(this.getDB(), id, note);
  }

  listVersionContents(): string[] {
    return this.prepare<string>(
      "SELECT ifnull(snapshot ->> 'content', '') FROM note_versions WHERE json_valid(snapshot)",
    )
      .pluck()
      .all();
  }

  /** Subtasks and deleted todos too, the latest change first. */
  listTodos(): TodoRecord[] {
    return this.prepare<TodoRecord>('SELECT * FROM todos ORDER BY updated_at DESC').all();
  }

  /** With the times of the device on which it was deleted. */
  trashTodo(id: number, deletedAt: StoredTime | null, updatedAt: StoredTime | null): void {
    this.prepare(
      `UPDATE todos SET is_deleted = 1, deleted_at = coalesce(@deletedAt, @updatedAt, CURRENT_TIMESTAMP),
                        updated_at = ifnull(@updatedAt, updated_at)
       WHERE id = @id`,
    ).run({ id, deletedAt, updatedAt });
  }

  listSettings(): SettingRow[] {
    return this.prepare<SettingRow>('SELECT key, value, type, updated_at FROM settings').all();
  }

  /** The description stays. */
  writeSetting(row: SettingRow): void {
    this.prepare(
      `INSERT INTO settings (key, value, type, updated_at) VALUES (@key, @value, @type, @updated_at)
       ON CONFLICT (key) DO UPDATE SET value = @value, type = @type, updated_at = @updated_at`,
    ).run(row);
  }
}
