import { addDays, getDaysInMonth, parseISO, subDays } from 'date-fns';
import { isDateAlone, localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { DueDate, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';
import { markStoredTime } from '../../utils/time/storedTime';

const SHORTEST_MONTH = 28;

export type ScheduledTodo = TodoRecord & { readonly due_date: DueDate };

/** Where a todo is due again whose completion is taken back. */
export function moveBack(todo: ScheduledTodo, today: LocalDay): TodoColumns {
  const due = RepeatUtils.toLocalNaive(todo.due_date);
  const former = keepsDate(todo) && dueDayOf(todo) > today ? findRound(todo, due, -1) : null;
  return former && former.slice(0, 10) <= today
    ? moveToRound(todo, former)
    : { due_date: today + due.slice(10) };
}

/** Where it is due after the day on which it was done, and not before `earliest`. */
export function moveOn(todo: ScheduledTodo, done: LocalDay, earliest: LocalDay): TodoColumns {
  const first = keepsDate(todo) ? RepeatUtils.toLocalNaive(todo.due_date) : findNext(todo, done);
  if (!first) return {};
  for (const due of listRounds(todo, first)) {
    const day = due.slice(0, 10);
    if (day > done && day >= earliest) return moveToRound(todo, due);
  }
  return {};
}

/** An overdue todo moves on from the day on which it is done, or it would have to be completed once for each that was missed. */
function findNext(todo: ScheduledTodo, done: LocalDay): DueDate | null {
  const due = findMovedRound(todo) ?? todo.due_date;
  return findRound(todo, findWeekday(todo, due) ?? RepeatUtils.adjustOverdueDueDate(due, done));
}

/** "Every third Saturday" stays in its weeks. Counted from the day of a late tick, it would come on the very next Saturday. */
function findWeekday(todo: TodoRecord, due: DueDate): DueDate | null {
  const { completions, repeat_type, repeat_interval, repeat_days } = todo;
  if (repeat_type !== 'weekly' || repeat_interval <= 1 || !repeat_days) return null;
  const local = RepeatUtils.toLocalNaive(due);
  const day = local.slice(0, 10);
  if (RepeatUtils.isOnChosenWeekday(day, repeat_days)) return local;
  const round = guessRound(todo);
  const isPutOff = round < day && day < localDay(addDays(parseISO(round), 7));
  // What was never done tells less. From Friday to Monday, it was put off, too.
  const isSure = isPutOff && RepeatUtils.parseCompletions(completions).length > 0;
  return (isSure ? round : findNearest(day, repeat_days, [-1, 1, -2, 2, -3, -4])) + local.slice(10);
}

/** What was moved from its weekday to an earlier day must not come again on that weekday. */
function findMovedRound(todo: ScheduledTodo): DueDate | null {
  const { due_date, repeat_type, repeat_days } = todo;
  if (repeat_type !== 'weekly' || RepeatUtils.isOnChosenWeekday(due_date, repeat_days)) return null;
  // Otherwise it was put off, and the next weekday is another round.
  const isEarlier = guessRound(todo) > dueDayOf(todo) && !isJustPutOff(todo);
  return isEarlier ? RepeatUtils.calculateNextDueDate(due_date, 'weekly', 1, repeat_days) : null;
}

/** Whether it stands right behind a weekday on which it was not done. Where it had another rule before, the guess leads too far. */
function isJustPutOff(todo: ScheduledTodo): boolean {
  const due = dueDayOf(todo);
  const weekday = findNearest(due, todo.repeat_days);
  const days = RepeatUtils.parseCompletions(todo.completions);
  return weekday < due && !days.some((day) => day >= weekday);
}

/** The weekday on which a todo is due by its rule, which goes on from each day on which it was done: early, in time or late. */
function guessRound({ created_at, completions, repeat_interval, repeat_days }: TodoRecord): LocalDay {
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
    let next = after(round);
    while (round < next && next <= day) [round, next] = [next, after(next)];
    round = next;
  }
  return round;
}

/** The weekday to which another day belongs, where only that is known: one of the two next days, unless it came as late. */
function findNearest(other: LocalDay, repeatDays: string | null, distances = [-1, 1, -2, 2]): LocalDay {
  const days = distances.map((distance) => localDay(addDays(parseISO(other), distance)));
  return days.find((day) => RepeatUtils.isOnChosenWeekday(day, repeatDays)) ?? other;
}

/** The days of its rule from one of them on, in local time. */
export function* listRounds(todo: ScheduledTodo, first: DueDate): Generator<DueDate> {
  for (let due = first; ; ) {
    yield due;
    const next = findRound(todo, due);
    if (!next || next.slice(0, 10) <= due.slice(0, 10)) return;
    due = next;
  }
}

/** The next day of its rule, or that of so many rounds later. */
export function findRound(todo: ScheduledTodo, due: DueDate, rounds = 1): DueDate | null {
  const { repeat_type, repeat_interval, repeat_days } = todo;
  const next = RepeatUtils.calculateNextDueDate(due, repeat_type, rounds * repeat_interval, repeat_days);
  if (!next || !keepsDate(todo)) return next;
  const day = Math.min(findDayOfMonth(todo), getDaysInMonth(parseISO(next)));
  return next.slice(0, 8) + String(day).padStart(2, '0') + next.slice(10);
}

/** A birthday stays on its date, however late it is ticked. Daily and weekly todos go on from the day on which they are done. */
export function keepsDate({ repeat_type }: Pick<TodoRecord, 'repeat_type'>): boolean {
  return repeat_type === 'monthly' || repeat_type === 'yearly';
}

/** Moves it to another day of its rule. One of the 31st has to find back after a shorter month. */
export function moveToRound(todo: ScheduledTodo, due: DueDate): TodoColumns {
  const due_date = isDateAlone(todo.due_date) ? due.slice(0, 10) : due;
  if (!keepsDate(todo)) return { due_date };
  const day = findDayOfMonth(todo);
  return { due_date, repeat_days: day < SHORTEST_MONTH ? '' : String(day) };
}

function findDayOfMonth(todo: ScheduledTodo): number {
  const due = RepeatUtils.toLocalNaive(todo.due_date);
  const day = dayOfMonth(due);
  // The user may have moved it since, and then that day counts.
  const isLast = day === getDaysInMonth(parseISO(due));
  return isLast ? Math.max(day, Number(todo.repeat_days) || findDayBefore(todo)) : day;
}

/** Earlier versions noted no day of the month: there, that on which it was last done leads back. */
function findDayBefore({ due_date, repeat_type, repeat_interval, completions }: ScheduledTodo): number {
  const due = RepeatUtils.toLocalNaive(due_date).slice(0, 10);
  const days = RepeatUtils.parseCompletions(completions).filter((day) => day < due);
  const before = days.sort().at(-1) ?? '';
  const next = RepeatUtils.calculateNextDueDate(before, repeat_type, repeat_interval);
  return next?.startsWith(due) ? dayOfMonth(before) : 0;
}

function dayOfMonth(due: DueDate): number {
  return Number(due.slice(8, 10));
}

export function dueDayOf({ due_date }: ScheduledTodo): LocalDay {
  return RepeatUtils.toLocalNaive(due_date).slice(0, 10);
}
