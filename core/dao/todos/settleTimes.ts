import { isValid, parseISO } from 'date-fns';

const TIMES = [
  'due_date',
  'end_date',
  'next_due_date',
  'completed_at',
  'created_at',
  'updated_at',
  'deleted_at',
] as const;

type Times = { readonly [Name in (typeof TIMES)[number]]?: string | null };

/**
 * The columns for times make a number of every text that looks like one, and the pages break on that. So a day without its
 * dashes gets them, and any other number is no time.
 */
export function settleTimes<Fields extends Times>(fields: Fields): Fields {
  const numbers = TIMES.filter((name) => fields[name] && !Number.isNaN(Number(fields[name])));
  if (numbers.length === 0) return fields;
  return { ...fields, ...Object.fromEntries(numbers.map((name) => [name, readDay(String(fields[name]))])) };
}

function readDay(digits: string): string | null {
  const [, year, month, day] = /^(\d{4})(\d\d)(\d\d)$/.exec(digits.trim()) ?? [];
  const date = `${year}-${month}-${day}`;
  return isValid(parseISO(date)) ? date : null;
}
