import { isRecord } from '../../../common/isRecord';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { SettingDAO } from '../../dao/SettingDAO';
import { fingerprint } from '../calendars/fingerprint';
import { StoredMap } from '../calendars/StoredMap';
import { EVENT_FIELDS, type EventField, type ListedEvent, readField, TODO_COLUMNS } from './events';

/** Fingerprints of both sides, because neither can be told from the other: an undated todo has an event on some day. */
interface EventRecord {
  readonly todo: Readonly<Record<string, unknown>>;
  readonly event: Readonly<Record<string, unknown>>;
  /** The event was made for the todo, not the other way round. */
  readonly isOwn?: true;
}

const NOTHING: EventRecord = { todo: {}, event: {} };

export type StoredEvents = StoredMap<EventRecord>;

export function openStoredEvents(settings: SettingDAO): StoredEvents {
  return new StoredMap(settings, 'google_calendar_event_records', isEventRecord);
}

/** How the fields of a calendar's events and of their todos were when the two last agreed. */
export class EventRecords {
  constructor(
    private readonly stored: StoredEvents,
    private readonly calendarId: string,
  ) {}

  save(): void {
    this.stored.save();
  }

  load(): void {
    this.stored.load();
  }

  remove(eventId: string): void {
    this.stored.delete(this.nameOf(eventId));
  }

  /** Whether it was ever seen in this calendar. */
  hasEvent(eventId: string): boolean {
    return Object.keys(this.get(eventId).event).length > 0;
  }

  isOwn(eventId: string): boolean {
    return this.get(eventId).isOwn === true;
  }

  setOwn(eventId: string): void {
    this.stored.set(this.nameOf(eventId), { ...this.get(eventId), isOwn: true });
  }

  /** All of them for an event without a record. */
  changedHere(eventId: string, todo: TodoRecord): EventField[] {
    const { todo: agreed } = this.get(eventId);
    return EVENT_FIELDS.filter((field) => agreed[field] !== fingerprintOfTodo(todo, field));
  }

  changedThere(event: ListedEvent): EventField[] {
    const { event: agreed } = this.get(event.id);
    return EVENT_FIELDS.filter((field) => agreed[field] !== fingerprint(readField(event, field)));
  }

  setTodo(eventId: string, todo: TodoRecord, fields: readonly EventField[] = EVENT_FIELDS): void {
    const record = this.get(eventId);
    const agreed = Object.fromEntries(fields.map((field) => [field, fingerprintOfTodo(todo, field)]));
    this.stored.set(this.nameOf(eventId), { ...record, todo: { ...record.todo, ...agreed } });
  }

  setEvent(event: ListedEvent, fields: readonly EventField[] = EVENT_FIELDS): void {
    const record = this.get(event.id);
    const agreed = Object.fromEntries(fields.map((field) => [field, fingerprint(readField(event, field))]));
    this.stored.set(this.nameOf(event.id), { ...record, event: { ...record.event, ...agreed } });
  }

  private get(eventId: string): EventRecord {
    return this.stored.get(this.nameOf(eventId)) ?? NOTHING;
  }

  private nameOf(eventId: string): string {
    return `${this.calendarId} ${eventId}`;
  }
}

function fingerprintOfTodo(todo: TodoRecord, field: EventField): string {
  return fingerprint(TODO_COLUMNS[field].map((column) => todo[column]));
}

function isEventRecord(value: unknown): value is EventRecord {
  return isRecord(value) && isRecord(value.todo) && isRecord(value.event);
}
