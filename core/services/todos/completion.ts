import { parseISO } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';
import { markStoredTime } from '../../utils/time/storedTime';
import { dueDayOf, moveBack, moveOn, type ScheduledTodo } from './rounds';

/** Such a todo is done day by day, and its due date moves on. Any other one is done for good. */
export function isScheduled(todo: TodoRecord): todo is ScheduledTodo {
  return !!todo.due_date && !!todo.repeat_type && todo.repeat_type !== 'none';
}

/** A repeating todo that was done is open again on the next day. */
export function isOpen(todo: TodoRecord): boolean {
  if (isScheduled(todo)) return !RepeatUtils.isCompletedForToday(todo.completions, todo.repeat_type);
  return !todo.is_completed;
}

/** Its next day lies ahead. Today's may be done, or there was none. */
export function isAhead(todo: TodoRecord): boolean {
  return isScheduled(todo) && dueDayOf(todo) > RepeatUtils.todayKey();
}

/** Whether it takes a tick, or takes one back, to make a repeating todo done or open. */
export function isTick(todo: TodoRecord, isDone: boolean | undefined): boolean {
  return isDone !== undefined && isScheduled(todo) && isOpen(todo) === isDone;
}

/**
 * The change, and what follows from it: a todo that is done day by day from now on is no longer done for good. One that
 * was done today and is brought back from its next day is to be done once more. An older copy doesn't bring it back.
 */
export function keepDoneDayByDay(todo: TodoRecord, columns: TodoColumns): TodoColumns {
  const { due_date = todo.due_date, repeat_type = todo.repeat_type } = columns;
  const changed = { ...todo, due_date, repeat_type };
  if (!isScheduled(changed)) return columns;
  const isBroughtBack = isAhead(todo) && !isAhead(changed);
  const isOlderCopy = isBroughtBack && isWholeRecord(todo, columns) && wasDoneSince(dueDayOf(changed), todo);
  return {
    ...columns,
    ...(isOlderCopy && { due_date: todo.due_date }),
    ...(isBroughtBack && !isOlderCopy && reopen(todo, RepeatUtils.todayKey())),
    ...(todo.is_completed && keepCompletion(todo)),
    is_completed: 0,
  };
}

function wasDoneSince(day: LocalDay, { completions }: TodoRecord): boolean {
  return RepeatUtils.parseCompletions(completions).some((done) => done >= day);
}

/** Its subtasks were done then, too, and begin anew. */
function keepCompletion({ completions, completed_at }: TodoRecord): TodoColumns {
  const day = completed_at ? localDay(parseISO(markStoredTime(completed_at))) : '';
  const isOver = day !== '' && day < RepeatUtils.todayKey();
  return isOver ? { completions: JSON.stringify([...RepeatUtils.parseCompletions(completions), day]) } : {};
}

/** Programs send back all that they have read, perhaps before today's tick. The user's own changes hold nothing else. */
function isWholeRecord(todo: TodoRecord, columns: TodoColumns): boolean {
  return (['content', 'description', 'tags'] as const).some((name) => columns[name] === todo[name]);
}

/**
 * What changes when it was done on a given day: one of the past, or the next one just before midnight. Null when that is
 * known, or was no day of a repeating todo. What was missed since then doesn't have to be done day by day.
 */
export function completeOn(todo: TodoRecord, day: LocalDay): TodoColumns | null {
  const isKnown = RepeatUtils.parseCompletions(todo.completions).includes(day);
  return isKnown ? null : toggleCompletion(todo, day, RepeatUtils.todayKey());
}

/**
 * What changes when an open todo is completed or a done one reopened. Null while a repeating todo's day lies ahead. Its next
 * day comes after the one on which it was done, and not before `earliest`.
 */
export function toggleCompletion(
  todo: TodoRecord,
  today = RepeatUtils.todayKey(),
  earliest = today,
): TodoColumns | null {
  if (!isScheduled(todo)) return { is_completed: todo.is_completed ? 0 : 1 };

  const days = RepeatUtils.parseCompletions(todo.completions);
  if (days.includes(today)) return { ...reopen(todo, today), ...moveBack(todo, today) };
  if (dueDayOf(todo) > today) return null;
  return {
    completions: JSON.stringify(RepeatUtils.gcCompletions([...days, today])),
    ...moveOn(todo, today, earliest),
  };
}

function reopen({ completions }: TodoRecord, today: LocalDay): TodoColumns {
  const days = RepeatUtils.parseCompletions(completions);
  return { completions: JSON.stringify(days.filter((day) => day !== today)) };
}
