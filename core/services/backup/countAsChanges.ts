import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { fieldsOf } from '../../../common/isRecord';
import { carryAgreedNote, writeAgreedNote } from '../../dao/notes/agreedNotes';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { formatStoredTime } from '../../utils/time/storedTime';
import { takeTurns } from '../../utils/time/takeTurns';
import { STATE_FILES } from '../sync/stateFiles';

const NOW = "max(datetime('now'), ifnull(datetime(own.updated_at, '+1 second'), ''))";
const NOW_MS = "max(unixepoch('now') * 1000, own.updated_at + 1)";

const TABLES = [
  { table: 'notes', keys: ['sync_id'], now: NOW },
  { table: 'todos', keys: ['sync_id'], now: NOW },
  { table: 'settings', keys: ['key'], now: NOW },
  { table: 'widgets', keys: ['id'], now: NOW_MS },
  { table: 'widget_instances', keys: ['id'], now: NOW_MS },
  { table: 'widget_records', keys: ['instance_id', 'id'], now: NOW_MS },
];
/** They change without the user, or differ between computers. */
const NO_WORDS = ['id', 'created_at', 'updated_at'];

/** Tables of settings are joined without it, or what was added to them since the backup would count as removed here. */
const FORGOTTEN_MARK = 'sync_settings_mark';
const MARKS = `(key GLOB 'sync_*_mark' OR key = 'sync_agreed_folder')`;

/**
 * What the user brings back is a change of this moment to what the sync folder has, as if it had been typed, and so travels to
 * the other computers. `db` is the restored database, with the present one attached as `live`: it takes over what this computer
 * knows of that folder.
 */
export async function countAsChanges(db: Database, userDataPath: string): Promise<void> {
  await bringBackPurged(db, userDataPath);
  await forEachRow(db, 'notes', (id) => carryAgreedNote(db, id));
  db.exec(`
    DELETE FROM sync_agreed_todos;
    INSERT INTO sync_agreed_todos (sync_id, todo, sent) SELECT sync_id, todo, sent FROM live.sync_agreed_todos;
    DELETE FROM note_purges;
    INSERT INTO note_purges (sync_id, purged_at) SELECT sync_id, purged_at FROM live.note_purges AS own
    WHERE NOT EXISTS (SELECT 1 FROM notes WHERE sync_id = own.sync_id);
    DELETE FROM settings WHERE ${MARKS};
    INSERT INTO settings (key, value, type, updated_at)
    SELECT key, value, type, updated_at FROM live.settings WHERE ${MARKS} AND key <> '${FORGOTTEN_MARK}'`);
  for (const { table, keys, now } of TABLES) {
    const columns = db.prepare<[string], string>('SELECT name FROM pragma_table_info(?)').pluck().all(table);
    const words = columns.filter((name) => !NO_WORDS.includes(name));
    const isSame = (names: readonly string[]) =>
      names.map((name) => `own.${name} IS ${table}.${name}`).join(' AND ');
    const date = db.prepare(`
      UPDATE ${table} SET updated_at = ${now} FROM live.${table} AS own
      WHERE ${table}.rowid = ? AND ${isSame(keys)} AND NOT (${isSame(words)})`);
    await forEachRow(db, table, (row) => date.run(row));
  }
}

/** The notes that were deleted for good since the backup, as far as the folder has had them. */
async function bringBackPurged(db: Database, userDataPath: string): Promise<void> {
  // It is gone once the user has disconnected.
  const index = await readFile(path.join(userDataPath, STATE_FILES.manifestCache), 'utf8').catch(() => '');
  const entries = fieldsOf(fieldsOf(jsonOrNothing(index)).files);
  const purged = db
    .prepare<[], { id: number; sync_id: string; is_known: 0 | 1 | null }>(
      `SELECT id, sync_id, is_known FROM notes LEFT JOIN sync_agreed_notes ON note_id = id
       WHERE NOT EXISTS (SELECT 1 FROM live.notes AS own WHERE own.sync_id = notes.sync_id)`,
    )
    .all();
  const date = db.prepare('UPDATE notes SET updated_at = ? WHERE id = ?');
  const forget = db.prepare('DELETE FROM sync_agreed_notes WHERE note_id = ?');
  const letOthersIn = takeTurns();
  for (const { id, sync_id, is_known } of purged) {
    const entry = Object.hasOwn(entries, sync_id) ? fieldsOf(entries[sync_id]) : undefined;
    if (entry || is_known) {
      date.run(formatStoredTime(new Date(Math.max(Date.now(), Number(entry?.t ?? 0) + 1000))), id);
      writeAgreedNote(db, id, { is_deleted: 1 });
    } else forget.run(id);
    await letOthersIn();
  }
}

async function forEachRow(db: Database, table: string, work: (row: number) => unknown): Promise<void> {
  const letOthersIn = takeTurns();
  for (const row of db.prepare<[], number>(`SELECT rowid FROM ${table}`).pluck().all()) {
    work(row);
    await letOthersIn();
  }
}
