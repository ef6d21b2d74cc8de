import { EventEmitter } from 'node:events';
import { dueDay } from '../../../common/dueDay';
import type { TagUsage } from '../../../common/types/notes/tag';
import type { LocalDay } from '../../../common/types/stored';
import type {
  NewTodo,
  PrioritisedTodo,
  TodoBatchChange,
  TodoChanges,
  TodoColumns,
  TodoListOptions,
  TodoPriorityStats,
  TodoRecord,
  TodoStats,
  TodosByQuadrant,
  TodosExport,
} from '../../../common/types/todos/todo';
import { TodoDAO } from '../../dao/TodoDAO';
import { getShell } from '../../shell';
import { DueTodos } from '../reminders/DueTodos';
import type { NotificationService } from '../reminders/NotificationService';
import { TagService } from '../tags/TagService';
import { completeOn, isAhead, isOpen, isScheduled, isTick, toggleCompletion } from './completion';
import { expectParent } from './expectParent';
import { keepOthersTexts } from './mergeTexts';
import { toChangedColumns, toNewColumns } from './normalise';
import { ReadTodos } from './ReadTodos';
import { beginSchedule } from './schedule';
import { settleChange } from './settleChange';
import { settleCompletion, subtaskRenewer } from './subtaskTicks';
// biome-ignore lint/suspicious/noImportCycles: it registers its channels itself.
import { registerTodoChannels } from './todoChannels';
import { importTodos, type TodosImport, toExport } from './transfer';

interface TodoEvents {
  'todo-created': [todo: TodoRecord];
  'todo-updated': [todo: TodoRecord];
  'todo-deleted': [id: number];
  'todos-batch-updated': [changes: readonly TodoBatchChange[]];
  'todos-batch-deleted': [ids: readonly number[]];
  'todos-batch-completed': [ids: readonly number[]];
  'todos-imported': [result: TodosImport];
  'notification-clicked': [todo: TodoRecord];
}

/** For programs beside the user, which don't say what their changes replace. Their own methods go by what they have read. */
export type TodosForPrograms = Omit<TodoService, 'createTodo' | 'updateTodo' | 'toggleTodoComplete'>;

/**
 * The rules of todos. Everything is done when a method returns, and what goes wrong is thrown with a message for the
 * user. Only an import announces itself; otherwise whoever calls announces the change by the events above.
 */
export class TodoService extends EventEmitter<TodoEvents> {
  readonly readTodos: ReadTodos;
  private readonly dueTodos: DueTodos;
  private notificationService: NotificationService | null = null;

  constructor(
    private readonly todos = new TodoDAO(),
    private readonly tags = new TagService(),
    channels = getShell().channels,
  ) {
    super();
    this.readTodos = new ReadTodos(todos);
    this.dueTodos = new DueTodos(todos);
    registerTodoChannels(channels, this, tags);
  }

  createTodo(todo: NewTodo): TodoRecord {
    const created = this.todos.create(beginSchedule(toNewColumns(todo)));
    this.countTags({ added: created.tags });
    return created;
  }

  updateTodo(id: number, { base = {}, ...changes }: TodoChanges): TodoRecord {
    const before = this.find(id);
    const change = keepOthersTexts(toChangedColumns(changes), base, before);
    const columns = settleChange(this.todos, before, change);
    const updated = this.write(id, columns);
    if (columns.tags !== undefined) this.countTags({ removed: before.tags, added: columns.tags });
    return updated;
  }

  /** Programs name the parent themselves. To a window, one that has just gone to the trash must not cost the typed words. */
  createTodoFor(program: string, todo: NewTodo): TodoRecord {
    expectParent(this.todos, todo.parent_todo_id);
    const created = this.createTodo(todo);
    this.readTodos.noteCreated(program, created);
    return created;
  }

  updateTodoFor(program: string, id: number, changes: TodoChanges): TodoRecord {
    return this.readTodos.join(program, this.find(id), toChangedColumns(changes), (columns, isDone) => {
      const updated = this.updateTodo(id, columns);
      return isTick(updated, isDone) ? this.toggleTodoComplete(id) : updated;
    });
  }

  /** Who has read an open todo means "done", also when the user was quicker. With `isDone` it is told what is meant. */
  toggleTodoFor(program: string, id: number, isDone?: boolean): TodoRecord {
    const todo = this.find(id);
    const isWanted = this.readTodos.findWish(program, todo, isDone) !== undefined;
    const toggled = isWanted ? this.toggleTodoComplete(id) : todo;
    this.readTodos.see(program, toggled);
    return toggled;
  }

