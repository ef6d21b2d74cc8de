import { parseISO } from 'date-fns';
import type ICAL from 'ical.js';
import { isDateAlone, localDay } from '../../../common/dueDay';
import type { DueDate, TodoRecord } from '../../../common/types/todos/todo';
import { RepeatUtils } from '../../utils/repeatUtils';
import { toDateText } from '../../utils/time/dateText';
import { formatLocalTime, readTime } from '../../utils/time/timeText';
import { syncIdFor } from '../calendars/createTodo';
import { DescriptionFormat } from '../calendars/DescriptionFormat';
import { toItemText } from '../calendars/itemText';
import { parseTimestamp } from '../sync/storage/times';
import { isScheduled } from '../todos/completion';
import { type Due, nameClock, namesPlace, readInZone, showInZone, zoneOfClock } from './dueDates';
import { readCreation } from './itemNames';
import { findCurrent, moveTo, moveToNext, namesOccurrences, separate, shift } from './occurrences';
import { withinTime } from './withinTime';

/** The library goes through all changes of the clocks that an item describes for its time zone, and day by day through a duration. */
const READ_LIMIT_MS = 500;
/** What no computer but the one that has made the todo could tell otherwise. */
const SYNC_ID = 'x-zezar-sync-id';
const MARKDOWN = 'x-zezar-markdown';
/** The last day on which a repeating todo was done. Its rule stays on the computer that has it. */
const DONE_ON = 'x-zezar-done-on';
/** Whose clock a DUE without a time zone means. On a computer elsewhere the same time of day is another moment. */
const DUE_CLOCK = 'x-zezar-due-clock';

/** What of a todo stands in its item, in the order of the properties. */
export const ITEM_FIELDS = [
  'content',
  'description',
  'due_date',
  'is_completed',
  'is_important',
  'is_urgent',
] as const;
export type ItemField = (typeof ITEM_FIELDS)[number];

/** A VTODO as far as a todo needs it. */
export interface TodoItem {
  readonly uid: string;
  /** The same on every computer. */
  readonly syncId: string;
  readonly summary: string;
  readonly description: string;
  /** The mark of a description that is Markdown. */
  readonly markdown: string;
  readonly due: Due | undefined;
  /** As it is written, which is the same in every time zone. */
  readonly dueText: string;
  /** On whose clock, where that is known but doesn't stand in the text. */
  readonly dueZone: string;
  readonly repeats: boolean;
  /** Empty where that isn't known. */
  readonly doneOn: string;
  readonly isCompleted: boolean;
  readonly isImportant: boolean;
  readonly isUrgent: boolean;
  /** In milliseconds; 0 when it doesn't say. */
  readonly createdAt: number;
  /** The same. */
  readonly changedAt: number;
  /** The same; when it says nothing else, that of its last change. */
  readonly completedAt: number;
}

/** Todos as iCalendar text, and back. */
export class ItemFormat {
  private constructor(
    private readonly ical: typeof ICAL,
    readonly descriptions: DescriptionFormat,
  ) {}

  static async load(): Promise<ItemFormat> {
    const { default: ical } = await import('ical.js'); // Most people never need it.
    return new ItemFormat(ical, await DescriptionFormat.load());
  }

  write(todo: TodoRecord, uid: string): string {
    const calendar = new this.ical.Component('vcalendar');
    calendar.addPropertyWithValue('prodid', '-//Zezar//CalDAV Sync//EN');
    calendar.addPropertyWithValue('version', '2.0');
    const item = new this.ical.Component('vtodo');
    item.addPropertyWithValue('uid', uid);
    // Strict servers demand it. From the todo, so that writing the same again changes nothing.
    const changedAt = new Date(parseTimestamp(todo.updated_at));
    item.addPropertyWithValue('dtstamp', this.ical.Time.fromJSDate(changedAt, true));
    for (const field of ITEM_FIELDS) this.writeField(item, todo, field);
    writeSyncId(item, todo);
    writeDoneOn(item, todo);
    calendar.addSubcomponent(item);
    return `${calendar.toString()}\r\n`;
  }

  /** Puts some fields into an item. Its alarms, its repeat rule and all the rest that other programs wrote stay. */
  amend(text: string, todo: TodoRecord, fields: readonly ItemField[]): string {
    return withinTime(text, READ_LIMIT_MS, () => this.amendItem(text, todo, fields));
  }

