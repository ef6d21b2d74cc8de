import { subDays } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import { jsonOrNothing } from '../jsonOrNothing';
import { todayKey } from './localDueDate';

/** As it is stored, a JSON list, or read already. */
type Completions = string | readonly LocalDay[] | null | undefined;

/** The days on which a todo was done, in a list of the caller's own. What cannot be read gives an empty one. */
export function parseCompletions(completions: Completions): LocalDay[] {
  if (!completions) return [];
  if (typeof completions !== 'string') return [...completions];
  const list = jsonOrNothing(completions);
  return Array.isArray(list) ? list : [];
}

export function isCompletedForToday(
  completions: Completions,
  repeatType: string | null | undefined,
): boolean {
  if (!repeatType || repeatType === 'none') return false;
  return parseCompletions(completions).includes(todayKey());
}

/** Leaves out what was done long ago. */
export function gcCompletions(
  completions: readonly LocalDay[] | null | undefined,
  daysToKeep = 90,
): LocalDay[] {
  const oldest = localDay(subDays(new Date(), daysToKeep));
  return (completions ?? []).filter((day) => day >= oldest);
}

/** What was done on one device or the other. */
export function mergeCompletions(first: readonly LocalDay[], second: readonly LocalDay[]): LocalDay[] {
  return [...new Set([...first, ...second])].sort();
}
