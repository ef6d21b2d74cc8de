import type { TagUsage } from '../../common/types/notes/tag';
import type { StoredTime } from '../../common/types/stored';
import type {
  TodoBatchChange,
  TodoColumns,
  TodoPriorityStats,
  TodoRecord,
  TodoStats,
  TodoTexts,
} from '../../common/types/todos/todo';
import { ChangeLogDAO } from './ChangeLogDAO';
import { type DatabaseManager, getInstance } from './DatabaseManager';
import * as lookups from './todos/lookups';
import * as ownTexts from './todos/ownTexts';
import * as statistics from './todos/statistics';
import { TodoLists } from './todos/TodoLists';
import { TodoTrash } from './todos/TodoTrash';
import { TodoWriter, type WriteOptions } from './todos/TodoWriter';
import type { NewTodoColumns } from './todos/todoColumns';

export { DUE_ON_DAY_SQL, localDayRangeUTC, OVERDUE_SQL } from './todos/dueDates';

/** The todos of the database. Values are stored as they are given; flags are 0 or 1. */
export class TodoDAO extends TodoLists {
  private readonly writer: TodoWriter;
  private readonly trash: TodoTrash;

  /**
   * The default log is built on the manager given before it. A log passed in should use that same
   * manager, because a row and its log entry must succeed or fail together.
   */
  constructor(manager: DatabaseManager = getInstance(), changeLog = new ChangeLogDAO(manager)) {
    super(manager);
    this.writer = new TodoWriter(manager, changeLog);
    this.trash = new TodoTrash(manager, changeLog);
  }

  findById(id: number): TodoRecord | null {
    return lookups.findLiveTodo(this.getDB(), id);
  }

  /**
   * Needed after a soft delete, when findById answers null for the same id.
   */
  findByIdIncludeDeleted(id: number): TodoRecord | null {
    return lookups.findTodo(this.getDB(), id);
  }

  findBySyncId(syncId: string): TodoRecord | null {
    return lookups.findLiveTodoBySyncId(this.getDB(), syncId);
  }

  findBySyncIdIncludeDeleted(syncId: string): TodoRecord | null {
    return lookups.findTodoBySyncId(this.getDB(), syncId);
  }

  /**
   * Takes the parent's sync_id, which is what a subtask holds in parent_todo_id.
   */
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

  setCreationTime(id: number, time: StoredTime): void {
    this.writer.setCreationTime(id, time);
  }

  findOwnTexts(id: number, program: string): TodoTexts | undefined {
    return ownTexts.findOwnTexts(this.getDB(), id, program);
  }

  keepOwnTexts(id: number, program: string, texts: TodoTexts): void {
    ownTexts.keepOwnTexts(this.getDB(), id, program, texts);
  }

  /**
   * The new total is rounded to whole seconds. Amounts that are not above zero change nothing, and
   * no log entry is written.
   */
  addFocusTime(id: number, seconds: number): TodoRecord | null {
    return this.writer.addFocusTime(id, seconds);
  }

  /**
   * All or nothing: if one change fails, those before it are undone, with their log entries.
   */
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

  /**
   * Answers how many rows went; unknown ids are not counted.
   */
  batchHardDelete(ids: readonly number[]): number {
    return this.trash.batchHardDelete(ids);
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
