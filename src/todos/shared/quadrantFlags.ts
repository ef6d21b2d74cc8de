import type { TodoChanges, TodoPriority, TodoQuadrant } from '../../../common/types/todos/todo';
import { getPriorityFromFlags } from '../../utils/todos/todoPriority';

export interface QuadrantFlags {
  readonly isImportant: boolean;
  readonly isUrgent: boolean;
}

export const QUADRANT_FLAGS: Readonly<Record<TodoQuadrant, QuadrantFlags>> = {
  urgent_important: { isImportant: true, isUrgent: true },
  not_urgent_important: { isImportant: true, isUrgent: false },
  urgent_not_important: { isImportant: false, isUrgent: true },
  not_urgent_not_important: { isImportant: false, isUrgent: false },
};

/** What moves a todo into a quadrant. Nothing else goes with it, so the core stamps the change with the present time. */
export function quadrantChanges({
  isImportant,
  isUrgent,
}: QuadrantFlags): TodoChanges & { readonly priority: TodoPriority } {
  return {
    is_important: isImportant,
    is_urgent: isUrgent,
    priority: getPriorityFromFlags(isImportant, isUrgent),
  };
}
