import type ICAL from 'ical.js';
import type { DueDate, TodoRecord } from '../../../common/types/todos/todo';
import { readTime } from '../../utils/time/timeText';
import { type Due, readInZone } from './dueDates';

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
  readonly summary: string;
  readonly description: string;
  readonly due: Due | undefined;
  readonly isCompleted: boolean;
  readonly isImportant: boolean;
  readonly isUrgent: boolean;
}

/** Todos as iCalendar text, and back. */
export class ItemFormat {
  private constructor(private readonly ical: typeof ICAL) {}

  static async load(): Promise<ItemFormat> {
    return new ItemFormat((await import('ical.js')).default); // Most people never need it.
  }

  write(todo: TodoRecord, uid: string): string {
    const calendar = new this.ical.Component('vcalendar');
    calendar.addPropertyWithValue('prodid', '-//Zezar//CalDAV Sync//EN');
    calendar.addPropertyWithValue('version', '2.0');
    const item = new this.ical.Component('vtodo');
    item.addPropertyWithValue('uid', uid);
    for (const field of ITEM_FIELDS) this.writeField(item, todo, field);
    calendar.addSubcomponent(item);
    return `${calendar.toString()}\r\n`;
  }

  /** Puts some fields into another program's item. Its alarms, its repeat rule and all the rest stay. */
  amend(text: string, todo: TodoRecord, fields: readonly ItemField[]): string {
    const calendar = this.ical.Component.fromString(text);
    const item = calendar.getFirstSubcomponent('vtodo');
    if (!item) throw new Error('日历对象中没有待办');
    for (const field of fields) this.writeField(item, todo, field);
    if (item.hasProperty('last-modified')) {
      item.updatePropertyWithValue('last-modified', this.ical.Time.fromJSDate(new Date(), true));
    }
    return `${calendar.toString()}\r\n`;
  }

  /** Nothing for an object without a todo. */
  read(text: string): TodoItem | undefined {
    const item = this.ical.Component.fromString(text).getFirstSubcomponent('vtodo');
    if (!item) return undefined;
    const first = (name: string) => String(item.getFirstPropertyValue(name) ?? '');
    if (!first('uid') || !first('summary')) throw new Error('待办缺少 UID 或标题');
    const priority = Number.parseInt(first('priority'), 10);
    return {
      uid: first('uid'),
      summary: first('summary'),
      description: first('description'),
      due: this.readDue(item),
      isCompleted: first('status') === 'COMPLETED',
      isImportant: priority >= 1 && priority <= 5,
      isUrgent: first('categories').includes('URGENT'),
    };
  }

  private writeField(item: ICAL.Component, todo: TodoRecord, field: ItemField): void {
    const writers: Record<ItemField, () => unknown> = {
      content: () => item.updatePropertyWithValue('summary', toItemText(todo.content)),
      description: () => item.updatePropertyWithValue('description', toItemText(todo.description)),
      due_date: () => this.writeDue(item, todo.due_date),
      is_completed: () => writeStatus(item, Boolean(todo.is_completed)),
      is_important: () => item.updatePropertyWithValue('priority', todo.is_important ? 1 : 9),
      is_urgent: () => this.writeUrgency(item, Boolean(todo.is_urgent)),
    };
    writers[field]();
  }

  private writeDue(item: ICAL.Component, dueDate: DueDate | null): void {
    item.removeAllProperties('due');
    if (!dueDate) return;
    const instant = readTime(dueDate);
    if (Number.isNaN(instant.getTime())) throw new Error(`无法识别的截止时间: ${dueDate}`);
    item.removeAllProperties('duration'); // An item has one or the other.

    // Floating local time, unless the item has a start: servers refuse a DUE of another kind than that.
    const start = item.getFirstProperty('dtstart');
    const hasZone = Boolean(start?.getParameter('tzid')) || String(start?.getFirstValue()).endsWith('Z');
    const due =
      start?.type === 'date'
        ? this.ical.Time.fromDateString(dueDate.slice(0, 10))
        : this.ical.Time.fromJSDate(instant, hasZone);
    item.addPropertyWithValue('due', due);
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

  private readDue(item: ICAL.Component): Due | undefined {
    const property = item.getFirstProperty('due');
    const time = property?.getFirstValue();
    if (!(time instanceof this.ical.Time)) return undefined;
    if (time.isDate) return { instant: new Date(time.toString()), isWholeDay: true };

    // The library knows only the zones that the object describes itself, and takes any other for the local one.
    const zoneId = property?.getParameter('tzid');
    const isUnresolved = typeof zoneId === 'string' && time.zone === this.ical.Timezone.localTimezone;
    const inZone = isUnresolved ? readInZone(time.toString(), zoneId) : undefined;
    return { instant: inZone ?? time.toJSDate(), isWholeDay: false };
  }
}

/** An item can't hold control characters, and a single one would spoil the server's list of the whole calendar. */
export function toItemText(text: string | null): string {
  return (text ?? '').replace(/\r\n?/g, '\n').replace(/(?![\n\t])\p{Cc}/gu, '');
}

function writeStatus(item: ICAL.Component, isCompleted: boolean): void {
  item.updatePropertyWithValue('status', isCompleted ? 'COMPLETED' : 'NEEDS-ACTION');
  if (isCompleted) return;
  // Other programs take either of them for done, whatever the status says.
  item.removeAllProperties('completed');
  item.removeAllProperties('percent-complete');
}
