import { isValid, parseISO } from 'date-fns';
import { hasTimeOfDay, isDateAlone } from '../../../common/dueDay';
import { readTime } from './timeText';

const DAY = /^\d{4}-\d\d-\d\d/;

/** The text in a form in which a todo may keep a date: a day, or a day with a time. Null for what is no date. */
export function toDateText(text: string): string | null {
  // As a number would come, from a program outside.
  const given = text.trim().replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3');
  const moment = readTime(given);
  if (!isValid(moment) || !(isDateAlone(given) || hasTimeOfDay(given))) return null;
  const [day] = DAY.exec(given) ?? [];
  // `Date` alone would take 30 February for a day in March.
  if (day && !isValid(parseISO(day))) return null;
  // `Date` reads more forms than the pages and SQLite do.
  const date = isValid(parseISO(given)) ? given : moment.toISOString();
  return DAY.test(date) ? date : null;
}
