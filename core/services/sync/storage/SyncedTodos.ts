import { isDeepStrictEqual } from 'node:util';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { readWriteMark } from '../../../dao/readWriteMark';
import type { SyncDAO } from '../../../dao/SyncDAO';
import type { TodoDAO } from '../../../dao/TodoDAO';
import { RepeatUtils } from '../../../utils/repeatUtils';
import { type ListedTodo, type TodoItem, withoutRowId } from '../records';
import { textOf } from './AgreedTodos';
import { joinListed } from './joinTodos';
import { parseTimestamp, toSQLiteDateTime } from './times';
import { normalizeTodo, toTodoColumns } from './todoForms';

type TodosById = ReadonlyMap<string, TodoItem>;

/**
 * The todos in the form that devices exchange. What both sides have changed is joined as far as it is known what they had in
 * common. Otherwise the later version of a todo counts.
 */
export class SyncedTodos {
  private known?: { readonly mark: string; readonly todos: TodosById };

  constructor(
    private readonly todoDAO: TodoDAO,
    private readonly syncDAO: SyncDAO,
  ) {}

  getAll(includeDeleted: boolean): TodosById {
    const todos = this.read();
    return includeDeleted ? todos : new Map([...todos].filter(([, todo]) => !todo.is_deleted));
  }

  /** Those that were written since, as they were. */
  findChanged(before: TodosById): Map<string, string> {
    const stored = this.read();
    if (stored === before) return new Map();
    const changed = [...before].filter(([id, todo]) => !isDeepStrictEqual(todo, stored.get(id)));
    return new Map(changed.map(([id, todo]) => [id, textOf(withoutRowId(todo))]));
  }

  /** `agreed` holds what both sides had in common, by id. */
  apply(todos: readonly ListedTodo[], agreed: ReadonlyMap<string, string>, seenUntil: number): void {
    const stored = this.read();
    for (const todo of todos) {
      const own = stored.get(todo.id);
      const joined = joinListed(agreed.get(todo.id), own, todo);
      if (!joined) this.upsert(todo, true, seenUntil);
      else if (own?.db_id !== undefined && joined !== own) this.write(own.db_id, joined);
    }
  }

  /**
   * Of a todo that each device has made itself, of the same item in a calendar. No other write changes this time, and a device
   * with another one would go on sending its own.
   */
  takeCreationTimes(listed: readonly ListedTodo[]): void {
    const stored = this.read();
    for (const { id, created_at } of listed) {
      const own = stored.get(id);
      const time = created_at ? toSQLiteDateTime(created_at) : null;
      if (own?.db_id === undefined || !time || time === toSQLiteDateTime(own.created_at)) continue;
      this.todoDAO.setCreationTime(own.db_id, time);
    }
  }

  upsert(todo: ListedTodo, skipChangeLog: boolean, seenUntil: number): void {
    const row = this.todoDAO.findBySyncIdIncludeDeleted(todo.id);
    if (todo.is_deleted === 1) {
      if (!row || lead(todo, row) < (row.is_deleted ? 1 : 0)) return;
      // It can be taken out again, with all that was done on other devices. Some tell only of the deletion.
      if (todo.content) this.update(row, todo, skipChangeLog, seenUntil);
      this.trash(row.id, todo);
    } else if (!row) {
      const created_at = toSQLiteDateTime(todo.created_at) ?? undefined;
      this.todoDAO.create({ ...toTodoColumns(todo), sync_id: todo.id, created_at }, { skipChangeLog });
    } else if (!row.is_deleted || lead(todo, row) > 0) {
      this.update(row, todo, skipChangeLog, seenUntil);
    }
  }

  /** Most passes come while nothing was written, and get the very same list again. */
  private read(): TodosById {
    const connection = this.syncDAO.getDB();
    const mark = readWriteMark(connection);
    if (this.known?.mark === mark) return this.known.todos;
    const todos = new Map(
      this.syncDAO
        .listTodos()
        .map(normalizeTodo)
        .map((todo) => [todo.id, todo]),
    );
    // A rollback would change the todos and not the mark.
    if (!connection.inTransaction) this.known = { mark, todos };
    return todos;
  }

  private write(id: number, todo: TodoItem): void {
    this.todoDAO.update(id, toTodoColumns(todo), { skipChangeLog: true });
    if (todo.is_deleted) this.trash(id, todo);
  }

  /** Stamped "now", the deletion would look like a change of this device and be sent back. */
  private trash(id: number, { deleted_at, updated_at }: ListedTodo): void {
    const [deletedAt, updatedAt] = [deleted_at, updated_at].map((time) => toSQLiteDateTime(time || null));
    this.syncDAO.trashTodo(id, deletedAt ?? null, updatedAt ?? null);
  }

  /** A day on which a repeating todo was done stays done, unless the later version has reopened it. */
  private update(row: TodoRecord, todo: ListedTodo, skipChangeLog: boolean, seenUntil: number): void {
    const columns = toTodoColumns(todo);
    const newer = lead(todo, row) >= 0 ? columns : null;
    const repeats = Boolean(row.repeat_type) && row.repeat_type !== 'none';
    const isSuccessor = lead(todo, row) > 0 && parseTimestamp(row.updated_at) <= seenUntil;
    const united =
      repeats && !isSuccessor ? { completions: unite(row.completions, columns.completions) } : null;
    if (newer || united) this.todoDAO.update(row.id, { ...newer, ...united }, { skipChangeLog });
  }
}

/** By how much the other device's version is later. */
function lead(todo: ListedTodo, row: TodoRecord): number {
  return parseTimestamp(todo.updated_at) - parseTimestamp(row.updated_at);
}

function unite(first: string, second: string): string {
  const { parseCompletions, mergeCompletions } = RepeatUtils;
  return JSON.stringify(mergeCompletions(parseCompletions(first), parseCompletions(second)));
}
