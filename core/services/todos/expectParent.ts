import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';

/** Refuses what nobody would see again: lists show main todos, and what stands right below one of them. */
export function expectParent(
  todos: Pick<TodoDAO, 'findBySyncId' | 'getSubtasks'>,
  parentId: TodoRecord['parent_todo_id'] | undefined,
  todo?: TodoRecord,
): void {
  // Copies of the whole record name the one that it has, also where that has gone since.
  if (!parentId || String(parentId) === String(todo?.parent_todo_id)) return;
  if (parentId === todo?.sync_id) throw new Error(REASONS.self);
  const parent = todos.findBySyncId(String(parentId));
  if (!parent) throw new Error(REASONS.missing);
  // A number is of an earlier repeat model, and belongs to a main todo.
  if (parent.parent_todo_id && typeof parent.parent_todo_id === 'string') throw new Error(REASONS.subtask);
  if (todo && todos.getSubtasks(todo.sync_id).length > 0) throw new Error(REASONS.parent);
}

const REASONS = {
  self: '待办不能是自己的子任务',
  subtask: '上级待办本身是子任务，下面不能再有子任务：请把它们平铺在同一条待办下',
  parent: '这条待办有子任务，不能再放到别的待办下：子任务下面不能再有子任务',
  missing: '上级待办不存在或已删除：parent_todo_id 须是上级待办的 sync_id',
} as const;
