import { isDeepStrictEqual } from 'node:util';
import { localDay } from '../../../../common/dueDay';
import type { LocalDay } from '../../../../common/types/stored';
import { moveEnd } from '../../../dao/todos/settleDates';
import { joinFields } from '../../../utils/joining/joinFields';
import { addUp } from '../../../utils/joining/joinWords';
import type { States } from '../../../utils/joining/states';
import { RepeatUtils } from '../../../utils/repeatUtils';
import { isScheduled, toggleCompletion } from '../../todos/completion';
import { TEXT_JOINS, TEXT_NAMES } from '../../todos/mergeTexts';
import { keepsDate } from '../../todos/rounds';
import type { ListedTodo, TodoItem } from '../records';
import { textOf } from './AgreedTodos';
import { normalizeTodo, toTodoRow } from './todoForms';

type JoinedStates = States<TodoItem> & { readonly base: TodoItem };

/**
 * Joins a todo of the server's list with this device's one. Nothing where only the times can tell: nobody knows what both had
 * in common, or the server's is older than that. Another device has written over it then, or the server was put back.
 */
export function joinListed(
  agreed: string | undefined,
  own: TodoItem | undefined,
  listed: ListedTodo,
): TodoItem | undefined {
  if (agreed === undefined || !own) return undefined;
  if (agreed === textOf(listed)) return own;
  const [base, here, there] = [settle(JSON.parse(agreed)), settle(own), settle(listed)];
  if (there.updated_at < base.updated_at) return undefined;
  const joined = joinTodo(base, here, there);
  return isSame(joined, own) && joined.updated_at === own.updated_at ? own : joined;
}

/** Whether the server's list needs no other version of it. */
export function isAsListed(todo: TodoItem, listed: ListedTodo): boolean {
  return isSame(todo, settle(listed));
}

/** Devices may write the same todo in different forms. */
export function settle(listed: ListedTodo): TodoItem {
  return normalizeTodo(toTodoRow(listed));
}

/** Joins what two devices have made of one todo. Both come to the same. */
function joinTodo(base: TodoItem, own: TodoItem, other: TodoItem): TodoItem {
  const states = order(base, own, other);
  const joined = joinParts(states);
  const { updated_at } = states.later;
  // Editions that know only whole todos take the latest one.
  return (
    [other, own].find((todo) => todo.updated_at === updated_at && isSame(todo, joined)) ?? {
      ...joined,
      updated_at: updated_at + 1000,
    }
  );
}

/** Apart from its times of creation and of the last change. */
function isSame(first: TodoItem, second: TodoItem): boolean {
  return isDeepStrictEqual(toParts(first), toParts(second));
}

function order(base: TodoItem, own: TodoItem, other: TodoItem): JoinedStates {
  const [earlier, later] = inOrder(own, other);
  return { base, earlier, later };
}

/** The earlier one first, the same on each device. */
export function inOrder(own: TodoItem, other: TodoItem): [earlier: TodoItem, later: TodoItem] {
  const rank = (todo: TodoItem) => JSON.stringify(toParts(todo));
  const isOwnLater = own.updated_at - other.updated_at || (rank(own) > rank(other) ? 1 : -1);
  return isOwnLater > 0 ? [other, own] : [own, other];
}

/** What belongs together goes together. */
function toParts({ id: _id, db_id: _row, created_at: _created, updated_at: _updated, ...todo }: TodoItem) {
  const { due_date, end_date, has_time, next_due_date, completions, ...undated } = todo;
  const { repeat_type, repeat_interval, repeat_days, is_recurring, ...single } = undated;
  const { done, completed_at, is_deleted, deleted_at, ...fields } = single;
  const isByDate = keepsDate(todo);
  return {
    ...fields,
    // A tick notes it, and makes no other rule.
    dayOfMonth: isByDate ? repeat_days : '',
    days: { due_date, end_date, has_time, next_due_date, completions },
    repetition: { repeat_type, repeat_interval, is_recurring, ...(!isByDate && { repeat_days }) },
    tick: { done, completed_at },
    deletion: { is_deleted, deleted_at },
  };
}

