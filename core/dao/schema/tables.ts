import type { Database } from 'better-sqlite3';

/**
 * The base tables. A table that exists keeps its shape, whatever it is: the migrations bring older ones up to date,
 * and add `is_favorite` and `meta` to `notes` on new databases too.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS notes (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    sync_id TEXT UNIQUE,
    title TEXT NOT NULL DEFAULT '',
    content TEXT NOT NULL DEFAULT '',
    tags TEXT DEFAULT '',
    category TEXT DEFAULT 'default',
    is_pinned INTEGER DEFAULT 0,
    is_deleted INTEGER DEFAULT 0,
    note_type TEXT DEFAULT 'markdown',
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    updated_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    deleted_at DATETIME
  );

  CREATE TABLE IF NOT EXISTS settings (
    key TEXT PRIMARY KEY,
    value TEXT NOT NULL,
    type TEXT DEFAULT 'string',
    description TEXT DEFAULT '',
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    updated_at DATETIME DEFAULT CURRENT_TIMESTAMP
  );

  CREATE TABLE IF NOT EXISTS categories (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    color TEXT DEFAULT '#1976d2',
    icon TEXT DEFAULT 'folder',
    sort_order INTEGER DEFAULT 0,
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    updated_at DATETIME DEFAULT CURRENT_TIMESTAMP
  );

  CREATE TABLE IF NOT EXISTS tags (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    color TEXT DEFAULT '#666666',
    usage_count INTEGER DEFAULT 0,
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    updated_at DATETIME DEFAULT CURRENT_TIMESTAMP
  );

  -- parent_todo_id holds the parent's sync_id for a subtask, an integer in rows of an earlier repeat model.
  CREATE TABLE IF NOT EXISTS todos (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    sync_id TEXT UNIQUE,
    content TEXT NOT NULL,
    description TEXT DEFAULT '',
    tags TEXT DEFAULT '',
    is_completed INTEGER DEFAULT 0,
    is_important INTEGER DEFAULT 0,
    is_urgent INTEGER DEFAULT 0,
    due_date DATETIME,
    end_date DATETIME,
    item_type TEXT DEFAULT 'todo',
    has_time INTEGER DEFAULT 0,
    focus_time_seconds INTEGER DEFAULT 0,
    repeat_type TEXT DEFAULT 'none',
    repeat_days TEXT DEFAULT '',
    repeat_interval INTEGER DEFAULT 1,
    next_due_date DATETIME,
    is_recurring INTEGER DEFAULT 0,
    parent_todo_id INTEGER,
    completions TEXT DEFAULT '[]',
    is_deleted INTEGER DEFAULT 0,
    deleted_at DATETIME,
    created_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    updated_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    completed_at DATETIME
  );

  -- What programs beside the user have written in the texts of a todo.
  CREATE TABLE IF NOT EXISTS program_texts (
    todo_id INTEGER NOT NULL REFERENCES todos(id) ON DELETE CASCADE,
    program TEXT NOT NULL,
    content TEXT NOT NULL,
    description TEXT NOT NULL,
    tags TEXT NOT NULL,
    PRIMARY KEY (todo_id, program)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS changes (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    entity_type TEXT NOT NULL,
    entity_id TEXT NOT NULL,
    operation TEXT NOT NULL,
    change_data TEXT,
    device_id TEXT,
    created_at DATETIME DEFAULT (strftime('%Y-%m-%d %H:%M:%f', 'now')),
    synced INTEGER DEFAULT 0,
    synced_at DATETIME
  );

  CREATE TABLE IF NOT EXISTS plugin_storage (
    plugin_id TEXT NOT NULL,
    key TEXT NOT NULL,
    value TEXT,
    updated_at DATETIME DEFAULT CURRENT_TIMESTAMP,
    PRIMARY KEY (plugin_id, key)
  );

  CREATE TABLE IF NOT EXISTS ai_conversations (
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL DEFAULT '',
    note_id TEXT,
    source TEXT DEFAULT 'general',
    messages TEXT NOT NULL DEFAULT '[]',
    created_at INTEGER,
    updated_at INTEGER
  );

  CREATE TABLE IF NOT EXISTS conversation_pictures (
    name TEXT NOT NULL,
    conversation_id TEXT NOT NULL REFERENCES ai_conversations(id) ON DELETE CASCADE,
    data BLOB NOT NULL,
    PRIMARY KEY (name, conversation_id)
  );
`;

export function createBaseTables(db: Database): void {
  db.exec(TABLES);
}
