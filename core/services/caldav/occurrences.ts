import vm from 'node:vm';
import type ICAL from 'ical.js';

/** Some rules never come true again, and the library would look for the next date forever. */
const SEARCH_LIMIT_MS = 1000;
const TIMES = ['dtstart', 'due'] as const;

interface Occurrence {
  /** By which the series knows it. */
  readonly date: ICAL.Time;
  /** After the first one. */
  readonly step: ICAL.Duration;
  /** What another program has changed of it alone. */
  readonly own?: ICAL.Component;
}

/**
 * Moves a repeating item on to its next occurrence, as other programs do when one is done. False for an item that
 * doesn't repeat, and for the last occurrence.
 */
export function moveToNext(ical: typeof ICAL, item: ICAL.Component): boolean {
  const [, next] = findOpen(ical, item, 2);
  if (next) moveTo(ical, item, next);
  return next !== undefined;
}

/** The one that is due. Nothing while that is the first one, of which no other program has changed anything. */
export function findCurrent(ical: typeof ICAL, item: ICAL.Component): Occurrence | undefined {
  return listChanged(item).length > 0 ? findOpen(ical, item, 1)[0] : undefined;
}

/** The series begins there from now on. */
export function moveTo(ical: typeof ICAL, item: ICAL.Component, { date, step }: Occurrence): void {
  const rule = item.getFirstPropertyValue('rrule');
  const first = readFirst(ical, item);
  if (rule instanceof ical.Recur && rule.count && first) {
    const rest = rule.clone();
    rest.count = rule.count - countBefore(date, rule.iterator(first));
    item.updatePropertyWithValue('rrule', rest);
  }
  for (const own of listChanged(item)) {
    const id = own.getFirstPropertyValue('recurrence-id');
    if (id instanceof ical.Time && id.compare(date) < 0) item.parent?.removeSubcomponent(own);
  }
  for (const property of TIMES.flatMap((name) => item.getFirstProperty(name) ?? []))
    shift(ical, property, step);
}

export function shift(ical: typeof ICAL, property: ICAL.Property, step: ICAL.Duration): void {
  const time = property.getFirstValue();
  if (!(time instanceof ical.Time)) return;
  const moved = time.clone();
  moved.addDuration(step);
  property.setValue(moved);
}

function findOpen(ical: typeof ICAL, item: ICAL.Component, count: number): Occurrence[] {
  if (!(item.getFirstPropertyValue('rrule') instanceof ical.Recur)) return [];
  const changed = listChanged(item);
  const find = () => {
    const found: Occurrence[] = [];
    const first = readFirst(ical, item);
    if (!first) return found;
    // The expansion leaves out what other programs have taken from the series.
    const dates = new ical.RecurExpansion({ component: item, dtstart: first });
    for (let date = dates.next(); date && found.length < count; date = dates.next()) {
      const own = changed.find((one) => isOf(ical, one, date));
      const isDone = ['COMPLETED', 'CANCELLED'].includes(String(own?.getFirstPropertyValue('status')));
      if (!isDone) found.push({ date, step: date.subtractDate(first), own });
    }
    return found;
  };
  try {
    return vm.runInNewContext('find()', { find }, { timeout: SEARCH_LIMIT_MS });
  } catch {
    return []; // A rule that makes no sense: such an item is done for good.
  }
}

function readFirst(ical: typeof ICAL, item: ICAL.Component): ICAL.Time | undefined {
  const property = TIMES.flatMap((name) => item.getFirstProperty(name) ?? [])[0];
  const first = property?.getFirstValue();
  return first instanceof ical.Time ? first : undefined;
}

function listChanged(item: ICAL.Component): ICAL.Component[] {
  const all = item.parent?.getAllSubcomponents('vtodo') ?? [];
  return all.filter((other) => other !== item && other.hasProperty('recurrence-id'));
}

function isOf(ical: typeof ICAL, own: ICAL.Component, date: ICAL.Time): boolean {
  const id = own.getFirstPropertyValue('recurrence-id');
  return id instanceof ical.Time && (id.compare(date) === 0 || id.toString() === date.toString());
}

function countBefore(end: ICAL.Time, dates: ICAL.RecurIterator): number {
  let count = 0;
  for (let date = dates.next(); date && date.compare(end) < 0; date = dates.next()) count += 1;
  return count;
}
