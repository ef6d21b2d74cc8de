import { ask, listener, request } from '../bridgeMembers';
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
  getAll: ask('todo:getAll')<(options?: TodoListOptions) => ResultEnvelope<readonly TodoRecord[]>>(),
  getByQuadrant: ask('todo:getByQuadrant')<(includeCompleted?: boolean) => ResultEnvelope<TodosByQuadrant>>(),
  getDueToday: ask('todo:getDueToday')<() => ResultEnvelope<readonly TodoRecord[]>>(),
  getByDate: ask('todo:getByDate')<(day: LocalDay) => ResultEnvelope<readonly TodoRecord[]>>(),
  getOverdue: ask('todo:getOverdue')<() => ResultEnvelope<readonly TodoRecord[]>>(),
  update: request('todo:update')<(id: number, changes: TodoChanges) => ResultEnvelope<TodoRecord>>(),
  /** A repeating todo moves on to its next day; before its day comes it stays as it is. */
  toggleComplete: request('todo:toggleComplete')<(id: number) => ResultEnvelope<TodoRecord>>(),
  delete: request('todo:delete')<(id: number) => AttemptAnswer<boolean>>(),
  /** Takes a deletion back. */
  restore: request('todo:restore')<(id: number) => ResultEnvelope<TodoRecord>>(),
  search: ask('todo:search')<(query: string) => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  getByPriority: ask('todo:getByPriority')<() => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  getByDueDate: ask('todo:getByDueDate')<() => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  getByCreatedAt: ask('todo:getByCreatedAt')<() => ResultEnvelope<readonly PrioritisedTodo[]>>(),
  batchUpdate: request('todo:batchUpdate')<(changes: readonly TodoBatchChange[]) => ResultEnvelope>(),
  batchDelete: request('todo:batchDelete')<(ids: readonly number[]) => ResultEnvelope>(),
  /** Answers how many were open. */
  batchComplete: request('todo:batchComplete')<(ids: readonly number[]) => ResultEnvelope<number>>(),
  getStats: ask('todo:getStats')<() => ResultEnvelope<TodoStats>>(),
  /** Counts open todos, subtasks included. */
  getPriorityStats: ask('todo:getPriorityStats')<() => ResultEnvelope<TodoPriorityStats>>(),
  getTodoTagStats: ask('todo:getTodoTagStats')<() => ResultEnvelope<readonly TagUsage[]>>(),
  getTagSuggestions: ask('todo:getTagSuggestions')<(input: string) => ResultEnvelope<readonly string[]>>(),
  /** The tags come in an envelope of their own inside the answer's. */
  searchTags:
    ask('todo:searchTags')<(query: string) => ResultEnvelope<ResultEnvelope<readonly TagRecord[]>>>(),
  onChanged: listener('todo:changed')<TodosChanged>(),
} as const;
