/*
 * Creates the base indexes that a database lacks, one statement per entry of the table below. The
 * indexed tables must exist by then, or the statement throws.
 */
import type { Database } from 'better-sqlite3';
import { hasColumn } from './columns';

export function createBaseIndexes(db: Database): void {
  const hasTitles = hasColumn(db, 'notes', 'title');
  for (const [name, columns] of Object.entries(INDEXES)) {
    // The earliest notes had no title. The migrations, which run later, add the column with its index.
    if (name === 'idx_notes_title' && !hasTitles) continue;
    // IF NOT EXISTS compares names alone. A changed definition under an old name would not reach
    // databases that already have that index.
    db.exec(`CREATE INDEX IF NOT EXISTS ${name} ON ${columns}`);
  }
}

/**
 * Each value is what follows ON, so it may end in a WHERE, as the partial index for tasks does.
 */
const INDEXES = {
  idx_notes_created_at: 'notes(created_at DESC)',
  idx_notes_updated_at: 'notes(updated_at DESC)',
  idx_notes_category: 'notes(category)',
  idx_notes_is_pinned: 'notes(is_pinned)',
  idx_notes_is_deleted: 'notes(is_deleted)',
  idx_notes_title: 'notes(title)',
  idx_notes_with_tasks: "notes(id) WHERE instr(content, 'app://todo/')",
  idx_settings_key: 'settings(key)',
  idx_todos_created_at: 'todos(created_at DESC)',
  idx_todos_due_date: 'todos(due_date)',
  idx_todos_is_completed: 'todos(is_completed)',
  idx_todos_is_important: 'todos(is_important)',
  idx_todos_is_urgent: 'todos(is_urgent)',
  idx_changes_entity: 'changes(entity_type, entity_id)',
  idx_changes_synced: 'changes(synced)',
  idx_changes_created_at: 'changes(created_at DESC)',
  idx_plugin_storage_plugin: 'plugin_storage(plugin_id)',
  idx_ai_conversations_updated_at: 'ai_conversations(updated_at DESC)',
  idx_ai_conversations_note_id: 'ai_conversations(note_id)',
};
