import { fieldsOf } from '../../../../common/isRecord';
import { REPEAT_TYPES, type TodoColumns, type TodoRecord } from '../../../../common/types/todos/todo';
import { findByGivenId } from '../../../utils/givenValues';
import { isTick, toggleCompletion } from '../../todos/completion';
import { toDueDate } from '../../todos/normalise';
import { beginSchedule } from '../../todos/schedule';
import { settleChange } from '../../todos/settleChange';
import { expectSubtasksDone, subtaskRenewer } from '../../todos/subtaskTicks';
import type { Caller, Fields, Scope } from './types';
import {
  givenBoolean,
  givenFlag,
  givenText,
  numberOf,
  oneOf,
  programOf,
  required,
  sortOrderOf,
} from './values';

export const todoDAOOf = ({ services }: Caller) => required(services.todoDAO, 'TodoDAO 服务不可用');

const NO_CONTENT = '待办内容不能为空';

export const todos: Scope = {
  unknownAction: '未知的待办 RPC 动作',
  actions: {
    list: {
      permission: 'todos:read',
      run: (options, caller) =>
        todoDAOOf(caller)
          .findAll({
            includeCompleted: givenBoolean(options.includeCompleted) ?? true,
            includeDeleted: givenBoolean(options.includeDeleted),
            sortBy: oneOf(options.sortBy, ['quadrant', 'due_date', 'created_at', 'updated_at']),
            sortOrder: sortOrderOf(options.sortOrder),
          })
          .map((todo) => giveTodo(todo, caller)),
    },
    findById: {
      permission: 'todos:read',
      run: ({ id }, caller) => {
        const todo = findByGivenId(todoDAOOf(caller), id);
        return todo && giveTodo(todo, caller);
      },
    },
    create: { permission: 'todos:write', run: create },
    update: { permission: 'todos:write', run: update },
    delete: {
      permission: 'todos:write',
      run: ({ id }, caller) => {
        const success = todoDAOOf(caller).softDelete(numberOf(id) ?? 0);
        caller.broadcast('todo:changed', undefined);
        return { success };
      },
    },
  },
};

function create(payload: Fields, caller: Caller) {
  const store = todoDAOOf(caller);
  console.log('[PluginManager] 收到创建待办请求', payload);
  const { content, ...others } = readNewTodo(payload);
  if (content === undefined) throw new Error(NO_CONTENT);
  console.log('[PluginManager] 映射后的todoData', { content, ...others });
  const todo = store.create(beginSchedule({ content, ...others }));
  console.log('[PluginManager] 创建后返回的todo', todo);
  caller.readTodos.noteCreated(programOf(caller), todo);
  caller.broadcast('todo:changed', undefined);
  return sanitizeTodo(todo, caller);
}

function update({ id: givenId, data }: Fields, caller: Caller) {
  const store = todoDAOOf(caller);
  const id = numberOf(givenId) ?? 0;
  const changes = readChanges(fieldsOf(data));
  const found = store.findById(id);
  if (!found) return sanitizeTodo(store.update(id, changes), caller);

  // Renewed before the comparison, so that a subtask whose parent has begun a new round counts as
  // open, just as sanitizeTodo shows it to the plugin.
  const todo = subtaskRenewer(store)(found);
  const updated = caller.readTodos.join(programOf(caller), todo, changes, (columns, isDone) => {
    const tick = isTick(todo, isDone) && toggleCompletion(todo);
    if (tick && isDone) expectSubtasksDone(store, todo);
    return store.update(id, settleChange(store, todo, { ...columns, ...tick }));
  });
  caller.broadcast('todo:changed', undefined);
  return sanitizeTodo(updated, caller);
}

/**
 * Fields that weren't sent stay undefined, which an update takes as no change. Content of ' '
 * throws while missing content passes, and a focus time of -1 throws while a missing one counts as
 * 0.
 */
function readNewTodo(data: Fields): TodoColumns {
  const content = givenText(data.content);
  if (content?.trim() === '') throw new Error(NO_CONTENT);
  const focus_time_seconds = numberOf(data.focus_time_seconds);
  if ((focus_time_seconds ?? 0) < 0) throw new Error('专注时长不能小于 0');
  return {
    content,
    description: givenText(data.description),
    tags: givenText(data.tags),
    is_completed: givenFlag(data.is_completed),
    is_important: givenFlag(data.is_important),
    is_urgent: givenFlag(data.is_urgent),
    due_date: dateOrNull(data.due_date),
    focus_time_seconds,
    repeat_type: oneOf(data.repeat_type, REPEAT_TYPES),
    repeat_interval: numberOf(data.repeat_interval),
    repeat_days: givenText(data.repeat_days),
  };
}

/**
 * Adds the columns that only an update can set. In a create request a parent_todo_id, for example,
 * is dropped without an error.
 */
function readChanges(data: Fields): TodoColumns {
  return {
    ...readNewTodo(data),
    end_date: dateOrNull(data.end_date),
    item_type: oneOf(data.item_type, ['todo', 'event']),
    has_time: givenFlag(data.has_time),
    next_due_date: dateOrNull(data.next_due_date),
    is_recurring: givenFlag(data.is_recurring),
    parent_todo_id: textOrNull(data.parent_todo_id),
    completions: givenText(data.completions),
    completed_at: dateOrNull(data.completed_at),
    is_deleted: givenFlag(data.is_deleted),
  };
}

/** What is no date would be stored as none, and take away the one that the todo has. */
function dateOrNull(value: unknown): string | null | undefined {
  const date = textOrNull(value);
  // Called only for the error it throws: '明天' is refused, while '2030-01-01' is returned just as
  // it was sent.
  toDueDate(date);
  return date;
}

/** For what can be taken away. */
function textOrNull(value: unknown): string | null | undefined {
  // A Date becomes ISO text. Both null and '' mean that the value is to be taken away, which
  // differs from undefined, a field that wasn't sent.
  if (value instanceof Date) return value.toISOString();
  return value === null || value === '' ? null : givenText(value);
}

/** For one that the plugin has asked for. The answer to a write tells it nothing that it goes on from. */
function giveTodo(todo: TodoRecord, caller: Caller) {
  const program = programOf(caller);
  // Remembers no more than the plugin is shown. Without the full permission it never saw the due
  // date, for example, so it can't be held to know it.
  if (caller.plugin.state.permissions['todos:read:full']) caller.readTodos.remember(program, [todo]);
  else caller.readTodos.rememberOutline(program, todo);
  return sanitizeTodo(todo, caller);
}

function sanitizeTodo(stored: TodoRecord | null, caller: Caller) {
  if (!stored) return null;
  const { plugin } = caller;
  const todo = subtaskRenewer(todoDAOOf(caller))(stored);
  // Flags stored as 0 or 1 become booleans here, and missing content becomes ''. Other columns
  // reach the plugin only if they are named here or below.
  const outline = {
    id: todo.id,
    content: todo.content || '',
    is_completed: Boolean(todo.is_completed),
    focus_time_seconds: todo.focus_time_seconds || 0,
    updated_at: todo.updated_at,
    created_at: todo.created_at,
  };
  if (!plugin.state.permissions['todos:read:full']) return outline;
  return {
    ...outline,
    description: todo.description || '',
    due_date: todo.due_date,
    tags: todo.tags,
    completed_at: todo.completed_at,
    is_important: Boolean(todo.is_important),
    is_urgent: Boolean(todo.is_urgent),
    deleted: todo.is_deleted,
  };
}
