import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';

/**
 * Refuses a parent that isn't there, and one that is the todo itself or stands below it: lists show subtasks only through
 * their parent, and so nobody would see the todo again.
 */
export function expectParent(
  todos: Pick<TodoDAO, 'findBySyncId'>,
  parentId: TodoRecord['parent_todo_id'] | undefined,
  todo?: TodoRecord,
): void {
  if (!parentId || String(parentId) === String(todo?.parent_todo_id)) return;
  const above = new Set<string>();
  for (let id = String(parentId); id && !above.has(id); ) {
    if (id === todo?.sync_id) throw new Error(REASONS[above.size === 0 ? 'self' : 'below']);
    const parent = todos.findBySyncId(id);
    if (!parent && above.size === 0) throw new Error(REASONS.missing);
    above.add(id);
    id = String(parent?.parent_todo_id ?? '');
  }
}

const REASONS = {
  self: '待办不能是自己的子任务',
  below: '上级待办不能是这个待办的子任务',
  missing: '上级待办不存在或已删除：parent_todo_id 须是上级待办的 sync_id',
} as const;