  private amendItem(text: string, todo: TodoRecord, fields: readonly ItemField[]): string {
    const calendar = this.parse(text);
    const item = findTodo(calendar);
    if (!item) throw new Error('日历对象中没有待办');
    for (const field of fields) this.writeField(item, todo, field);
    writeSyncId(item, todo);
    writeDoneOn(item, todo);
    const now = this.ical.Time.fromJSDate(new Date(), true);
    item.updatePropertyWithValue('dtstamp', now);
    if (item.hasProperty('last-modified')) item.updatePropertyWithValue('last-modified', now);
    return `${calendar.toString()}\r\n`;
  }

  /** Nothing for an object without a todo, or with one that has no title. */
  read(text: string): TodoItem | undefined {
    return withinTime(text, READ_LIMIT_MS, () => this.readItem(text));
  }

  private readItem(text: string): TodoItem | undefined {
    const item = findTodo(this.parse(text));
    const first = (name: string) => String(item?.getFirstPropertyValue(name) ?? '');
    if (!item || !first('uid') || !first('summary')) return undefined;
    const priority = Number.parseInt(first('priority'), 10);
    const due = this.findDue(item);
    const dueZone = (due && findZone(due, item)) ?? '';
    const [uid, syncId] = [first('uid'), first(SYNC_ID)];
    const creation = readCreation(uid, syncId);
    return {
      uid,
      syncId: creation === undefined ? syncIdFor(uid) : syncId,
      summary: first('summary'),
      description: first('description'),
      markdown: first(MARKDOWN),
      due: due && this.readMoment(due, dueZone),
      dueText: due?.toICALString() ?? '',
      dueZone,
      repeats: item.hasProperty('rrule'),
      doneOn: first(DONE_ON),
      isCompleted: first('status') === 'COMPLETED',
      isImportant: priority >= 1 && priority <= 5,
      isUrgent: first('categories').includes('URGENT'),
      createdAt: creation ?? this.readInstant(item, 'created', 'last-modified', 'dtstamp'),
      changedAt: this.readInstant(item, 'last-modified', 'dtstamp'),
      completedAt: this.readInstant(item, 'completed', 'last-modified', 'dtstamp'),
    };
  }

  /** Also of an item without a title. Nothing for an object that can't be read. */
  readUid(text: string): string | undefined {
    try {
      const uid = findTodo(this.parse(text))?.getFirstPropertyValue('uid');
      return uid ? String(uid) : undefined;
    } catch {
      return undefined;
    }
  }

  private writeField(item: ICAL.Component, todo: TodoRecord, field: ItemField): void {
    const writers: Record<ItemField, () => unknown> = {
      content: () => item.updatePropertyWithValue('summary', toItemText(todo.content)),
      // Some programs keep the same text there with its formats, and would go on showing it.
      description: () => {
        item
          .updatePropertyWithValue('description', toItemText(this.descriptions.write(todo.description)))
          .removeParameter('altrep');
        const mark = this.descriptions.mark(todo.description);
        if (mark) item.updatePropertyWithValue(MARKDOWN, mark);
        else item.removeAllProperties(MARKDOWN);
      },
      due_date: () => this.writeDue(item, todo.due_date),
      is_completed: () => this.writeStatus(item, todo),
      is_important: () => item.updatePropertyWithValue('priority', todo.is_important ? 1 : 9),
      is_urgent: () => this.writeUrgency(item, Boolean(todo.is_urgent)),
    };
    writers[field]();
  }

