import type { TodoPriority } from '../../common/types/todo';

/** "normal" is what is urgent but not important. */
export function getPriorityFromFlags(isImportant: unknown, isUrgent: unknown): TodoPriority {
  if (isImportant) return isUrgent ? 'urgent' : 'important';
  return isUrgent ? 'normal' : 'low';
}
