import type { NewTodo, RepeatType, TodoRecord } from '../../../common/types/todos/todo';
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

export type TodoField = keyof TodoFormValues;

/** Without a todo it is the empty form. */
export function todoToFormValues(todo?: TodoRecord | null): TodoFormValues {
  const { date, time } = TodoTimeUtils.fromUTC(todo?.due_date);
  return {
    content: todo?.content || '',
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

/** What the core is given, for a new todo as well as for a changed one. */
export function formValuesToTodo({ due_date, due_time, ...fields }: TodoFormValues): NewTodo {
  return {
    ...fields,
    repeat_interval: fields.repeat_interval ?? 1,
    due_date: TodoTimeUtils.toUTC(due_date, due_time),
  };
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
  const changed = fieldsOf(typed).filter((field) => typed[field] !== older[field]);
  return { ...newer, ...Object.fromEntries(changed.map((field) => [field, typed[field]])) };
}

const EMPTY_FORM = todoToFormValues();
const isField = (name: string): name is TodoField => name in EMPTY_FORM;
