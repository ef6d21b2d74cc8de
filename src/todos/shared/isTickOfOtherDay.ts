import { isToday } from 'date-fns';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { isRepeatingTodo, isTodoDoneOnDay } from '../../utils/todos/todoDates';

/** A repeating todo stands as done on each day on which it was. A click on such a tick would go to today's. */
export function isTickOfOtherDay(todo: TodoRecord, day: Date): boolean {
  return !isToday(day) && isRepeatingTodo(todo) && isTodoDoneOnDay(todo, day);
}
