/*
 * Turns two flags into one of four priorities and gives each its colour. Flags count by
 * truthiness, so 1 and true are alike.
 */
import type { TodoPriority } from '../../../common/types/todos/todo';

export const PRIORITY_COLORS: Readonly<Record<TodoPriority, string>> = {
  urgent: '#f44336',
  important: '#ff9800',
  normal: '#2196f3',
  low: '#9e9e9e',
};

/** "normal" is what is urgent but not important. */
export function getPriorityFromFlags(isImportant: unknown, isUrgent: unknown): TodoPriority {
  if (isImportant) return isUrgent ? 'urgent' : 'important';
  return isUrgent ? 'normal' : 'low';
}
