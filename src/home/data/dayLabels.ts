/*
 * Words a stored day for display, parsed as local midnight so that the time zone can't shift it.
 */
import { format, parseISO } from 'date-fns';
import type { LocalDay } from '../../../common/types/stored';

/** Such as "3/5". */
export function monthAndDay(day: LocalDay): string {
  return format(parseISO(day), 'M/d');
}

/** Such as "周三". */
export function weekdayName(day: LocalDay): string {
  return `周${'日一二三四五六'.charAt(parseISO(day).getDay())}`;
}
