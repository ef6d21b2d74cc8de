import { isValid, parseISO } from 'date-fns';
import { isDateAlone } from '../../../common/dueDay';
import { messagesZhCN } from '../../i18n/messagesZhCN';
import type { TodoField, TodoFormValues } from './todoFormValues';

export type FieldErrors = Readonly<Partial<Record<TodoField, string>>>;

interface ValidationFailure {
  readonly field: TodoField;
  readonly message: string;
}

interface Rule extends ValidationFailure {
  readonly passes: (values: TodoFormValues) => boolean;
}

const MESSAGES = messagesZhCN.todo.validation;
const TIME_OF_DAY = /^([01]\d|2[0-3]):[0-5]\d$/;

/**
 * The order matters within a field: 25:00 without a date breaks both time rules, and the earlier
 * message is shown.
 */
const RULES: readonly Rule[] = [
  { field: 'content', message: MESSAGES.contentRequired, passes: ({ content }) => content.trim() !== '' },
  {
    field: 'due_date',
    message: MESSAGES.dateInvalid,
    // An empty date passes, since the later rules decide when one is required. 2025-02-30 fails
    // because `parseISO` gives an invalid date for a day that the month lacks.
    passes: ({ due_date }) => !due_date || (isDateAlone(due_date) && isValid(parseISO(due_date))),
  },
  {
    field: 'due_time',
    message: MESSAGES.timeInvalid,
    passes: ({ due_time }) => !due_time || TIME_OF_DAY.test(due_time),
  },
  {
    field: 'due_time',
    message: MESSAGES.timeWithoutDate,
    passes: ({ due_date, due_time }) => !due_time || due_date !== '',
  },
  {
    field: 'due_date',
    message: MESSAGES.dateRequiredForRepeat,
    passes: ({ due_date, repeat_type }) => repeat_type === 'none' || due_date !== '',
  },
];

export const todoValidationSchema = {
  /** Every rule that the values break. */
  validate: (values: TodoFormValues): readonly ValidationFailure[] =>
    RULES.filter((rule) => !rule.passes(values)),
} as const;

/** Each field shows the first of its failures. */
export function validationErrorsToFields(failures: readonly ValidationFailure[]): FieldErrors {
  // In `fromEntries` a later entry replaces an earlier one with the same key, so reversing lets
  // the first failure win. The spread keeps `reverse` from reordering the caller's array.
  return Object.fromEntries([...failures].reverse().map(({ field, message }) => [field, message]));
}

export function withoutErrorsOf(fields: readonly TodoField[], errors: FieldErrors): FieldErrors {
  const left = { ...errors };
  for (const field of fields) delete left[field];
  return left;
}
