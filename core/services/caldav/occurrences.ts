import type ICAL from 'ical.js';
import { withinTime } from './withinTime';

/** Some rules never come true again, and the library would look for the next date forever. */
const SEARCH_LIMIT_MS = 100;
/** So many dates more are looked through for occurrences that other programs have changed. */
const LONGEST_SEARCH = 400;
const TIMES = ['dtstart', 'due'] as const;
/** KDE's programs leave a series where it began, and note here which occurrence is next. */
const NEXT = 'x-kde-libkcal-dtrecurrence';

interface Occurrence {
  /** By which the series knows it. */
  readonly date: ICAL.Time;
  /** After the first one. */
  readonly step: ICAL.Duration;
  /** What another program has changed of it alone. */
  readonly own?: ICAL.Component;
  /** When it is due, or begins where it has no end. */
  readonly time: ICAL.Time;
  /** None that is open comes before it in the series, although one that was moved may be due earlier. */
  readonly isFirst: boolean;
}

/**
 * Moves a repeating item on to its next occurrence, as other programs do when one is done. False for an item that
 * doesn't repeat, and for the last occurrence.
 */
export function moveToNext(ical: typeof ICAL, item: ICAL.Component): boolean {
  const open = listOpen(ical, item);
  const current = findEarliest(open);
  const next = open[1];
  if (!current || !next) return false;
  if (current.isFirst) moveTo(ical, item, next);
  else separate(ical, item, current).updatePropertyWithValue('status', 'COMPLETED');
  return true;
}

/** The one that is due. Nothing while that is the first one, and no other program has changed or done any. */
export function findCurrent(ical: typeof ICAL, item: ICAL.Component): Occurrence | undefined {
  return listChanged(item).length > 0 || item.hasProperty(NEXT)
    ? findEarliest(listOpen(ical, item))
    : undefined;
}

/** What can be changed of it alone, while others before it in the series are still open. */
export function separate(ical: typeof ICAL, item: ICAL.Component, occurrence: Occurrence): ICAL.Component {
  if (occurrence.own) return occurrence.own;
  const own = new ical.Component(structuredClone(item.toJSON()));
  for (const name of ['rrule', 'rdate', 'exdate', 'exrule', NEXT]) own.removeAllProperties(name);
  const [first] = listTimes(item);
  if (first) {
    const [, ...rest] = structuredClone(first.toJSON());
    own.addProperty(new ical.Property(['recurrence-id', ...rest]));
  }
  for (const property of [...listTimes(own), ...own.getAllProperties('recurrence-id')])
    shift(ical, property, occurrence.step);
  item.parent?.addSubcomponent(own);
  return own;
}

/** Whether the item, or another one of its series, names days or times by which the series comes. */
export function namesOccurrences(item: ICAL.Component): boolean {
  const isExcepted = ['exdate', 'rdate', 'recurrence-id'].some((name) => item.hasProperty(name));
  const rule = String(item.getFirstPropertyValue('rrule') ?? '');
  return isExcepted || listChanged(item).length > 0 || /UNTIL|HOUR|MINUTE|SECOND/.test(rule);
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
  item.removeAllProperties(NEXT);
  for (const property of listTimes(item)) shift(ical, property, step);
}

export function shift(ical: typeof ICAL, property: ICAL.Property, step: ICAL.Duration): void {
  const time = property.getFirstValue();
  if (!(time instanceof ical.Time)) return;
  const moved = time.clone();
  moved.addDuration(step);
  property.setValue(moved);
}

function findEarliest(occurrences: readonly Occurrence[]): Occurrence | undefined {
  return [...occurrences].sort((first, second) => first.time.compare(second.time))[0];
}

/** In the order of the series: all that other programs have changed, and the first two of the rest. */
function listOpen(ical: typeof ICAL, item: ICAL.Component): Occurrence[] {
  const rule = item.getFirstPropertyValue('rrule');
  if (!(rule instanceof ical.Recur)) return [];
  const changed = listChanged(item);
  const found: Occurrence[] = [];
  const first = readFirst(ical, item);
  if (!first) return found;
  const find = () => {
    found.length = 0;
    // The expansion leaves out what other programs have taken from the series.
    const dates = new ical.RecurExpansion({ component: item, dtstart: first });
    const next = readNext(item);
    let [unchanged, further] = [0, 0];
    for (let date = dates.next(); date; date = dates.next()) {
      if (isBefore(date, next)) continue;
      if (unchanged >= 2 && (!isBeforeChange(ical, changed, date) || ++further > LONGEST_SEARCH)) return;
      const own = changed.find((one) => isOf(ical, one, date));
      const isDone = ['COMPLETED', 'CANCELLED'].includes(String(own?.getFirstPropertyValue('status')));
      if (!own) unchanged += 1;
      if (isDone || (!own && unchanged > 2)) continue;
      const step = date.subtractDate(first);
      const time = (own && readTime(ical, own)) ?? readTime(ical, item, step) ?? date;
      found.push({ date, step, own, time, isFirst: found.length === 0 });
    }
  };
  try {
    withinTime([String(rule), String(first)], SEARCH_LIMIT_MS, find);
  } catch {
    // A rule that makes no sense: after what was found, such an item is done for good.
  }
  return found;
}

/** Of several notes the last one counts. */
function readNext(item: ICAL.Component): string {
  const notes = item.getAllProperties(NEXT).map((property) => String(property.toJSON()[3]));
  return notes.sort().at(-1) ?? '';
}

/** Both are by the same clock. A series of whole days has no times. */
function isBefore(date: ICAL.Time, next: string): boolean {
  const text = date.toString();
  return text < next.slice(0, text.length);
}

function isBeforeChange(ical: typeof ICAL, changed: readonly ICAL.Component[], date: ICAL.Time): boolean {
  return changed.some((own) => {
    const id = own.getFirstPropertyValue('recurrence-id');
    return id instanceof ical.Time && id.compare(date) >= 0;
  });
}

function readFirst(ical: typeof ICAL, item: ICAL.Component): ICAL.Time | undefined {
  const first = listTimes(item)[0]?.getFirstValue();
  return first instanceof ical.Time ? first : undefined;
}

function readTime(ical: typeof ICAL, item: ICAL.Component, step?: ICAL.Duration): ICAL.Time | undefined {
  const time = listTimes(item).at(-1)?.getFirstValue();
  if (!(time instanceof ical.Time)) return undefined;
  const moved = time.clone();
  if (step) moved.addDuration(step);
  return moved;
}

function listTimes(item: ICAL.Component): ICAL.Property[] {
  return TIMES.flatMap((name) => item.getFirstProperty(name) ?? []);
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