  /** Moves it to the trash. Subtasks stay as they are. */
  deleteTodo(id: number): boolean {
    const { tags } = this.find(id);
    const isDeleted = this.todos.delete(id);
    this.countTags({ removed: tags });
    return isDeleted;
  }

  /** Brings it back from the trash. One that isn't there stays as it is. */
  restoreTodo(id: number): TodoRecord {
    const live = this.todos.findById(id);
    if (live) return live;
    this.todos.restore(id);
    const restored = this.find(id);
    this.countTags({ added: restored.tags });
    return restored;
  }

  /**
   * A repeating todo moves on to its next day; before its day comes it stays as it is. Fails while a subtask is open
   * that should be done first.
   */
  toggleTodoComplete(id: number): TodoRecord {
    const todo = this.find(id);
    const columns = toggleCompletion(todo);
    if (!columns) return todo;
    return isOpen(todo) ? this.complete(todo, columns) : this.write(id, columns);
  }

  /** Nothing when it is done already, or gone. */
  completeTodo(id: number): TodoRecord | undefined {
    const todo = this.getTodoById(id);
    return todo && isOpen(todo) ? this.toggleTodoComplete(id) : undefined;
  }

  /**
   * For the answer to a reminder, which names the day that is done: tomorrow's comes before midnight, and yesterday's can stand
   * until today. Nothing once it has lost its reason.
   */
  completeRemindedTodo({ id, due_date }: TodoRecord): TodoRecord | undefined {
    const todo = this.findRemindedTodo(id) && this.find(id);
    const columns = todo && completeOn(todo, dueDay(due_date) ?? '');
    return columns ? this.complete(todo, columns) : undefined;
  }

  addFocusTime(id: number, seconds: number): TodoRecord {
    if (!Number.isFinite(seconds) || seconds <= 0) throw new Error('专注时长必须为正数');
    this.find(id);
    return orFail(this.todos.addFocusTime(id, seconds));
  }

  /** Stores the values unchanged and counts no tags. */
  batchUpdateTodos(changes: readonly TodoBatchChange[]): void {
    this.todos.batchUpdate(changes);
  }

  batchDeleteTodos(ids: readonly number[]): void {
    const tags = [...new Set(ids)].map((id) => this.todos.findById(id)?.tags ?? '');
    this.todos.batchDelete(ids);
    this.countTags({ removed: tags.join(',') });
  }

  /** Answers how many were completed. One that fails doesn't hold up the others, and `onFailure` hears of it. */
  batchCompleteTodos(
    ids: readonly number[],
    onFailure: (todo: TodoRecord | null, error: unknown) => void = () => {},
  ): number {
    let count = 0;
    for (const id of ids) {
      try {
        const todo = this.todos.findById(id);
        if (todo && isOpen(todo) && isAhead(todo)) throw new Error('下一周期未到，暂不可完成');
        if (this.completeTodo(id)) count++;
      } catch (error) {
        console.error('完成待办事项失败:', id, error);
        onFailure(this.todos.findById(id), error);
      }
    }
    return count;
  }

  importTodos(items: readonly NewTodo[]): TodosImport {
    const result = importTodos(items, (item) => this.createTodo(item));
    this.emit('todos-imported', result);
    return result;
  }

  exportTodos(options?: TodoListOptions): TodosExport {
    return toExport(this.getAllTodos(options));
  }

  getAllTodos(options: TodoListOptions = {}): TodoRecord[] {
    // Only `isOpen` knows whether a repeating todo is done.
    const all = this.todos.findAll({ ...options, includeCompleted: true });
    return options.includeCompleted === false ? all.filter(isOpen) : all;
  }

  getTodosByQuadrant(includeCompleted = false): TodosByQuadrant {
    const all = this.todos.findByQuadrant(true);
    if (includeCompleted) return all;
    return {
      urgent_important: all.urgent_important.filter(isOpen),
      not_urgent_important: all.not_urgent_important.filter(isOpen),
      urgent_not_important: all.urgent_not_important.filter(isOpen),
      not_urgent_not_important: all.not_urgent_not_important.filter(isOpen),
    };
  }

  getTodoById(id: number): TodoRecord | null {
    const todo = this.todos.findById(id);
    return todo && subtaskRenewer(this.todos)(todo);
  }

