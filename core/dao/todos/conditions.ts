/** A subtask names its parent by `sync_id`, a UUID. A number there comes from an earlier form of repeating todos. */
export const IS_MAIN = `(parent_todo_id IS NULL OR parent_todo_id NOT LIKE '%-%-%-%-%')`;

export const IS_LIVE_MAIN = `is_deleted = 0 AND ${IS_MAIN}`;
