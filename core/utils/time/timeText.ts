import { format } from 'date-fns';

/** "YYYY-MM-DDTHH:MM:SS" on the local clock. */
export type LocalTime = string;

export function formatLocalTime(moment: Date): LocalTime {
  return format(moment, "yyyy-MM-dd'T'HH:mm:ss");
}

/** As its writer meant it: a day alone is one of their own calendar. */
export function onWritersClock(text: string): string {
  return /^\s*\d{4}-\d\d-\d\d\s*$/.test(text) ? `${text.trim()}T00:00` : text;
}

/**
 * Reads a time as ISO 8601 has it: a date alone is midnight in UTC, a date and time without a zone is local. Other
 * common forms, such as 2024/03/05 10:20, are local too. What cannot be read gives an invalid date.
 */
export function readTime(text: string): Date {
  // `Date` finds a day in "Chapter 5" as well, so there must be a year.
  return new Date(/\d{4}/.test(text) ? text.trim() : Number.NaN);
}
