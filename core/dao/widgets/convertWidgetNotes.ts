import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { hasColumn } from '../schema/columns';
import type { Log } from '../schema/log';
import { addVersion, isStoredVersion } from './versions';

/** A row of `notes`. The columns that later editions added may be missing. */
interface WidgetNote {
  readonly id: number;
  readonly sync_id?: string | null;
  readonly title?: string | null;
  readonly content: string | null;
  readonly created_at: string | null;
  readonly updated_at: string | null;
  readonly is_deleted?: number | null;
  readonly deleted_at?: string | null;
}

/** Makes real widgets of those that older editions kept as notes of the type "widget". */
export function convertWidgetNotes(db: Database, log: Log): void {
  try {
    if (!hasWidgetNotes(db)) return;
    const convertAll = db.transaction(() => {
      const notes = db.prepare<[], WidgetNote>("SELECT * FROM notes WHERE note_type = 'widget'").all();
      for (const note of notes) convertNote(db, note);
      return notes.length;
    });
    log(`已迁移 ${convertAll.immediate()} 个旧版组件`);
  } catch (error) {
    // A damaged file must open all the same, or nothing could repair it. The notes stay until the next start.
    log('旧版组件迁移失败:', errorMessage(error));
  }
}

function hasWidgetNotes(db: Database): boolean {
  if (!hasColumn(db, 'notes', 'note_type')) return false;
  // Nearly always empty. Without it, each start would read every note to the end to find its type.
  db.exec("CREATE INDEX IF NOT EXISTS idx_notes_widget ON notes (note_type) WHERE note_type = 'widget'");
  return db.prepare("SELECT 1 FROM notes WHERE note_type = 'widget' LIMIT 1").get() !== undefined;
}

function convertNote(db: Database, note: WidgetNote): void {
  const now = Date.now();
  const id = note.sync_id || String(note.id);
  const title = note.title ?? '';
  const code = note.content ?? '';
  const times = {
    createdAt: readTime(db, note.created_at) ?? now,
    updatedAt: readTime(db, note.updated_at) ?? now,
    isDeleted: note.is_deleted ? 1 : 0,
    deletedAt: note.is_deleted ? (readTime(db, note.deleted_at || note.updated_at) ?? now) : null,
  };

  db.prepare(
    `INSERT INTO widgets
       (id, name, code, source, pinned, created_at, updated_at, is_deleted, deleted_at)
     VALUES (@id, @title, @code, 'ai', 1, @createdAt, @updatedAt, @isDeleted, @deletedAt)
     ON CONFLICT (id) DO NOTHING`,
  ).run({ id, title, code, ...times });
  db.prepare(
    `INSERT INTO widget_instances
       (id, widget_id, name, created_at, updated_at, is_deleted, deleted_at)
     VALUES (@id, @id, @name, @createdAt, @updatedAt, @isDeleted, @deletedAt)
     ON CONFLICT (id) DO NOTHING`,
  ).run({ id, name: title || '默认', ...times });
  keepCode(db, id, code);
  db.prepare('DELETE FROM notes WHERE id = ?').run(note.id);
}

/**
 * Puts the note's code among the versions, so that the widget's first change can be taken back. Synchronisation can also
 * bring a note again, with other code than the widget has by now: that stays on top.
 */
function keepCode(db: Database, widgetId: string, code: string): void {
  if (isStoredVersion(db, widgetId, code)) return;
  addVersion(db, widgetId, code, '旧版组件');
  const current = db.prepare<[string], string>('SELECT code FROM widgets WHERE id = ?').pluck().get(widgetId);
  if (current !== undefined && current !== code) addVersion(db, widgetId, current);
}

/** SQLite reads its own UTC texts, and ISO ones; anything else gives null. */
function readTime(db: Database, text: string | null | undefined): number | null {
  return (
    db
      .prepare<[string | null], number | null>('SELECT unixepoch(?) * 1000')
      .pluck()
      .get(text ?? null) ?? null
  );
}
