import { parseISO } from 'date-fns';
import type { TodoRecord } from '../../../common/types/todos/todo';

/** In milliseconds; a whole day is due from its midnight on. NaN without a due date. */
export function dueMoment({ due_date }: TodoRecord): number {
  return parseISO(due_date ?? '').getTime();
}
