import { differenceInCalendarDays, parseISO } from 'date-fns';
import { isDateAlone } from '../../../common/dueDay';
import type { DueDate, RepeatType, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';
import { readTime } from '../../utils/time/timeText';
import { listRounds, type ScheduledTodo } from './rounds';

/** Of what has a length in days. */
const DAYS: Readonly<Partial<Record<RepeatType, number>>> = { daily: 1, custom: 1, weekly: 7 };

/** Its due dates as they come while nobody completes it: the last ones that have come, and those ahead. */
export function* listDueDates(todo: ScheduledTodo): Generator<DueDate> {
  for (const due of listRounds(todo, skipMissed(todo))) yield inFormOf(todo.due_date, due);
}

/** Going through years of days would take longer than all the rest. Two whole rounds are left. */
function skipMissed({ due_date, repeat_type, repeat_interval }: ScheduledTodo): DueDate {
  const due = RepeatUtils.toLocalNaive(due_date);
  const round = (DAYS[repeat_type] ?? 0) * repeat_interval;
  const missed = round > 0 ? Math.floor(differenceInCalendarDays(new Date(), parseISO(due)) / round) : 0;
  return missed > 2 ? (RepeatUtils.calculateNextDueDate(due, 'daily', (missed - 2) * round) ?? due) : due;
}

/** A new repeat rule with its first day: "each Tuesday" begins on a Tuesday, and without a day it would never begin. */
export function beginSchedule<Columns extends TodoColumns>(columns: Columns, before?: TodoRecord): Columns {
  const { repeat_type = before?.repeat_type, repeat_days = before?.repeat_days } = columns;
  const { parent_todo_id = before?.parent_todo_id, due_date = before?.due_date } = columns;
  const isNew = repeat_type !== before?.repeat_type || repeat_days !== before?.repeat_days;
  // A subtask comes again with its todo.
  if (!isNew || !repeat_type || repeat_type === 'none' || typeof parent_todo_id === 'string') return columns;

  const given = findStart(due_date, columns, before);
  const first = repeat_type === 'weekly' ? findFirstWeekday(given, repeat_days) : given;
  return first === due_date ? columns : { ...columns, due_date: first };
}

/** The date of a todo that was done is the next one of its old rule, which would have the new one begin days too late. */
function findStart(dueDate: DueDate | null | undefined, columns: TodoColumns, before?: TodoRecord): DueDate {
  const today = RepeatUtils.todayKey();
  if (!dueDate || !before || dueDate !== before.due_date) return dueDate || today;
  const { repeat_type = before.repeat_type, repeat_days = before.repeat_days } = columns;
  const done = RepeatUtils.parseCompletions(before.completions);
  const local = RepeatUtils.toLocalNaive(dueDate);
  const isByDays = repeat_type === 'daily' || (repeat_type === 'weekly' && repeat_days !== '');
  const isOldRules = before.repeat_type !== 'none' && done.length > 0 && local.slice(0, 10) > today;
  if (!isByDays || !isOldRules) return dueDate;
  const start = today + local.slice(10);
  const next = done.includes(today) ? RepeatUtils.calculateNextDueDate(start, 'daily', 1) : start;
  return next ? inFormOf(dueDate, next) : dueDate;
}

/** None of the past, unless that is the given one. */
function findFirstWeekday(given: DueDate, repeatDays: string | undefined): DueDate {
  if (RepeatUtils.isOnChosenWeekday(given, repeatDays)) return given;
  const from = RepeatUtils.adjustOverdueDueDate(given);
  const isFirst = RepeatUtils.isOnChosenWeekday(from, repeatDays);
  const first = isFirst ? from : RepeatUtils.calculateNextDueDate(from, 'weekly', 1, repeatDays);
  return first ? inFormOf(given, first) : given;
}

/** A whole day stays one, and a time in UTC stays in UTC: read anew in another time zone, it is the same moment. */
function inFormOf(dueDate: DueDate, local: DueDate): DueDate {
  if (isDateAlone(dueDate)) return local.slice(0, 10);
  const isLocal = RepeatUtils.toLocalNaive(dueDate) === dueDate;
  return isLocal ? local : readTime(local).toISOString();
}