  private writeDue(series: ICAL.Component, dueDate: DueDate | null): void {
    const current = findCurrent(this.ical, series);
    const isAlone = current && (current.own || !current.isFirst);
    if (current && !isAlone) moveTo(this.ical, series, current);
    const item = isAlone ? separate(this.ical, series, current) : series;
    const present = item.hasProperty(DUE_CLOCK) ? '' : item.getFirstProperty('due')?.toICALString();
    if (dueDate) this.changeKind(item, isDateAlone(dueDate));
    const [before, former] = [this.readEnd(item), item.getFirstProperty('due')];
    item.removeAllProperties('due');
    item.removeAllProperties(DUE_CLOCK);
    if (!dueDate) return;
    const instant = readTime(dueDate);
    if (Number.isNaN(instant.getTime())) throw new Error(`无法识别的截止时间: ${dueDate}`);
    item.removeAllProperties('duration'); // An item has one or the other.

    // A day or floating local time, unless the item has a start: servers refuse a DUE of another kind than that.
    const start = item.getFirstProperty('dtstart');
    // What names a moment goes on doing so, except in a series: its rule would read the weekdays in UTC.
    const model = start ?? (item.hasProperty('rrule') ? null : former);
    const hasZone = Boolean(model?.getParameter('tzid')) || String(model?.toJSON()[3]).endsWith('Z');
    const [day, moment] = isDateAlone(dueDate) ? [dueDate, parseISO(dueDate)] : [localDay(instant), instant];
    const isWholeDay = start ? start.type === 'date' : isDateAlone(dueDate);
    const due = isWholeDay ? this.ical.Time.fromDateString(day) : this.ical.Time.fromJSDate(moment, hasZone);
    const property = item.addPropertyWithValue('due', due);
    if (!isWholeDay) this.followClock(property, moment, String(model?.getParameter('tzid') ?? ''));
    this.moveStart(start, before, this.readMoment(property));
    // A time that stood there without a clock was read on everybody's own one, and isn't to move there now. A day begins on each.
    const isNew = property.toICALString() !== present;
    if (isNew && !isDateAlone(dueDate) && !isWholeDay && !hasZone)
      item.addPropertyWithValue(DUE_CLOCK, nameClock(due.toString()));

    // Past the next one it would be hidden by that, so the series begins anew on that day.
    if (!current?.own || !current.isFirst || findCurrent(this.ical, series)?.own === current.own) return;
    moveTo(this.ical, series, current);
    series.parent?.removeSubcomponent(current.own);
    this.writeDue(series, dueDate);
  }

  /** A series would come an hour late after a change of the clocks, or, in some programs, at the time of day in UTC. */
  private followClock(property: ICAL.Property, moment: Date, zoneId: string): void {
    const wallClock = namesPlace(zoneId) ? showInZone(moment, zoneId) : undefined;
    if (!wallClock) return;
    property.setParameter('tzid', zoneId);
    property.setValue(this.ical.Time.fromDateTimeString(wallClock));
  }

  /** Both ends are days or both have times. A series whose rule or exceptions name some stays as those are. */
  private changeKind(item: ICAL.Component, isWholeDay: boolean): void {
    const start = item.getFirstProperty('dtstart');
    if (!start || namesOccurrences(item) || (start.type === 'date') === isWholeDay) return;
    for (const property of [start, ...item.getAllProperties('due')]) {
      const time = this.readMoment(property);
      if (!time) continue;
      const day = time instanceof Date ? localDay(time) : time;
      property.removeParameter('tzid');
      property.setValue(
        isWholeDay ? this.ical.Time.fromDateString(day) : this.ical.Time.fromJSDate(parseISO(day), false),
      );
    }
  }

  /** Together with the end: it would come after that, or the item would take longer. */
  private moveStart(start: ICAL.Property | null, before: Due | undefined, end: Due | undefined): void {
    const begin = start && this.readMoment(start);
    if (!begin || !end) return;
    const seconds = secondsBetween(before ?? begin, end);
    if (before || seconds < 0) shift(this.ical, start, this.ical.Duration.fromSeconds(seconds));
  }

  private readEnd(item: ICAL.Component): Due | undefined {
    const due = item.getFirstProperty('due');
    if (due) return this.readMoment(due);
    const [start, duration] = [item.getFirstProperty('dtstart'), item.getFirstPropertyValue('duration')];
    if (!start) return undefined;
    // The day of such a series is that of its start, as in `findDue`.
    if (!(duration instanceof this.ical.Duration))
      return item.hasProperty('rrule') ? this.readMoment(start) : undefined;
    const end = new this.ical.Property(structuredClone(start.toJSON()));
    shift(this.ical, end, duration);
    return this.readMoment(end);
  }

  /** That of a series belongs to the first occurrence that is not done. */
  private findDue(item: ICAL.Component): ICAL.Property | undefined {
    const current = findCurrent(this.ical, item);
    const one = current?.own ?? item;
    // Some programs ask only when a series begins. Without a day, its next occurrence would look like a tick that was lost.
    const due = one.getFirstProperty('due') ?? (item.hasProperty('rrule') && one.getFirstProperty('dtstart'));
    if (!due) return undefined;
    if (!current || current.own) return due;
    const moved = new this.ical.Property(structuredClone(due.toJSON()));
    shift(this.ical, moved, current.step);
    return moved;
  }

