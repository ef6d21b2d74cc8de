import { dueDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { isRepeatingTodo, parseCompletionDates } from '../../utils/todos/todoDates';

type TodoDayIndex = ReadonlyMap<LocalDay, readonly TodoRecord[]>;

/** Each todo under the day on which it is due and, if it repeats, under the days on which it was done. */
export function buildTodoDayIndex(todos: readonly TodoRecord[]): TodoDayIndex {
  const index = new Map<LocalDay, TodoRecord[]>();
  const add = (day: LocalDay, todo: TodoRecord) => {
    const ofDay = index.get(day);
    if (!ofDay) index.set(day, [todo]);
    else if (ofDay.at(-1) !== todo) ofDay.push(todo);
  };
  for (const todo of todos) {
    const due = dueDay(todo.due_date);
    if (due) add(due, todo);
    if (isRepeatingTodo(todo)) for (const day of parseCompletionDates(todo.completions)) add(day, todo);
  }
  return index;
}
