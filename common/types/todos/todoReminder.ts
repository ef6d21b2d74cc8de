import type { TodoRecord } from './todo';

/** What the reminder window shows. */
export interface TodoReminder {
  readonly todo: TodoRecord;
  /** Todos that wait behind this one. */
  readonly remainingCount: number;
  readonly totalCount: number;
}

export type TodoReminderAction =
  { readonly type: 'complete' | 'open' | 'dismiss' } | { readonly type: 'snooze'; readonly minutes?: number };
