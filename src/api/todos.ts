import type { NewTodo, TodoChanges, TodoListOptions } from '../../common/types/todos/todo';
import { invokeChannel } from './bridge';

export const fetchTodos = (options: TodoListOptions = {}) => invokeChannel('todo:getAll', options);
export const fetchTodosByQuadrant = (includeCompleted = false) =>
  invokeChannel('todo:getByQuadrant', includeCompleted);
export const fetchTodosByPriority = () => invokeChannel('todo:getByPriority');
export const fetchTodosByDueDate = () => invokeChannel('todo:getByDueDate');
export const fetchTodosByCreatedAt = () => invokeChannel('todo:getByCreatedAt');
export const fetchTodosDueToday = () => invokeChannel('todo:getDueToday');
export const fetchOverdueTodos = () => invokeChannel('todo:getOverdue');
export const fetchTodoStats = () => invokeChannel('todo:getStats');

export const createTodo = (todo: NewTodo) => invokeChannel('todo:create', todo);
export const updateTodo = (id: number, changes: TodoChanges) => invokeChannel('todo:update', id, changes);
export const deleteTodo = (id: number) => invokeChannel('todo:delete', id);
export const restoreTodo = (id: number) => invokeChannel('todo:restore', id);
export const toggleTodoComplete = (id: number) => invokeChannel('todo:toggleComplete', id);
export const addTodoFocusTime = (id: number, seconds: number) =>
  invokeChannel('todo:addFocusTime', id, seconds);

/** Parents are named by their `sync_id`. */
export const fetchSubtasks = (parentSyncId: string) => invokeChannel('todo:getSubtasks', parentSyncId);
/**
 * Asks for the subtasks of several parents in one call instead of one call for each.
 */
export const fetchSubtasksForParents = (parentSyncIds: readonly string[]) =>
  invokeChannel('todo:getSubtasksForParents', parentSyncIds);

/** Never fails: without suggestions one can still type. */
export async function getTodoTagSuggestions(query: string): Promise<readonly string[]> {
  // The await has to stay inside the try: a promise returned without it would reject past the
  // catch.
  try {
    return await invokeChannel('todo:getTagSuggestions', query);
  } catch (error) {
    console.error('获取标签建议失败:', error);
    return [];
  }
}
