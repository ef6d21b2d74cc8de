import { ask, listener } from '../bridgeMembers';
import type { ResultEnvelope } from '../types/result';
import type { TodoReminder, TodoReminderAction } from '../types/todos/todoReminder';

export const todoReminderMembers = {
  action: ask('window:todo-reminder-action')<(action: TodoReminderAction) => ResultEnvelope>(),
  onUpdate: listener('todo-reminder:update')<TodoReminder>(),
} as const;
