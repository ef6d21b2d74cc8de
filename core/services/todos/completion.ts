import { isDateAlone } from '../../../common/dueDay';
import type { DueDate, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';

type ScheduledTodo = TodoRecord & { readonly due_date: DueDate };

/** Such a todo is done day by day, and its due date moves on. Any other one is done for good. */
export function isScheduled(todo: TodoRecord): todo is ScheduledTodo {
  return !!todo.due_date && !!todo.repeat_type && todo.repeat_type !== 'none';
}

/** A repeating todo that was done is open again on the next day. */
export function isOpen(todo: TodoRecord): boolean {
  if (isScheduled(todo)) return !RepeatUtils.isCompletedForToday(todo.completions, todo.repeat_type);
  return !todo.is_completed;
}

/** The change, and what follows from it: a todo that is done day by day from now on is no longer done for good. */
export function keepDoneDayByDay(todo: TodoRecord, columns: TodoColumns): TodoColumns {
  const { due_date = todo.due_date, repeat_type = todo.repeat_type } = columns;
  return isScheduled({ ...todo, due_date, repeat_type }) ? { ...columns, is_completed: 0 } : columns;
}

/** What changes when an open todo is completed or a done one reopened. Null while a repeating todo's day lies ahead. */
export function toggleCompletion(todo: TodoRecord): TodoColumns | null {
  if (!isScheduled(todo)) return { is_completed: todo.is_completed ? 0 : 1 };

  const today = RepeatUtils.todayKey();
  const due = RepeatUtils.toLocalNaive(todo.due_date);
  const days = RepeatUtils.parseCompletions(todo.completions);
  if (days.includes(today)) {
    return {
      completions: JSON.stringify(days.filter((day) => day !== today)),
      due_date: today + due.slice(10),
    };
  }
  if (due.slice(0, 10) > today) return null;
  return {
    completions: JSON.stringify(RepeatUtils.gcCompletions([...days, today])),
    due_date: findNextDueDate(todo),
  };
}

/** An overdue todo moves on from today, or it would have to be completed once for each day that was missed. */
function findNextDueDate({ due_date, repeat_type, repeat_interval, repeat_days }: ScheduledTodo): DueDate {
  const from = RepeatUtils.adjustOverdueDueDate(due_date);
  const next = RepeatUtils.calculateNextDueDate(from, repeat_type, repeat_interval, repeat_days);
  if (!next) return due_date;
  return isDateAlone(due_date) ? next.slice(0, 10) : next;
}
