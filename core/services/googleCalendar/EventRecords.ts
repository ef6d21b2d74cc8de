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
}

const NOTHING: EventRecord = { todo: {}, event: {} };

/** How the fields of each event and of its todo were when the two last agreed. */
export class EventRecords {
  private readonly records: StoredMap<EventRecord>;

  constructor(settings: SettingDAO) {
    this.records = new StoredMap(settings, 'google_calendar_event_records', isEventRecord);
  }

  save(): void {
    this.records.save();
  }

  remove(eventId: string): void {
    this.records.delete(eventId);
  }

  /** All of them for an event without a record. */
  changedHere(eventId: string, todo: TodoRecord): EventField[] {
    const { todo: agreed } = this.records.get(eventId) ?? NOTHING;
    return EVENT_FIELDS.filter((field) => agreed[field] !== fingerprintOfTodo(todo, field));
  }

  changedThere(event: ListedEvent): EventField[] {
    const { event: agreed } = this.records.get(event.id) ?? NOTHING;
    return EVENT_FIELDS.filter((field) => agreed[field] !== fingerprint(readField(event, field)));
  }

  setTodo(eventId: string, todo: TodoRecord, fields: readonly EventField[] = EVENT_FIELDS): void {
    const record = this.records.get(eventId) ?? NOTHING;
    const agreed = Object.fromEntries(fields.map((field) => [field, fingerprintOfTodo(todo, field)]));
    this.records.set(eventId, { ...record, todo: { ...record.todo, ...agreed } });
  }

  setEvent(event: ListedEvent, fields: readonly EventField[] = EVENT_FIELDS): void {
    const record = this.records.get(event.id) ?? NOTHING;
    const agreed = Object.fromEntries(fields.map((field) => [field, fingerprint(readField(event, field))]));
    this.records.set(event.id, { ...record, event: { ...record.event, ...agreed } });
  }
}

function fingerprintOfTodo(todo: TodoRecord, field: EventField): string {
  return fingerprint(TODO_COLUMNS[field].map((column) => todo[column]));
}

function isEventRecord(value: unknown): value is EventRecord {
  return isRecord(value) && isRecord(value.todo) && isRecord(value.event);
}