  private writeStatus(item: ICAL.Component, { is_completed, completed_at }: TodoRecord): void {
    const isCompleted = Boolean(is_completed);
    const wasCompleted = item.getFirstPropertyValue('status') === 'COMPLETED';
    // A tick is for one occurrence: as the status of a series it would end it in every program.
    const goesOn = isCompleted && !wasCompleted && moveToNext(this.ical, item);
    const isDone = isCompleted && !goesOn;
    item.updatePropertyWithValue('status', isDone ? 'COMPLETED' : 'NEEDS-ACTION');
    if (isDone) {
      // Otherwise it would count from when it was sent, which can be the next day.
      const time = completed_at && this.ical.Time.fromJSDate(new Date(parseTimestamp(completed_at)), true);
      if (time) item.updatePropertyWithValue('completed', time);
      // To some programs a share below that says that it is open.
      if (item.hasProperty('percent-complete')) item.updatePropertyWithValue('percent-complete', 100);
      return;
    }
    // Other programs take either of them for done, whatever the status says.
    item.removeAllProperties('completed');
    item.removeAllProperties('percent-complete');
  }

  private writeUrgency(item: ICAL.Component, isUrgent: boolean): void {
    const others = item
      .getAllProperties('categories')
      .flatMap((property) => property.getValues())
      .filter((name) => name !== 'URGENT');
    const names = isUrgent ? ['URGENT', ...others] : others;
    item.removeAllProperties('categories');
    if (names.length > 0) item.addProperty(new this.ical.Property('categories')).setValues(names);
  }

  /** Some programs write a day, or "00000000" for none, without the mark that the library demands. */
  private parse(text: string): ICAL.Component {
    return this.ical.Component.fromString(text.replace(/^(DUE|DTSTART):(\d{8})$/gim, '$1;VALUE=DATE:$2'));
  }

  /** Of the first property that is there. 0 for what is no time, which the library refuses to read. */
  private readInstant(item: ICAL.Component, ...names: readonly string[]): number {
    const name = names.find((one) => item.hasProperty(one));
    try {
      const time = name && item.getFirstPropertyValue(name);
      return time instanceof this.ical.Time ? time.toJSDate().getTime() : 0;
    } catch {
      return 0;
    }
  }

  private readMoment(property: ICAL.Property, zone = ''): Due | undefined {
    // As it was written: the library counts on from a day or a time that is none, or refuses the whole item.
    const written = String(property.toJSON()[3]);
    const day = toDateText(written.slice(0, 10));
    if (!day) return undefined;
    const time = property.getFirstValue();
    if (!(time instanceof this.ical.Time)) return undefined;
    if (time.isDate) return time.toString();
    if (!toDateText(written)) return day;

    // The library knows only the zones that the object describes itself, and takes any other for the local one. And some programs
    // describe changes of the clocks that a place gave up decades ago, as if they went on.
    const zoneId = String(property.getParameter('tzid') || zone);
    const isNamed = namesPlace(zoneId) || time.zone === this.ical.Timezone.localTimezone;
    const inZone = isNamed ? readInZone(time.toString(), zoneId) : undefined;
    return inZone ?? time.toJSDate();
  }
}

/** An occurrence that was changed alone has a clock of its own. */
function findZone(due: ICAL.Property, item: ICAL.Component): string | undefined {
  const clock = (due.parent ?? item).getFirstPropertyValue(DUE_CLOCK);
  const hasZone = Boolean(due.getParameter('tzid'));
  return hasZone ? undefined : zoneOfClock(String(clock ?? ''), String(due.toJSON()[3]));
}

/** Items of earlier editions get it with their next change. */
function writeSyncId(item: ICAL.Component, { sync_id }: TodoRecord): void {
  const uid = String(item.getFirstPropertyValue('uid'));
  if (readCreation(uid, sync_id) !== undefined) item.updatePropertyWithValue(SYNC_ID, sync_id);
}

function writeDoneOn(item: ICAL.Component, todo: TodoRecord): void {
  if (!isScheduled(todo)) return;
  const last = RepeatUtils.parseCompletions(todo.completions).sort().at(-1);
  if (last) item.updatePropertyWithValue(DONE_ON, last);
  else item.removeAllProperties(DONE_ON);
}

/** By the clocks here, so that a change of the clocks in between moves nothing by an hour. */
function secondsBetween(first: Due, last: Due): number {
  const [from, to] = [first, last].map((time) =>
    Date.parse(time instanceof Date ? `${formatLocalTime(time)}Z` : `${time}T00:00:00Z`),
  );
  return ((to ?? 0) - (from ?? 0)) / 1000;
}

/** Of a repeating item the one that stands for the series, and not an occurrence that was changed. */
function findTodo(calendar: ICAL.Component): ICAL.Component | undefined {
  const items = calendar.getAllSubcomponents('vtodo');
  return items.find((item) => !item.hasProperty('recurrence-id')) ?? items[0];
}
