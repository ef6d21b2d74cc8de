import type { Database } from 'better-sqlite3';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { prepareOnce } from '../prepareOnce';

export function findTodo(db: Database, id: number): TodoRecord | null {
  return prepareOnce<TodoRecord>(db, 'SELECT * FROM todos WHERE id = ?').get(id) ?? null;
}

export function findLiveTodo(db: Database, id: number): TodoRecord | null {
  return prepareOnce<TodoRecord>(db, 'SELECT * FROM todos WHERE id = ? AND is_deleted = 0').get(id) ?? null;
}

export function findTodoBySyncId(db: Database, syncId: string): TodoRecord | null {
  return prepareOnce<TodoRecord>(db, 'SELECT * FROM todos WHERE sync_id = ?').get(syncId) ?? null;
}

export function findLiveTodoBySyncId(db: Database, syncId: string): TodoRecord | null {
  return (
    prepareOnce<TodoRecord>(db, 'SELECT * FROM todos WHERE sync_id = ? AND is_deleted = 0').get(syncId) ??
    null
  );
}

/** Oldest first. */
export function getSubtasks(db: Database, parentSyncId: string): TodoRecord[] {
  return prepareOnce<TodoRecord>(
    db,
    'SELECT * FROM todos WHERE parent_todo_id = ? AND is_deleted = 0 ORDER BY created_at, id',
  ).all(parentSyncId);
}

/** The same for many todos at once, grouped by parent. Passes over what is no id. */
export function getSubtasksForParents(db: Database, parentSyncIds: readonly unknown[]): TodoRecord[] {
  const ids = parentSyncIds.filter((id) => typeof id === 'string' && id.trim() !== '');
  if (ids.length === 0) return [];
  return prepareOnce<TodoRecord>(
    db,
    // The "+" keeps SQLite from going through all live todos, by an index that hardly narrows them down.
    `SELECT * FROM todos WHERE parent_todo_id IN (SELECT value FROM json_each(?)) AND +is_deleted = 0
     ORDER BY parent_todo_id, created_at, id`,
  ).all(JSON.stringify(ids));
}
