import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { addColumn } from './columns';
import type { Log } from './log';
import { migrateChangesTableType } from './migrateChanges';
import { migrateSyncIds } from './migrateSyncIds';
import { ensureNoteHistorySchema } from './noteHistory';
import { ensureNotesFtsSchema } from './notesFts';
import { rebuildNotesFts } from './rebuildNotesFts';

/** There is no version number: each step looks at what it finds, so one that has nothing to do costs next to nothing. */
const STEPS: readonly ((db: Database, log: Log) => void)[] = [
  (db) => addColumn(db, 'todos', 'tags', "TEXT DEFAULT ''"),
  migrateChangesTableType,
  (db) => addColumn(db, 'changes', 'device_id', 'TEXT'),
  migrateTodos,
  migrateNotes,
  migrateSyncIds,
  freeCircles,
  raiseSubtasks,
  createCoveringIndexes,
];

/** Brings a database of any age up to date. A step that was cut off is done at the next start. */
export function runMigrations(db: Database, log: Log): void {
  try {
    for (const step of STEPS) step(db, log);
    db.exec('ANALYZE notes');
  } catch (error) {
    // The program starts with what there is; the next start goes on from here.
    console.error('数据库迁移失败:', error);
  }
}

/** Whether the steps of a start would change anything: they are taken up to the first that does, and taken back. */
export function needsMigration(db: Database): boolean {
  const readState = () =>
    `${db.pragma('schema_version', { simple: true })} ${db.prepare('SELECT total_changes()').pluck().get()}`;
  try {
    db.exec('BEGIN IMMEDIATE');
    const before = readState();
    return [...STEPS, ensureNoteHistorySchema].some((step) => {
      step(db, () => {});
      return readState() !== before;
    });
  } catch {
    return true; // so it is for the steps to say what is wrong
  } finally {
    if (db.inTransaction) db.exec('ROLLBACK');
  }
}

function migrateTodos(db: Database): void {
  for (const [column, declaration] of Object.entries(LATER_TODO_COLUMNS))
    addColumn(db, 'todos', column, declaration);
  db.exec(`
    CREATE INDEX IF NOT EXISTS idx_todos_is_deleted ON todos(is_deleted);
    CREATE INDEX IF NOT EXISTS idx_todos_item_type ON todos(item_type);
    CREATE INDEX IF NOT EXISTS idx_todos_has_time ON todos(has_time);
    CREATE INDEX IF NOT EXISTS idx_todos_repeat_type ON todos(repeat_type);
    CREATE INDEX IF NOT EXISTS idx_todos_is_recurring ON todos(is_recurring);
    CREATE INDEX IF NOT EXISTS idx_todos_next_due_date ON todos(next_due_date);
    CREATE INDEX IF NOT EXISTS idx_todos_parent_todo_id ON todos(parent_todo_id);
  `);
  mendDates(db);
}

const DATES = ['due_date', 'end_date', 'next_due_date'];

/** Earlier versions let in texts like "20261231", of which these columns make numbers, and the pages break on those. */
function mendDates(db: Database): void {
  const isNumber = (column: string) => `typeof(${column}) IN ('integer', 'real')`;
  const condition = DATES.map(isNumber).join(' OR ');
  // The look takes no lock.
  if (!db.prepare(`SELECT 1 FROM todos WHERE ${condition}`).get()) return;
  const toDay = (column: string) =>
    `date(substr(${column}, 1, 4) || '-' || substr(${column}, 5, 2) || '-' || substr(${column}, 7))`;
  const mended = DATES.map((column) => `${column} = iif(${isNumber(column)}, ${toDay(column)}, ${column})`);
  db.exec(`UPDATE todos SET ${mended.join(', ')} WHERE ${condition}`);
}

/**
 * Makes main todos again of those that stand below themselves, which no list shows. Two computers can have put each of two
 * below the other, and earlier versions let in a todo that was its own parent.
 */
function freeCircles(db: Database): void {
  // As an integer column, the parent would be compared with each todo in turn.
  const ids = db
    .prepare(`
      WITH RECURSIVE above (id, parent) AS (
        SELECT sync_id, CAST(parent_todo_id AS TEXT) FROM todos
        WHERE parent_todo_id > '' AND EXISTS (SELECT 1 FROM todos AS sub WHERE sub.parent_todo_id = todos.sync_id)
        UNION
        SELECT above.id, CAST(todos.parent_todo_id AS TEXT) FROM above JOIN todos ON todos.sync_id = above.parent
        WHERE todos.parent_todo_id > ''
      )
      SELECT id FROM above WHERE parent = id
    `)
    .pluck()
    .all();
  const free = db.prepare('UPDATE todos SET parent_todo_id = NULL WHERE sync_id = ?');
  for (const id of ids) free.run(id);
}

