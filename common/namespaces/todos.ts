import { listener, request } from '../bridgeMembers';
import type { TagRecord, TagUsage } from '../types/notes/tag';
import type { AttemptAnswer, ResultEnvelope } from '../types/result';
import type { LocalDay } from '../types/stored';
import type {
  NewTodo,
  PrioritisedTodo,
  TodoBatchChange,
  TodoChanges,
  TodoListOptions,
  TodoPriorityStats,
  TodoRecord,
  TodoStats,
  TodosByQuadrant,
  TodosChanged,
} from '../types/todos/todo';

/** Lists leave out subtasks and, unless they are asked for, deleted todos. */
export const todosMembers = {
  create: request('todo:create')<(todo: NewTodo) => ResultEnvelope<TodoRecord>>(),
  getAll: request('todo:getAll')<(options?: TodoListOptions) => ResultEnvelope<readonly TodoRecord[]>>(),
  getByQuadrant:
    request('todo:getByQuadrant')<(includeCompleted?: boolean) => ResultEnvelope<TodosByQuadrant>>(),
  getDueToday: request('todo:getDueToday')<() => ResultEnvelope<readonly TodoRecord[]>>(),
  getByDate: request('todo:getByDate')<(day: LocalDay) => ResultEnvelope<readonly TodoRecord[]>>(),
  getOverdue: request('todo:getOverdue')<() => ResultEnvelope<readonly TodoRecord[]>>(),
  update: request('todo:update')<(id: number, changes: TodoChanges) => ResultEnvelope<TodoRecord>>(),
  /** A repeating todo moves on to its next day; before its day comes it stays as it is. */
  toggleComplete: request('todo:toggleComplete')<(id: number) => ResultEnvelope<TodoRecord>>(),
  delete: request('todo:delete')<(id: number) => AttemptAnswer<boolean>>(),
  /** Takes a deletion back. */
  restore: request('todo:restore')<(id: number) => ResultEnvelope<TodoRecord>>(),
  search: request('todo:search')<(query: string) => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  getByPriority: request('todo:getByPriority')<() => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  getByDueDate: request('todo:getByDueDate')<() => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  getByCreatedAt: request('todo:getByCreatedAt')<() => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  batchUpdate: request('todo:batchUpdate')<(changes: readonly TodoBatchChange[]) => ResultEnvelope>(),
  batchDelete: request('todo:batchDelete')<(ids: readonly number[]) => ResultEnvelope>(),
  /** Answers how many were open. */
  batchComplete: request('todo:batchComplete')<(ids: readonly number[]) => ResultEnvelope<number>>(),
  getStats: request('todo:getStats')<() => ResultEnvelope<TodoStats>>(),
  /** Counts open todos, subtasks included. */
  getPriorityStats: request('todo:getPriorityStats')<() => ResultEnvelope<TodoPriorityStats>>(),
  getTodoTagStats: request('todo:getTodoTagStats')<() => ResultEnvelope<readonly TagUsage[]>>(),
  getTagSuggestions:
    request('todo:getTagSuggestions')<(input: string) => ResultEnvelope<readonly string[]>>(),
  /** The tags come in an envelope of their own inside the answer's. */
  searchTags:
    request('todo:searchTags')<(query: string) => ResultEnvelope<ResultEnvelope<readonly TagRecord[]>>>(),
  onChanged: listener('todo:changed')<TodosChanged>(),
} as const;
