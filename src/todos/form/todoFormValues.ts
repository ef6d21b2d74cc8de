import type { NewTodo, RepeatType, TodoChanges, TodoRecord } from '../../../common/types/todos/todo';
import { TodoTimeUtils } from '../../utils/todos/todoTimes';

export interface RepeatRule {
  readonly repeat_type: RepeatType;
  /** Null once "no repeat" was chosen. */
  readonly repeat_interval: number | null;
  /** Weekdays from 1 (Monday) to 7, joined by ",". */
  readonly repeat_days: string;
}

/** A todo as its form edits it. */
export interface TodoFormValues extends RepeatRule {
  readonly content: string;
  /** Markdown. */
  readonly description: string;
  /** Names joined by ",". */
  readonly tags: string;
  readonly is_important: boolean;
  readonly is_urgent: boolean;
  /** Local, as YYYY-MM-DD and HH:MM. Both can be "". */
  readonly due_date: string;
  readonly due_time: string;
}

/** A new todo on its way. Its name tells its last keys from those of the next one. */
export interface TodoDraft {
  readonly id: string;
  readonly values: TodoFormValues;
}

export type TodoField = keyof TodoFormValues;

/** The name of the field in which a new todo begins. */
export const NEW_TODO = 'new-todo';

/** Without a todo it is the empty form. */
export function todoToFormValues(todo?: TodoRecord | null): TodoFormValues {
  const { date, time } = TodoTimeUtils.fromUTC(todo?.due_date);
  return {
    // The field has one line, and would glue the words around a line break together.
    content: (todo?.content || '').replace(/\r\n?|\n/g, ' '),
    description: todo?.description || '',
    tags: todo?.tags || '',
    is_important: Boolean(todo?.is_important),
    is_urgent: Boolean(todo?.is_urgent),
    due_date: date,
    due_time: time,
    repeat_type: todo?.repeat_type || 'none',
    repeat_interval: todo?.repeat_interval || 1,
    repeat_days: todo?.repeat_days || '',
  };
}

/** What the core is given for a new todo, which would drop a field that `NewTodo` lacks. */
export function formValuesToTodo({
  due_date,
  due_time,
  ...fields
}: TodoFormValues): Pick<NewTodo, Exclude<TodoField, 'due_time'>> {
  return {
    ...fields,
    repeat_interval: fields.repeat_interval ?? 1,
    due_date: TodoTimeUtils.toUTC(due_date, due_time),
  };
}

/** What the core is given for a changed todo: only what differs from the stored values. Nothing when all is the same. */
export function changesToTodo(values: TodoFormValues, stored: TodoFormValues): TodoChanges | undefined {
  const changed = new Set<string>(changedFields(values, stored));
  if (changed.size === 0) return undefined;
  return Object.fromEntries(Object.entries(formValuesToTodo(values)).filter(([field]) => changed.has(field)));
}

export function hasWords({ content, description }: TodoFormValues): boolean {
  return content.trim() !== '' || description.trim() !== '';
}

/** The names of the fields that are given. */
export function fieldsOf(values: Partial<TodoFormValues>): readonly TodoField[] {
  return Object.keys(values).filter(isField);
}

/** The newer values, but for the fields that the user has changed since the older ones were shown. */
export function keepTyped(
  typed: TodoFormValues,
  older: TodoFormValues,
  newer: TodoFormValues,
): TodoFormValues {
  const kept = takeFields(newer, typed, changedFields(typed, older));
  // The typed time goes along with a day that has moved on, as that of a repeating todo does.
  return typed.due_date === older.due_date && newer.due_date ? { ...kept, due_date: newer.due_date } : kept;
}

/** Only what differs. */
export function takeChanged(values: TodoFormValues, older: TodoFormValues): Partial<TodoFormValues> {
  return Object.fromEntries(changedFields(values, older).map((field) => [field, values[field]]));
}

/** The first values with the named fields of the second. */
export function takeFields(
  values: TodoFormValues,
  other: TodoFormValues,
  fields: readonly TodoField[],
): TodoFormValues {
  return { ...values, ...Object.fromEntries(fields.map((field) => [field, other[field]])) };
}

/** Each of these is one thing to the user. Half of an old one and half of a new one would be a third. */
const WHOLES: readonly (readonly TodoField[])[] = [
  ['due_date', 'due_time'],
  ['repeat_type', 'repeat_interval', 'repeat_days'],
];

function changedFields(values: TodoFormValues, older: TodoFormValues): readonly TodoField[] {
  return fieldsOf(values).filter((field) => {
    const whole = WHOLES.find((fields) => fields.includes(field)) ?? [field];
    return whole.some((part) => values[part] !== older[part]);
  });
}

const EMPTY_FORM = todoToFormValues();
const isField = (name: string): name is TodoField => name in EMPTY_FORM;
