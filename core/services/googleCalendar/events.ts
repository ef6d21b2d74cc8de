import { format, isValid } from 'date-fns';
import { HOUR_MS } from '../../../common/durations';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { markStoredTime } from '../../utils/time/storedTime';
import { readTime } from '../../utils/time/timeText';
import { decodeDescription, encodeDescription } from './description';

/** A whole day has `date`, a moment `dateTime`. */
export interface EventTime {
  readonly date?: string;
  readonly dateTime?: string;
  readonly timeZone?: string;
}

interface EventTimes {
  readonly start: EventTime;
  readonly end: EventTime;
}

/** What only programs see. */
export interface EventNotes {
  readonly zezarSyncId?: string;
  /** The mark of a description that is Markdown. */
  readonly zezarMarkdown?: string;
  /** Its todo comes again after each tick. */
  readonly zezarRepeats?: string;
}

interface WithNotes {
  readonly extendedProperties?: { readonly private?: EventNotes };
}

export interface EventToWrite extends EventTimes, WithNotes {
  readonly summary: string;
  readonly description: string;
  readonly status: string;
}

/** What of an event and its todo changes together. */
export const EVENT_FIELDS = ['summary', 'description', 'status', 'times'] as const;
export type EventField = (typeof EVENT_FIELDS)[number];

export const TODO_COLUMNS = {
  summary: ['content'],
  description: ['description', 'is_important', 'is_urgent', 'tags'],
  status: ['is_completed'],
  times: ['due_date', 'end_date', 'has_time', 'item_type'],
} as const satisfies Record<EventField, readonly (keyof TodoRecord)[]>;

type Nullable<Fields> = { readonly [Name in keyof Fields]: Fields[Name] | null };

export interface EventPatch extends WithNotes {
  readonly summary?: string;
  readonly description?: string;
  /** A key that is left out would stay, and an event can't have both a day and a time. */
  readonly start?: Nullable<Required<EventTime>>;
  readonly end?: Nullable<Required<EventTime>>;
}

export interface ListedEvent extends Partial<EventToWrite> {
  readonly id: string;
  readonly created?: string;
  readonly updated?: string;
}

type TodoTimes = Pick<TodoRecord, 'due_date' | 'end_date' | 'has_time' | 'item_type'>;

/** Within this, a todo and its event count as written together. */
const IN_STEP_MS = 5000;
const NO_TIME = { date: null, dateTime: null, timeZone: null } as const;
/** Only a label: the offset in the time itself decides the moment. */
const TIME_ZONE = 'Asia/Shanghai';

export function convertTodoToEvent(todo: TodoRecord, now = new Date()): EventToWrite {
  return {
    summary: todo.content,
    description: encodeDescription(todo),
    status: todo.is_completed ? 'cancelled' : 'confirmed',
    ...getEventTimeFields(todo, now),
  };
}

export function convertEventToTodo(
  event: ListedEvent,
  readText?: (text: string) => string,
  now = new Date(),
) {
  return {
    content: event.summary || '无标题事件',
    is_completed: event.status === 'cancelled' ? 1 : 0,
    ...decodeDescription(event.description, readText),
    ...parseEventTime(event, now),
  } as const;
}

/** The status stays as it is: an event that was deleted at Google would come back. */
export function createPatch(todo: TodoRecord, fields: readonly EventField[]): EventPatch {
  const { summary, description, start, end } = convertTodoToEvent(todo);
  return {
    ...(fields.includes('summary') && { summary }),
    ...(fields.includes('description') && { description }),
    ...(fields.includes('times') && { start: { ...NO_TIME, ...start }, end: { ...NO_TIME, ...end } }),
  };
}

/** In a form that stays the same whatever time zone Google answers in. */
export function readField(event: ListedEvent, field: EventField): unknown {
  if (field !== 'times') return event[field] ?? '';
  return [event.start, event.end].map((time) => time?.date ?? new Date(time?.dateTime ?? '').getTime());
}

/** The event wins when it is clearly newer, or when that can't be told. */
export function shouldUpdateLocal({ id, updated_at }: TodoRecord, { updated = '' }: ListedEvent): boolean {
  const local = readTime(markStoredTime(String(updated_at)));
  const lead = readTime(updated).getTime() - local.getTime();
  console.log(`[GoogleCalendar] 待办 ${id}: 本地 ${updated_at}, 远程 ${updated}, 相差 ${lead} ms`);
  return Number.isNaN(lead) || lead > IN_STEP_MS;
}

function getEventTimeFields({ due_date, end_date, has_time }: TodoRecord, now: Date): EventTimes {
  const today = wholeDays(now.toISOString());
  if (!due_date) return today;
  if (!has_time) return wholeDays(due_date, end_date || due_date);

  const start = readTime(due_date);
  if (!isValid(start)) return today;
  const end = readTime(end_date ?? '');
  return { start: moment(start), end: moment(end >= start ? end : anHourAfter(start)) };
}

function parseEventTime({ start, end }: ListedEvent, now: Date): TodoTimes {
  if (start?.date) {
    return { due_date: start.date, end_date: end?.date ?? start.date, has_time: 0, item_type: 'todo' };
  }
  if (!start?.dateTime) {
    return { due_date: dayIn(now.toISOString()), end_date: null, has_time: 0, item_type: 'todo' };
  }
  const from = new Date(start.dateTime);
  const until = end?.dateTime ? new Date(end.dateTime) : anHourAfter(from);
  return { due_date: from.toISOString(), end_date: until.toISOString(), has_time: 1, item_type: 'event' };
}

/** An end before the start counts as none. Google would refuse it. */
function wholeDays(first: string, last = first): EventTimes {
  const [start, end] = [dayIn(first), dayIn(last)];
  const isBackwards = end < start;
  return { start: { date: start }, end: { date: isBackwards ? start : end } };
}

function dayIn(text: string): string {
  return text.replace(/T.*/, '');
}

function moment(instant: Date): EventTime {
  return { dateTime: format(instant, "yyyy-MM-dd'T'HH:mm:ssxxx"), timeZone: TIME_ZONE };
}

function anHourAfter(instant: Date): Date {
  return new Date(instant.getTime() + HOUR_MS);
}
