import vm from 'node:vm';
import type ICAL from 'ical.js';

/** Some rules never come true again, and the library would look for the next date forever. */
const SEARCH_LIMIT_MS = 1000;
const TIMES = ['dtstart', 'due'] as const;

/**
 * Moves a repeating item on to its next occurrence, as other programs do when one is done. False for an item that
 * doesn't repeat, and for the last occurrence.
 */
export function moveToNext(ical: typeof ICAL, item: ICAL.Component): boolean {
  const rule = item.getFirstPropertyValue('rrule');
  const times = TIMES.flatMap((name) => item.getFirstProperty(name) ?? []);
  const first = times[0]?.getFirstValue();
  if (!(rule instanceof ical.Recur) || !(first instanceof ical.Time)) return false;
  const next = search(() => findNext(new ical.RecurExpansion({ component: item, dtstart: first }), first));
  if (!next) return false;

  if (rule.count) {
    const rest = rule.clone();
    rest.count = rule.count - countBefore(next, rule.iterator(first));
    item.updatePropertyWithValue('rrule', rest);
  }
  const step = next.subtractDate(first);
  for (const property of times) {
    const time = property.getFirstValue();
    if (!(time instanceof ical.Time)) continue;
    const moved = time.clone();
    moved.addDuration(step);
    property.setValue(moved);
  }
  return true;
}

/** Nothing also for a rule that makes no sense: such an item is done for good. */
function search(find: () => ICAL.Time | undefined): ICAL.Time | undefined {
  try {
    return vm.runInNewContext('find()', { find }, { timeout: SEARCH_LIMIT_MS });
  } catch {
    return undefined;
  }
}

/** The expansion leaves out what other programs have taken from the series. */
function findNext(dates: ICAL.RecurExpansion, first: ICAL.Time): ICAL.Time | undefined {
  let date = dates.next();
  while (date && date.compare(first) <= 0) date = dates.next();
  return date ?? undefined;
}

function countBefore(end: ICAL.Time, dates: ICAL.RecurIterator): number {
  let count = 0;
  for (let date = dates.next(); date && date.compare(end) < 0; date = dates.next()) count += 1;
  return count;
}