/**
 * Lists show a main todo and what stands right below it, and earlier versions let the assistant put steps below a step. Those of
 * one in the trash stay with it.
 */
function raiseSubtasks(db: Database): void {
  // As an integer column, the parent would be compared with each todo in turn.
  const raise = db.prepare(`
    UPDATE todos SET parent_todo_id = middle.parent_todo_id FROM todos AS middle
    WHERE todos.parent_todo_id > '' AND middle.sync_id = CAST(todos.parent_todo_id AS TEXT) AND +middle.is_deleted = 0
      AND EXISTS (SELECT 1 FROM todos AS top WHERE top.sync_id = CAST(middle.parent_todo_id AS TEXT))
  `);
  while (raise.run().changes > 0);
}

/** They need no step, or have one of their own. */
type FirstTodoColumn =
  | ('id' | 'sync_id' | 'content' | 'tags' | 'is_completed' | 'is_important' | 'is_urgent' | 'due_date')
  | ('created_at' | 'updated_at' | 'completed_at');

const LATER_TODO_COLUMNS: Readonly<Record<Exclude<keyof TodoRecord, FirstTodoColumn>, string>> = {
  repeat_type: "TEXT DEFAULT 'none'",
  repeat_days: "TEXT DEFAULT ''",
  repeat_interval: 'INTEGER DEFAULT 1',
  next_due_date: 'DATETIME',
  is_recurring: 'INTEGER DEFAULT 0',
  parent_todo_id: 'INTEGER',
  completions: "TEXT DEFAULT '[]'",
  focus_time_seconds: 'INTEGER DEFAULT 0',
  description: "TEXT DEFAULT ''",
  is_deleted: 'INTEGER DEFAULT 0',
  deleted_at: 'DATETIME',
  item_type: "TEXT DEFAULT 'todo'",
  has_time: 'INTEGER DEFAULT 0',
  end_date: 'DATETIME',
};

function migrateNotes(db: Database, log: Log): void {
  const isTitleNew = addColumn(db, 'notes', 'title', "TEXT NOT NULL DEFAULT ''", () =>
    db.exec('CREATE INDEX IF NOT EXISTS idx_notes_title ON notes(title)'),
  );
  addColumn(db, 'notes', 'is_favorite', 'INTEGER DEFAULT 0', () =>
    db.exec('CREATE INDEX IF NOT EXISTS idx_notes_is_favorite ON notes(is_favorite)'),
  );
  if (isTitleNew) rebuildNotesFts(db, 'notes title column added', log);
  // Before the steps that change rows: triggers of an older layout would make each of these changes fail.
  checkFullText(db, log);

  addColumn(db, 'notes', 'meta', 'TEXT DEFAULT NULL');
  addColumn(db, 'notes', 'note_type', "TEXT DEFAULT 'markdown'", () =>
    db.exec(`
      UPDATE notes SET note_type = 'whiteboard' WHERE category = 'whiteboard';
      CREATE INDEX IF NOT EXISTS idx_notes_type ON notes(note_type);
    `),
  );
  db.exec(`
    CREATE INDEX IF NOT EXISTS idx_notes_list_updated ON notes(is_deleted, updated_at DESC, is_pinned DESC);
    CREATE INDEX IF NOT EXISTS idx_notes_pinned ON notes(is_deleted, is_pinned, updated_at DESC);
    CREATE INDEX IF NOT EXISTS idx_notes_deleted ON notes(is_deleted, deleted_at DESC);
    CREATE INDEX IF NOT EXISTS idx_notes_created ON notes(is_deleted, created_at DESC);
  `);
}

function checkFullText(db: Database, log: Log): void {
  try {
    ensureNotesFtsSchema(db, 'startup migration', log);
  } catch (error) {
    console.warn('FTS5 检查/修复失败（不影响应用启动）:', errorMessage(error));
  }
}

/**
 * The activity views read nothing but the first index, the recount of tags nothing but the second. For the latter
 * `is_deleted` has to stand last: elsewhere in the condition SQLite looks it up in every note again.
 */
function createCoveringIndexes(db: Database): void {
  db.exec(`
    CREATE INDEX IF NOT EXISTS idx_changes_activity ON changes(entity_type, operation, created_at, entity_id);
    CREATE INDEX IF NOT EXISTS idx_notes_live_tags ON notes(tags)
      WHERE tags IS NOT NULL AND tags <> '' AND is_deleted = 0;
  `);
}
