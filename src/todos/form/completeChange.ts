import type { LocalDay } from '../../../common/types/stored';
import type { TodoFormValues } from './todoFormValues';

/** A change of the form with what follows from it: neither a time nor a repeat rule stands without a date. */
export function completeChange(
  change: Partial<TodoFormValues>,
  { due_date }: TodoFormValues,
  today: LocalDay,
): Partial<TodoFormValues> {
  if (change.due_date === '') return { ...change, due_time: '' };
  if (change.due_time && !due_date) return { ...change, due_date: today };
  if (!change.repeat_type) return change;
  // The date is named even when it stays, because its error may have been about the rule.
  return { ...change, due_date: due_date || (change.repeat_type === 'none' ? '' : today) };
}
