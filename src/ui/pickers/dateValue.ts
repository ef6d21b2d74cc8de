import {
  eachDayOfInterval,
  endOfMonth,
  endOfWeek,
  format,
  isValid,
  parseISO,
  startOfMonth,
  startOfWeek,
} from 'date-fns';

/** Weeks start on Sunday in every language. */
export const WEEK = { weekStartsOn: 0 } as const;

/** A date travels as YYYY-MM-DD, the empty text meaning none. */
export function readDateValue(value: string | null | undefined): Date | null {
  const date = parseISO(value ?? '');
  return isValid(date) ? date : null;
}

export function writeDateValue(date: Date): string {
  return format(date, 'yyyy-MM-dd');
}

export const WEEKDAYS = ['日', '一', '二', '三', '四', '五', '六'];

/** The whole weeks, from Sunday on, that a month touches. */
export function monthGrid(month: Date): Date[] {
  return eachDayOfInterval({
    start: startOfWeek(startOfMonth(month), WEEK),
    end: endOfWeek(endOfMonth(month), WEEK),
  });
}
