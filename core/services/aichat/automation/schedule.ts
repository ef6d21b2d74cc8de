import { addDays, getDaysInMonth, isWeekend, parseISO } from 'date-fns';
import type { AutomationRepeat } from '../../../../common/types/ai/automation';

/** Milliseconds, or an ISO text; one without a zone is local time. Null for anything else. */
export function readTime(at: unknown): number | null {
  const date = typeof at === 'number' ? new Date(at) : parseISO(typeof at === 'string' ? at.trim() : '');
  return date.getTime() >= 0 ? date.getTime() : null;
}

/** The first run after `now`, counted from `at` in local calendar days, so that it keeps its time on the clock. */
export function nextOccurrence(
  at: number,
  repeat: AutomationRepeat,
  now: number,
  dayOfMonth?: number,
): number {
  return findRuns(at, repeat, now, dayOfMonth).next;
}

/** The same, and the last run before it: `at` where none has come yet. */
export function findRuns(
  at: number,
  repeat: AutomationRepeat,
  now: number,
  dayOfMonth = new Date(at).getDate(),
): { readonly latest: number; readonly next: number } {
  let latest = at;
  let next = repeat === 'weekdays' ? skipWeekend(new Date(at)) : new Date(at);
  while (next.getTime() <= now) {
    latest = next.getTime();
    next = step(next, repeat, dayOfMonth);
  }
  return { latest, next: next.getTime() };
}

function step(from: Date, repeat: AutomationRepeat, dayOfMonth: number): Date {
  if (repeat === 'weekly') return addDays(from, 7);
  if (repeat === 'weekdays') return skipWeekend(addDays(from, 1));
  if (repeat !== 'monthly') return addDays(from, 1);

  const [year, month] = [from.getFullYear(), from.getMonth() + 1];
  const day = Math.min(dayOfMonth, getDaysInMonth(new Date(year, month)));
  return new Date(year, month, day, from.getHours(), from.getMinutes());
}

function skipWeekend(day: Date): Date {
  return isWeekend(day) ? skipWeekend(addDays(day, 1)) : day;
}
