import { format, isValid } from 'date-fns';
import { HOUR_MS } from '../../../common/durations';
import type { TodoRecord } from '../../../common/types/todos/todo';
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

export interface EventToWrite extends EventTimes {
  readonly summary: string;
  readonly description: string;
  readonly status: string;
}

export interface ListedEvent extends Partial<EventToWrite> {
  readonly id: string;
  readonly updated?: string;
}

type TodoTimes = Pick<TodoRecord, 'due_date' | 'end_date' | 'has_time' | 'item_type'>;

/** Within this, a todo and its event count as written together. */
const IN_STEP_MS = 5000;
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

export function convertEventToTodo(event: ListedEvent, now = new Date()) {
  return {
    content: event.summary || '无标题事件',
    is_completed: event.status === 'cancelled' ? 1 : 0,
    ...decodeDescription(event.description),
    ...parseEventTime(event, now),
  } as const;
}

/** The event wins when it is clearly newer, or when that can't be told. */
export function shouldUpdateLocal({ id, updated_at }: TodoRecord, { updated = '' }: ListedEvent): boolean {
  const local = readTime(String(updated_at).replace(/^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d)$/, '$1T$2Z'));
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
  return { start: moment(start), end: moment(isValid(end) ? end : anHourAfter(start)) };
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

function wholeDays(first: string, last = first): EventTimes {
  return { start: { date: dayIn(first) }, end: { date: dayIn(last) } };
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
