import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { isCorruptionError } from '../database/corruption';
import type { Log } from './log';
import { ensureTriggers } from './triggers';

export interface NotesFtsRebuild {
  readonly success: true;
  readonly syncedNotes: number;
}

/** Builds the full-text table anew from all notes, those in the trash included. */
export function rebuildNotesFts(db: Database, reason: string, log: Log): NotesFtsRebuild {
  log('重建 notes_fts 全文搜索索引:', reason);
  const syncedNotes = replaceTable(db);
  log(`notes_fts 重建完成，已同步 ${syncedNotes} 条笔记`);
  return { success: true, syncedNotes };
}

function replaceTable(db: Database): number {
  const replace = db.transaction((remove: (db: Database) => void) => {
    for (const name of Object.keys(FTS_TRIGGERS)) db.exec(`DROP TRIGGER IF EXISTS ${name}`);
    remove(db);
    db.exec(`
      CREATE VIRTUAL TABLE notes_fts USING fts5(title, content, tokenize = 'unicode61 remove_diacritics 1');
      INSERT INTO notes_fts(rowid, title, content)
        SELECT id, COALESCE(title, ''), COALESCE(content, '') FROM notes;
    `);
    ensureTriggers(db, FTS_TRIGGERS);
    return db.prepare<[], number>('SELECT COUNT(*) FROM notes_fts').pluck().get() ?? 0;
  });
  try {
    return replace.immediate(() => db.exec('DROP TABLE IF EXISTS notes_fts'));
  } catch (error) {
    if (!isCorruptionError(error) && !errorMessage(error).includes('vtable constructor failed')) throw error;
    return replace.immediate(forgetTable);
  }
}

/**
 * A damaged table can't be dropped, and while it stands no note can be saved. So its entries are taken out of the
 * schema; the pages that it leaves behind go with the next VACUUM, which ends every repair.
 */
function forgetTable(db: Database): void {
  db.unsafeMode(true);
  try {
    db.pragma('writable_schema = ON');
    db.exec("DELETE FROM sqlite_master WHERE tbl_name = 'notes_fts' OR tbl_name GLOB 'notes_fts_*'");
  } finally {
    db.pragma('writable_schema = RESET');
    db.unsafeMode(false);
  }
}

const INSERT_ROW = 'INSERT INTO notes_fts(rowid, title, content) VALUES (NEW.id, NEW.title, NEW.content);';
const DELETE_ROW = 'DELETE FROM notes_fts WHERE rowid = OLD.id;';

/** Indexing a long note costs more than saving it, so an update that leaves both texts as they are does none. */
export const FTS_TRIGGERS = {
  notes_fts_insert: `CREATE TRIGGER notes_fts_insert AFTER INSERT ON notes BEGIN
    ${INSERT_ROW}
  END`,
  notes_fts_update: `CREATE TRIGGER notes_fts_update AFTER UPDATE OF id, title, content ON notes
  WHEN OLD.id IS NOT NEW.id OR OLD.title IS NOT NEW.title OR OLD.content IS NOT NEW.content BEGIN
    ${DELETE_ROW}
    ${INSERT_ROW}
  END`,
  notes_fts_delete: `CREATE TRIGGER notes_fts_delete AFTER DELETE ON notes BEGIN
    ${DELETE_ROW}
  END`,
};
