import { isValid } from 'date-fns';
import { parseTags } from '../../../../common/parseTags';
import { REPEAT_TYPES, type RepeatType, type TodoChanges } from '../../../../common/types/todos/todo';
import { numberOf, textOf } from '../../../utils/givenValues';
import type { Params } from './types';

/** In 1973. */
const FIRST_MOMENT = 1e11;

/**
 * Goes by truthiness, so the text 'false' gives 1 just as true does.
 */
const toFlag = (value: unknown) => (value ? 1 : 0);
/**
 * Empty text becomes null, which is how a widget can clear such a field.
 */
const toTextOrNull = (value: unknown) => textOf(value) || null;

/** The fields of a todo that a widget has given, each in its column's type: the todo lists rely on these. */
export function readTodoFields(params: Params) {
  // Only undefined counts as not given. A null is converted like any value: is_completed: null
  // gives 0, and repeat_type: null gives 'none'.
  const read = <Value>(name: keyof TodoChanges, convert: (value: unknown) => Value) =>
    params[name] === undefined ? undefined : convert(params[name]);
  return {
    content: read('content', textOf),
    description: read('description', textOf),
    tags: read('tags', parseTags),
    is_completed: read('is_completed', toFlag),
    is_important: read('is_important', toFlag),
    is_urgent: read('is_urgent', toFlag),
    due_date: read('due_date', toDate),
    end_date: read('end_date', toDate),
    has_time: read('has_time', toFlag),
    item_type: read('item_type', (type) => (type === 'event' ? 'event' : 'todo')),
    focus_time_seconds: read('focus_time_seconds', numberOf),
    repeat_type: read('repeat_type', toRepeatType),
    repeat_days: read('repeat_days', textOf),
    repeat_interval: read('repeat_interval', numberOf),
    next_due_date: read('next_due_date', toDate),
    is_recurring: read('is_recurring', toFlag),
    parent_todo_id: read('parent_todo_id', toTextOrNull),
    completions: read('completions', (days) => (Array.isArray(days) ? JSON.stringify(days) : textOf(days))),
    is_deleted: read('is_deleted', toFlag),
    updated_at: read('updated_at', textOf),
    completed_at: read('completed_at', toTextOrNull),
  } satisfies TodoChanges;
}

/** Only a large number can be meant as milliseconds: 20261231 is a day, and the todo service reads it as one. */
function toDate(value: unknown): string | null {
  // isValid accepts only dates and numbers, so text dates go through as text. 1767225600000
  // becomes 2026-01-01T00:00:00.000Z, while 20261231 lies below the threshold and stays text. A
  // Date counts whatever its year.
  const isMoment = isValid(value) && (value instanceof Date || Number(value) >= FIRST_MOMENT);
  return isMoment ? new Date(Number(value)).toISOString() : toTextOrNull(value);
}

function toRepeatType(value: unknown): RepeatType {
  // An empty value, null or 0 means 'none'; anything else has to equal a known type exactly.
  const type = REPEAT_TYPES.find((known) => known === (value || 'none'));
  if (!type) throw new Error(`repeat_type 只能是 ${REPEAT_TYPES.join(' / ')}`);
  return type;
}
