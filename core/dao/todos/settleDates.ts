import { isValid, parseISO } from 'date-fns';

const DATES = ['due_date', 'end_date', 'next_due_date'] as const;

type Dates = { readonly [Name in (typeof DATES)[number]]?: string | null };

/**
 * The columns for dates make a number of every text that looks like one, and the pages break on that. So a day without its
 * dashes gets them, and any other number is no date. In the other columns for times a number counts as milliseconds.
 */
export function settleDates<Fields extends Dates>(fields: Fields): Fields {
  const numbers = DATES.filter((name) => fields[name] && !Number.isNaN(Number(fields[name])));
  if (numbers.length === 0) return fields;
  return { ...fields, ...Object.fromEntries(numbers.map((name) => [name, readDay(String(fields[name]))])) };
}

function readDay(digits: string): string | null {
  const [, year, month, day] = /^(\d{4})(\d\d)(\d\d)$/.exec(digits.trim()) ?? [];
  const date = `${year}-${month}-${day}`;
  return isValid(parseISO(date)) ? date : null;
}
