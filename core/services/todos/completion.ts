import { addDays, parseISO, subDays } from 'date-fns';
import { isDateAlone, localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { DueDate, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';
import { markStoredTime } from '../../utils/time/storedTime';

export type ScheduledTodo = TodoRecord & { readonly due_date: DueDate };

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

/** The user has been told that the todo is due soon. Just before midnight it is done for the next day. */
export function completeAhead(todo: TodoRecord): TodoColumns | null {
  return toggleCompletion(todo, isScheduled(todo) && isAhead(todo) ? dueDayOf(todo) : undefined);
}

/** What changes when it was done on a day of the past. Null when that is known, or was no day of a repeating todo. */
export function completeOn(todo: TodoRecord, day: LocalDay): TodoColumns | null {
  const isKnown = RepeatUtils.parseCompletions(todo.completions).includes(day);
  return isKnown ? null : toggleCompletion(todo, day);
}

/** What changes when an open todo is completed or a done one reopened. Null while a repeating todo's day lies ahead. */
export function toggleCompletion(todo: TodoRecord, today = RepeatUtils.todayKey()): TodoColumns | null {
  if (!isScheduled(todo)) return { is_completed: todo.is_completed ? 0 : 1 };

  const due = RepeatUtils.toLocalNaive(todo.due_date);
  const days = RepeatUtils.parseCompletions(todo.completions);
  if (days.includes(today)) return { ...reopen(todo, today), due_date: today + due.slice(10) };
  if (due.slice(0, 10) > today) return null;
  return {
    completions: JSON.stringify(RepeatUtils.gcCompletions([...days, today])),
    due_date: findNextDueDate(todo, today),
  };
}

function reopen({ completions }: TodoRecord, today: LocalDay): TodoColumns {
  const days = RepeatUtils.parseCompletions(completions);
  return { completions: JSON.stringify(days.filter((day) => day !== today)) };
}

function dueDayOf({ due_date }: ScheduledTodo): LocalDay {
  return RepeatUtils.toLocalNaive(due_date).slice(0, 10);
}

/** An overdue todo moves on from today, or it would have to be completed once for each day that was missed. */
function findNextDueDate(todo: ScheduledTodo, today: LocalDay): DueDate {
  const { due_date, repeat_type, repeat_interval, repeat_days } = todo;
  const from = RepeatUtils.adjustOverdueDueDate(findMovedRound(todo) ?? due_date, today);
  const next = RepeatUtils.calculateNextDueDate(from, repeat_type, repeat_interval, repeat_days);
  if (!next) return due_date;
  const day = findDayAfterShortMonth(todo, from.slice(0, 10)) ?? next.slice(0, 10);
  return isDateAlone(due_date) ? day : day + next.slice(10);
}

/** What was moved from its weekday to an earlier day must not come again on that weekday. */
function findMovedRound(todo: ScheduledTodo): DueDate | undefined {
  if (todo.repeat_type !== 'weekly' || RepeatUtils.isOnChosenWeekday(todo.due_date, todo.repeat_days)) {
    return undefined;
  }
  const due = RepeatUtils.toLocalNaive(todo.due_date);
  const round = findRound(todo);
  // Otherwise it was put off, and the next weekday is another round.
  return round && round > due.slice(0, 10) ? round + due.slice(10) : undefined;
}

/** The weekday on which a todo is due by its rule, which goes on from each day on which it was done: early, in time or late. */
function findRound({ created_at, completions, repeat_interval, repeat_days }: TodoRecord): LocalDay {
  const after = (day: LocalDay, interval = repeat_interval) =>
    RepeatUtils.calculateNextDueDate(day, 'weekly', interval, repeat_days)?.slice(0, 10) ?? day;
  // What was never done began on the day on which it was made, or later.
  const made = parseISO(markStoredTime(created_at));
  const first = after(localDay(subDays(made, 1)), 1);
  const days = RepeatUtils.parseCompletions(completions).sort();
  const [earliest] = days;
  if (earliest === undefined) return first;

  const sure = days.findLastIndex((day) => RepeatUtils.isOnChosenWeekday(day, repeat_days));
  let round = days[sure] ?? (earliest >= localDay(made) ? first : findNearest(earliest, repeat_days));
  for (const day of days.slice(Math.max(sure, 0))) {
    if (day > round) round = day;
    round = after(round);
  }
  return round;
}

/** The weekday for which a todo was done, where only the day itself is known: one of the two next days, unless it was as late. */
function findNearest(done: LocalDay, repeatDays: string | null): LocalDay {
  const days = [-1, 1, -2, 2].map((distance) => localDay(addDays(parseISO(done), distance)));
  return days.find((day) => RepeatUtils.isOnChosenWeekday(day, repeatDays)) ?? done;
}

/** What is due on the 31st comes on the 28th in February. The day on which it was done before leads it back. */
function findDayAfterShortMonth(todo: ScheduledTodo, due: LocalDay): LocalDay | undefined {
  const { repeat_type, repeat_interval, completions } = todo;
  if (repeat_type !== 'monthly' && repeat_type !== 'yearly') return undefined;
  const before = RepeatUtils.parseCompletions(completions)
    .filter((day) => day < due)
    .sort()
    .at(-1);
  const findAfter = (rounds: number) =>
    RepeatUtils.calculateNextDueDate(before, repeat_type, rounds * repeat_interval)?.slice(0, 10);
  return findAfter(1) === due ? findAfter(2) : undefined;
}