  getSubtasks(parentSyncId: string): TodoRecord[] {
    return this.todos.getSubtasks(parentSyncId).map(subtaskRenewer(this.todos));
  }

  getSubtasksForParents(parentSyncIds?: readonly string[]): TodoRecord[] {
    return this.todos.getSubtasksForParents(parentSyncIds).map(subtaskRenewer(this.todos));
  }

  getTodosByDate(day: LocalDay): TodoRecord[] {
    return this.todos.findByDate(day);
  }

  getTodosDueToday(): TodoRecord[] {
    return this.todos.findDueToday();
  }

  getOverdueTodos(): TodoRecord[] {
    return this.todos.findOverdue();
  }

  searchTodos(query: string): PrioritisedTodo[] {
    return this.todos.search(query);
  }

  getTodosByPriority(): PrioritisedTodo[] {
    return this.todos.findByPriority();
  }

  getTodosByDueDate(): PrioritisedTodo[] {
    return this.todos.findByDueDate();
  }

  getTodosByCreatedAt(): PrioritisedTodo[] {
    return this.todos.findByCreatedAt();
  }

  getTodoStats(): TodoStats {
    return this.todos.getStats();
  }

  getPriorityStats(): TodoPriorityStats {
    const parents = this.todos.findAll().filter(isScheduled);
    const ticked = this.todos
      .getSubtasksForParents(parents.map(({ sync_id }) => sync_id))
      .filter((subtask) => subtask.is_completed);
    const openAgain = ticked.map(subtaskRenewer(this.todos)).filter(isOpen);
    return this.todos.getPriorityStats(openAgain.map(({ id }) => id));
  }

  getTodoTagStats(): TagUsage[] {
    return this.todos.getTodoTagStats();
  }

  /** Those that carry the mark of an earlier form of repeating todos; by far not all that repeat. */
  getRecurringTodos(): TodoRecord[] {
    return this.todos.findRecurringTodos();
  }

  /** Once made the next one of a repeating todo. Now the todo itself moves on when it is completed. */
  handleRecurringTodo(_todo: TodoRecord): null {
    return null;
  }

  processRecurringTodos(): { readonly processedCount: number; readonly newTodos: readonly TodoRecord[] } {
    return { processedCount: 0, newTodos: [] };
  }

  /** From then on that service is told what is due whenever it asks. */
  setNotificationService(notificationService: NotificationService | null): void {
    this.notificationService = notificationService;
    notificationService?.on('check-due-todos', () => this.checkAndNotifyDueTodos());
    notificationService?.on('notification-clicked', (todo) => this.emit('notification-clicked', todo));
  }

  checkAndNotifyDueTodos(): void {
    try {
      // An empty list counts too: it tells that what was due is no longer.
      this.notificationService?.handleDueTodos(this.dueTodos.findToRemind());
    } catch (error) {
      console.error('检查到期待办事项时出错:', error);
    }
  }

  /** A todo that was reminded of, as it is now. Nothing once it is done, deleted or put off. */
  findRemindedTodo(id: number): TodoRecord | undefined {
    return this.dueTodos.findReminded(id);
  }

  triggerNotificationCheck(): void {
    this.checkAndNotifyDueTodos();
  }

  /** What is due at any time of today, overdue or due within the hour. */
  getDueTodosForNotification(): TodoRecord[] {
    return this.dueTodos.findDue();
  }

  getTodosDueSoon(minutesAhead?: number): TodoRecord[] {
    return this.dueTodos.findSoon(minutesAhead);
  }

  private find(id: number): TodoRecord {
    return orFail(this.getTodoById(id));
  }

  private complete(todo: TodoRecord, columns: TodoColumns): TodoRecord {
    return this.write(todo.id, settleCompletion(this.todos, todo, columns));
  }

  private write(id: number, columns: TodoColumns): TodoRecord {
    // The change itself may have moved it to the trash.
    const written = orFail(this.todos.update(id, columns) ?? this.todos.findByIdIncludeDeleted(id));
    return subtaskRenewer(this.todos)(written);
  }

  /** The todo is written already, so a tag that can't be counted must not fail it. The tag service logs that. */
  private countTags({
    removed = '',
    added = '',
  }: {
    readonly removed?: string;
    readonly added?: string;
  }): void {
    this.tags.decreaseTagsUsage(removed).catch(() => {});
    this.tags.updateTagsUsage(added).catch(() => {});
  }
}

function orFail(todo: TodoRecord | null): TodoRecord {
  if (!todo) throw new Error('待办事项不存在');
  return todo;
}
