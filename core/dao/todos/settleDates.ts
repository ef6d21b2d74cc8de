import { toDateText } from '../../utils/time/dateText';

const DATES = ['due_date', 'end_date', 'next_due_date'] as const;

type Dates = { readonly [Name in (typeof DATES)[number]]?: string | null };

/**
 * The pages break on what is no date, so it becomes none. The columns for dates would also make a number of every text that
 * looks like one. In the other columns for times a number counts as milliseconds.
 */
export function settleDates<Fields extends Dates>(fields: Fields): Fields {
  const given = DATES.filter((name) => fields[name]);
  return { ...fields, ...Object.fromEntries(given.map((name) => [name, toDateText(String(fields[name]))])) };
}
