import { EventEmitter } from 'node:events';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { dueMoment } from './dueMoment';
import { formatDateTime, formatNotificationBody } from './reminderText';

interface NotificationEvents {
  /** Asks for the todos that are due; `handleDueTodos` takes the answer. */
  'check-due-todos': [];
  /** The user wants to see the todo of a reminder. */
  'notification-clicked': [todo: TodoRecord];
}

interface ReminderStatus {
  readonly isEnabled: boolean;
  readonly isRunning: boolean;
  readonly checkInterval: number;
  readonly notifiedCount: number;
}

/** The window manager, as far as reminders need it. It shows one after the other. */
interface ReminderWindow {
  showTodoReminder(todo: TodoRecord): Promise<unknown>;
}

const SNOOZE_MINUTES = 10;

/**
 * Reminds of each todo once while it stays due, and of a repeating one on each of its days. What was reminded of and
 * what was put off lasts as long as the program runs.
 */
export class NotificationService extends EventEmitter<NotificationEvents> {
  readonly formatNotificationBody = formatNotificationBody;
  readonly formatDateTime = formatDateTime;

  private isEnabled = true;
  private checkInterval = 60_000;
  private timer: NodeJS.Timeout | null = null;
  private windowManager: ReminderWindow | null = null;
  /** Todos that became due before there was a window manager. */
  private pending: readonly TodoRecord[] = [];
  /** By todo id, the todo as it was reminded of. */
  private readonly notified = new Map<number, TodoRecord>();
  /** By todo id, the moment until which it rests. */
  private readonly snoozed = new Map<number, number>();

  /** Checks at once, then again and again. */
  start(): void {
    this.stop();
    console.log('启动通知服务，检查间隔:', this.checkInterval, 'ms');
    this.checkDueTodos();
    this.timer = setInterval(() => this.checkDueTodos(), this.checkInterval);
  }

  stop(): void {
    if (!this.timer) return;
    clearInterval(this.timer);
    this.timer = null;
    console.log('通知服务已停止');
  }

  setCheckInterval(milliseconds: number): void {
    this.checkInterval = milliseconds;
    if (this.timer) this.start();
  }

  setEnabled(isEnabled: boolean): void {
    this.isEnabled = isEnabled;
    if (!isEnabled) this.stop();
    else if (!this.timer) this.start();
  }

  /** The todos that waited for it are shown now. */
  setWindowManager(windowManager: ReminderWindow | null): void {
    this.windowManager = windowManager;
    if (!windowManager) return;
    const waiting = this.pending;
    this.pending = [];
    for (const todo of waiting) this.showTodoNotification(todo);
  }

  checkDueTodos(): void {
    if (!this.isEnabled) {
      console.log('通知服务未启用，跳过检查');
      return;
    }
    console.log('检查到期的待办事项...');
    console.log('[NotificationService] 当前时间:', new Date().toISOString());
    this.emit('check-due-todos');
  }

  /** Takes all todos that are due now. */
  handleDueTodos(todos: readonly TodoRecord[]): void {
    if (!this.isEnabled || !Array.isArray(todos)) return;
    for (const todo of todos) {
      if (this.isResting(todo) || !this.isNews(todo)) continue;
      this.showTodoNotification(todo);
      this.notified.set(todo.id, todo);
    }
    this.cleanupNotifiedTodos(todos);
  }

  private isResting({ id }: TodoRecord): boolean {
    return (this.snoozed.get(id) ?? 0) > Date.now();
  }

  /**
   * A repeating todo can come due again before a check finds it gone. Both moments are read anew: in another time zone the
   * same day begins later.
   */
  private isNews(todo: TodoRecord): boolean {
    const reminded = this.notified.get(todo.id);
    return !reminded || dueMoment(todo) > dueMoment(reminded);
  }

  /** Forgets those that are no longer due, so that they are reminded of when they are due again. */
  cleanupNotifiedTodos(dueTodos: readonly TodoRecord[]): void {
    const due = new Set(dueTodos.map((todo) => todo.id));
    for (const id of this.notified.keys()) if (!due.has(id)) this.notified.delete(id);
  }

  showTodoNotification(todo: TodoRecord): void {
    if (!this.isEnabled) {
      console.log('通知功能未启用，跳过通知显示');
    } else if (this.windowManager) {
      void this.show(this.windowManager, todo);
    } else if (!this.pending.some(({ id }) => id === todo.id)) {
      this.pending = [...this.pending, todo];
    }
  }

  private async show(windowManager: ReminderWindow, todo: TodoRecord): Promise<void> {
    try {
      await windowManager.showTodoReminder(todo);
    } catch (error) {
      console.error('显示待办提醒窗口时出错:', error);
    }
  }

  /** Reminds of the todo again after that time if it is still due then. */
  snoozeTodo(todoId: number, minutes: unknown = SNOOZE_MINUTES): void {
    const period = Math.max(1, Number(minutes) || SNOOZE_MINUTES);
    this.notified.delete(todoId);
    this.snoozed.set(todoId, Date.now() + period * 60_000);
    console.log('待办', todoId, '已延后提醒', period, '分钟');
  }

  resetNotificationHistory(): void {
    this.notified.clear();
    this.snoozed.clear();
    console.log('通知记录已重置');
  }

  getStatus(): ReminderStatus {
    return {
      isEnabled: this.isEnabled,
      isRunning: this.timer !== null,
      checkInterval: this.checkInterval,
      notifiedCount: this.notified.size,
    };
  }
}
