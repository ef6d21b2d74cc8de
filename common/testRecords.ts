import type { NoteRecord } from './types/notes/note';
import type { TodoRecord } from './types/todos/todo';

const TIME = '2025-03-01 08:00:00';

/** Records for tests, as the core sends them. */
export function noteRecord(fields: Partial<NoteRecord> & Pick<NoteRecord, 'id'>): NoteRecord {
  // The given fields are spread last and so win: id 7 alone yields sync_id "note-7", while a
  // sync_id passed along replaces it.
  return {
    sync_id: `note-${fields.id}`,
    title: '',
    content: '',
    tags: '',
    category: 'default',
    is_pinned: 0,
    is_favorite: 0,
    is_deleted: 0,
    note_type: 'markdown',
    created_at: TIME,
    updated_at: TIME,
    deleted_at: null,
    meta: null,
    ...fields,
  };
}

export function todoRecord(fields: Partial<TodoRecord> & Pick<TodoRecord, 'id'>): TodoRecord {
  return {
    sync_id: '',
    content: '',
    description: '',
    tags: '',
    is_completed: 0,
    is_important: 0,
    is_urgent: 0,
    due_date: null,
    end_date: null,
    item_type: 'todo',
    has_time: 0,
    focus_time_seconds: 0,
    repeat_type: 'none',
    repeat_days: '',
    repeat_interval: 1,
    next_due_date: null,
    is_recurring: 0,
    parent_todo_id: null,
    completions: '[]',
    is_deleted: 0,
    deleted_at: null,
    created_at: TIME,
    updated_at: TIME,
    completed_at: null,
    ...fields,
  };
}
