import { isRecord } from '../../../../common/isRecord';
import { textOf } from '../../../utils/givenValues';
import { trimmedText } from '../trimmedText';
import { WidgetError } from '../WidgetError';
import { nextOccurrence, REPEATS, type Repeat } from './nextOccurrence';

export const MAX_DATA_LENGTH = 2000;

export interface ScheduleItem {
  /** Chosen by the widget, and unique within its instance. */
  readonly id: string;
  /** When it is due next. */
  readonly at: number;
  readonly repeat: Repeat | null;
  /** On which day of the month it was asked for, also where a shorter month has it earlier. */
  readonly day?: number;
  readonly title: string;
  readonly body: string;
  /** An object, a list or null. */
  readonly data: unknown;
}

/** The reminder that a widget asks for. */
export function readScheduleItem(input: Readonly<Record<string, unknown>>, now: number): ScheduleItem {
  const id = textOf(input.id);
  if (!/^[\w-]{1,64}$/.test(id)) throw invalid('提醒 id 只能包含字母、数字、下划线和短横线，最长 64 个字符');
  const at = typeof input.at === 'number' ? input.at : readTime(input.at);
  if (!isTime(at)) throw invalid('提醒时间 at 无效');
  const repeat = REPEATS.find((word) => word === input.repeat) ?? null;
  if (input.repeat && !repeat) throw invalid(`repeat 只能是 ${REPEATS.join(' / ')}`);
  if (!repeat && at <= now) throw invalid('一次性提醒的时间必须晚于现在');
  const { title, body } = readNotice(input);
  if (!title) throw invalid('提醒需要 title');
  return {
    id,
    at: repeat ? nextOccurrence(at, repeat, now) : at,
    repeat,
    ...(repeat === 'monthly' && { day: new Date(at).getDate() }),
    title,
    body,
    data: readData(input.data),
  };
}

/** The texts of a notification. */
export function readNotice({ title, body }: Readonly<Record<string, unknown>>) {
  return { title: trimmedText(textOf(title), 100), body: trimmedText(textOf(body), 300) };
}

/** A damaged entry is passed over, and stops no other reminder. */
export function readStoredItems(stored: unknown): ScheduleItem[] {
  return Array.isArray(stored) ? stored.filter(isStoredItem) : [];
}

function isStoredItem(item: unknown): item is ScheduleItem {
  if (!isRecord(item) || typeof item.at !== 'number' || !isTime(item.at)) return false;
  return !item.repeat || REPEATS.some((word) => word === item.repeat);
}

function readTime(value: unknown): number {
  return value instanceof Date ? value.getTime() : Date.parse(textOf(value));
}

function isTime(milliseconds: number): boolean {
  return !Number.isNaN(new Date(milliseconds).getTime());
}

/** What is too long no longer parses, which fails the call. */
function readData(data: unknown): unknown {
  return data && typeof data === 'object' ? JSON.parse(JSON.stringify(data).slice(0, MAX_DATA_LENGTH)) : null;
}

function invalid(message: string): WidgetError {
  return new WidgetError('INVALID_PARAMS', message);
}
