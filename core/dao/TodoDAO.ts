import type { Database } from 'better-sqlite3';
import type { TagUsage } from '../../common/types/notes/tag';
import type { LocalDay } from '../../common/types/stored';
import type {
  PrioritisedTodo,
  TodoBatchChange,
  TodoColumns,
  TodoListOptions,
  TodoPriorityStats,
  TodoRecord,
  TodoStats,
  TodosByQuadrant,
  TodoTexts,
} from '../../common/types/todos/todo';
import { ChangeLogDAO } from './ChangeLogDAO';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import * as dueLists from './todos/dueLists';
import * as lists from './todos/lists';
import * as lookups from './todos/lookups';
import * as ownTexts from './todos/ownTexts';
import * as statistics from './todos/statistics';
import { TodoTrash } from './todos/TodoTrash';
import { TodoWriter, type WriteOptions } from './todos/TodoWriter';
import type { NewTodoColumns } from './todos/todoColumns';

export { DUE_ON_DAY_SQL, localDayRangeUTC, OVERDUE_SQL } from './todos/dueDates';

/**
 * The todos of the database. Values are stored as they are given; flags are 0 or 1. Lists hold main todos: a subtask is
 * found through its parent.
 */
export class TodoDAO {
  private readonly writer: TodoWriter;
  private readonly trash: TodoTrash;

  constructor(
    private readonly manager: DatabaseManager = getInstance(),
    changeLog = new ChangeLogDAO(manager),
  ) {
    this.writer = new TodoWriter(manager, changeLog);
    this.trash = new TodoTrash(manager, changeLog);
  }

  /** For statements and transactions of the caller's own. */
  getDB(): Database {
    return this.manager.getDatabase();
  }

  /** All of the writes or none. */
  inTransaction<Result>(work: () => Result): Result {
    return this.manager.transaction(work)();
  }

  findById(id: number): TodoRecord | null {
    return lookups.findLiveTodo(this.getDB(), id);
  }

  findByIdIncludeDeleted(id: number): TodoRecord | null {
    return lookups.findTodo(this.getDB(), id);
  }

  findBySyncId(syncId: string): TodoRecord | null {
    return lookups.findLiveTodoBySyncId(this.getDB(), syncId);
  }

  findBySyncIdIncludeDeleted(syncId: string): TodoRecord | null {
    return lookups.findTodoBySyncId(this.getDB(), syncId);
  }

  getSubtasks(parentSyncId: string): TodoRecord[] {
    return lookups.getSubtasks(this.getDB(), parentSyncId);
  }

  /** Grouped by parent. */
  getSubtasksForParents(parentSyncIds: readonly string[] = []): TodoRecord[] {
    return lookups.getSubtasksForParents(this.getDB(), parentSyncIds);
  }

  /** With an id, it replaces the todo that has it. */
  create(fields: NewTodoColumns, options?: WriteOptions): TodoRecord {
    return this.writer.create(fields, options);
  }

  /** Answers the changed todo; null when there is none or it lies in the trash. */
  update(id: number, changes: TodoColumns, options?: WriteOptions): TodoRecord | null {
    return this.writer.update(id, changes, options);
  }

  findOwnTexts(id: number, program: string): TodoTexts | undefined {
    return ownTexts.findOwnTexts(this.getDB(), id, program);
  }

  keepOwnTexts(id: number, program: string, texts: TodoTexts): void {
    ownTexts.keepOwnTexts(this.getDB(), id, program, texts);
  }

  addFocusTime(id: number, seconds: number): TodoRecord | null {
    return this.writer.addFocusTime(id, seconds);
  }

  batchUpdate(changes: readonly TodoBatchChange[]): void {
    this.writer.batchUpdate(changes);
  }

  batchComplete(ids: readonly number[]): void {
    this.writer.batchComplete(ids);
  }

  softDelete(id: number, options?: WriteOptions): boolean {
    return this.trash.softDelete(id, options);
  }

  delete(id: number): boolean {
    return this.trash.softDelete(id);
  }

  restore(id: number, options?: WriteOptions): boolean {
    return this.trash.restore(id, options);
  }

  hardDelete(id: number): boolean {
    return this.trash.hardDelete(id);
  }

  /** Empties the trash of what was deleted longer ago. Answers how many todos went. */
  purgeOldDeleted(daysToKeep?: number): number {
    return this.trash.purgeOldDeleted(daysToKeep);
  }

  batchDelete(ids: readonly number[]): void {
    this.trash.batchDelete(ids);
  }

  batchRestore(ids: readonly number[]): void {
    this.trash.batchRestore(ids);
  }

  batchHardDelete(ids: readonly number[]): number {
    return this.trash.batchHardDelete(ids);
  }

  findAll(options?: TodoListOptions): TodoRecord[] {
    return lists.findAll(this.getDB(), options);
  }

  findByQuadrant(includeCompleted?: boolean): TodosByQuadrant {
    return lists.findByQuadrant(this.getDB(), includeCompleted);
  }

  findByPriority(): PrioritisedTodo[] {
    return lists.findByPriority(this.getDB());
  }

  findByDueDate(): PrioritisedTodo[] {
    return lists.findByDueDate(this.getDB());
  }

  findByCreatedAt(): PrioritisedTodo[] {
    return lists.findByCreatedAt(this.getDB());
  }

  search(query: string): PrioritisedTodo[] {
    return lists.search(this.getDB(), query);
  }

  findDeleted(options?: lists.PageOptions): lists.DeletedTodos {
    return lists.findDeleted(this.getDB(), options);
  }

  findRecurringTodos(): TodoRecord[] {
    return lists.findRecurringTodos(this.getDB());
  }

  findByDate(day: LocalDay): TodoRecord[] {
    return dueLists.findByDate(this.getDB(), day);
  }

  findDueToday(): TodoRecord[] {
    return dueLists.findDueToday(this.getDB());
  }

  findOverdue(): TodoRecord[] {
    return dueLists.findOverdue(this.getDB());
  }

  /** Open todos with a time of day, subtasks too. Takes ISO times in UTC; `until` is included. */
  findDueBetween(after: string, until: string): TodoRecord[] {
    return dueLists.findDueBetween(this.getDB(), after, until);
  }

  getStats(): TodoStats {
    return statistics.getStats(this.getDB());
  }

  getPriorityStats(openAgain?: readonly number[]): TodoPriorityStats {
    return statistics.getPriorityStats(this.getDB(), openAgain);
  }

  getTodoTagStats(): TagUsage[] {
    return statistics.getTodoTagStats(this.getDB());
  }
}