export function joinParts(states: JoinedStates): TodoItem {
  const { base, earlier, later } = states;
  const parts = { base: toParts(base), earlier: toParts(earlier), later: toParts(later) };
  const { days, dayOfMonth, repetition, tick, deletion, ...fields } = joinFields(parts, TEXT_JOINS);
  // Often both have worked for the same time.
  const [worked, alsoWorked] = [earlier.focus_time_seconds, later.focus_time_seconds];
  const focus_time_seconds = addUp({ base: base.focus_time_seconds, earlier: worked, later: alsoWorked });
  const rule = { repeat_days: dayOfMonth, ...repetition };
  const joined = { ...base, ...fields, focus_time_seconds, ...days, ...rule, ...tick, ...deletion };
  const haveBothMoved = [parts.earlier, parts.later].every(
    (side) => !isDeepStrictEqual(side.days, parts.base.days),
  );
  return keepWords(states, settleTick(states, haveBothMoved ? joinDays(states, joined) : joined));
}

/** A tick moves the due date on, so those of one side are made again on the dates that the other has chosen. */
function joinDays({ base, earlier, later }: JoinedStates, joined: TodoItem): TodoItem {
  const planner = [later, earlier].find((side) => !hasOnlyTicked(base, side)) ?? later;
  const ticker = planner === later ? earlier : later;
  const planned = repeatTicks({ ...joined, ...toParts(planner).days }, base, ticker);
  // What one has put off, and the other has done, comes again on its next day and not before.
  const isDone = daysOf(ticker).some((day) => !daysOf(base).includes(day));
  return isDone && hasOnlyTicked(base, ticker) && dayOf(planned) < dayOf(ticker)
    ? { ...planned, due_date: ticker.due_date, end_date: ticker.end_date }
    : planned;
}

function dayOf({ due_date }: TodoItem): LocalDay {
  return RepeatUtils.toLocalNaive(due_date ?? '').slice(0, 10);
}

function hasOnlyTicked(base: TodoItem, side: TodoItem): boolean {
  const [expected, found] = [repeatTicks(base, base, side), side].map(({ due_date, end_date, has_time }) => [
    due_date && RepeatUtils.toLocalNaive(due_date),
    end_date,
    has_time,
  ]);
  return isDeepStrictEqual(expected, found);
}

function repeatTicks(todo: TodoItem, from: TodoItem, to: TodoItem): TodoItem {
  const [before, after] = [daysOf(from), daysOf(to)];
  const changed = [...new Set([...before, ...after])].filter(
    (day) => before.includes(day) !== after.includes(day),
  );
  // A day that only became too old to be remembered was not reopened.
  const isReopened = (day: LocalDay) => RepeatUtils.toLocalNaive(to.due_date ?? '').startsWith(day);
  return changed
    .sort()
    .reduce((ticked, day) => setTick(ticked, day, after.includes(day), isReopened(day)), todo);
}

function setTick(todo: TodoItem, day: LocalDay, isDone: boolean, isReopened = false): TodoItem {
  const days = daysOf(todo);
  if (days.includes(day) === isDone) return todo;
  const row = toTodoRow(todo);
  const moved = isScheduled(row) && (isDone || isReopened) ? toggleCompletion(row, day) : null;
  const completions = JSON.stringify(isDone ? [...days, day].sort() : days.filter((other) => other !== day));
  const { due_date = todo.due_date, end_date = todo.end_date } = moved ? moveEnd(row, moved) : {};
  return { ...todo, completions, due_date, end_date };
}

function daysOf({ completions }: TodoItem): LocalDay[] {
  return RepeatUtils.parseCompletions(completions);
}

/** Done for good on one side, and made to repeat on the other: it is done for that day. */
function settleTick({ earlier, later }: JoinedStates, joined: TodoItem): TodoItem {
  const isWrong = (todo: TodoItem) => todo.done && isScheduled(toTodoRow(todo));
  if (!isWrong(joined) || isWrong(earlier) || isWrong(later)) return joined;
  const day = localDay(new Date(joined.completed_at ?? joined.updated_at));
  return setTick({ ...joined, done: false, completed_at: null }, day, true);
}

/** A deletion gives way to words that were written without knowing of it, and to whatever was changed later. */
function keepWords({ base, earlier, later }: JoinedStates, joined: TodoItem): TodoItem {
  const living = [later, earlier].find(({ is_deleted }) => !is_deleted);
  if (!joined.is_deleted || !living || base.is_deleted || isSame(base, living)) return joined;
  const hasNewWords = TEXT_NAMES.some((name) => living[name] !== base[name]);
  return hasNewWords || living === later ? { ...joined, is_deleted: 0, deleted_at: null } : joined;
}
