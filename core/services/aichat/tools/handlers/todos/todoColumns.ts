import { partTags } from '../../../../../../common/parseTags';
import type { ToolArguments } from '../../../../../../common/types/ai/conversation';
import type { TodoColumns } from '../../../../../../common/types/todos/todo';
import { textOf, wholeNumber } from '../../../../../utils/givenValues';
import { isEnabledSetting } from '../../../../../utils/isEnabledSetting';
import { readTime } from '../../../../../utils/time/timeText';
import { toDueDate } from '../../../../todos/normalise';

export const REPEAT_TYPES = ['none', 'daily', 'weekly', 'monthly', 'yearly'] as const;

export type TodoCreateData = TodoColumns & { readonly content: string };

/** The columns of a todo as the model described it. Throws for a due date or weekdays that are none. */
export function buildTodoCreateData(item: ToolArguments): TodoCreateData {
  return {
    content: textOf(item.content),
    description: textOf(item.description),
    due_date: toDueDate(textOf(item.due_date).trim()),
    is_important: isEnabledSetting(item.is_important) ? 1 : 0,
    is_urgent: isEnabledSetting(item.is_urgent) ? 1 : 0,
    tags: textOf(partTags(item.tags)),
    ...normalizeRepeat(item),
  };
}

/** The repeat rule as it is stored, which is also what the card has to show. */
export function normalizeRepeat(item: ToolArguments): TodoColumns {
  const type = REPEAT_TYPES.find((known) => known === item.repeat_type) ?? 'none';
  return {
    repeat_type: type,
    repeat_interval: type === 'none' ? 1 : toInterval(item.repeat_interval),
    repeat_days: type === 'weekly' ? toWeekdays(item.repeat_days) : '',
    is_recurring: type === 'none' ? 0 : 1,
  };
}

/** Models fill in every field. */
const NOTHING = /^(?:0|none|null|\[\])?$/i;
const WEEK = [1, 2, 3, 4, 5, 6, 7];

/**
 * The weekdays as a todo keeps them. Models also write "1-5", and 0 for Sunday. Without those that it doesn't know, a todo
 * would come on other days than the user was told.
 */
export function toWeekdays(given: unknown): string {
  const text = textOf(given);
  const unknown = new Error(`重复的星期无法识别：${text}。请写成 1 到 7，1 是周一，7 是周日`);
  const days = (text.match(/[^\s,，、;；[\]"']+/g) ?? []).flatMap((part) => {
    const [, from, to = from] = /^(\d)(?:[-–~至到](\d))?$/.exec(part) ?? [];
    if (from === undefined) throw unknown;
    return WEEK.filter((day) => (day >= Number(from) && day <= Number(to)) || (day === 7 && from === '0'));
  });
  if (text.trim() !== '' && days.length === 0) throw unknown;
  return WEEK.filter((day) => days.includes(day)).join(',');
}

/** "2 weeks" counts as 2. */
export function toInterval(given: unknown): number {
  const interval = NOTHING.test(textOf(given)) ? 1 : Number.parseInt(textOf(given), 10);
  if (Number.isNaN(interval)) throw new Error(`重复间隔无法识别：${textOf(given)}。请写成数字`);
  return wholeNumber(interval, { fallback: 1, max: 365 });
}

/** Models write a day as its first second, at which it would be overdue. */
export function toMeantDate(given: string): string {
  const date = given.trim();
  const [, day] = /^(\d{4}-\d\d-\d\d)[T ]00:00:00(?:\.0+)?(?:Z|[+-]\d\d:\d\d)?$/.exec(date) ?? [];
  // In another zone than the user's it is a time.
  return day && readTime(date).getTime() === readTime(`${day}T00:00:00`).getTime() ? day : date;
}

/** "once" is what a scheduled task is called that doesn't repeat. */
export function readRepeatType(given: unknown): unknown {
  return given === 'once' || given === 'null' ? 'none' : given;
}

/** Refuses a rule of which a part would be passed over: the todo would come on other days, or only once. */
export function expectRepeat({ repeat_type: type, repeat_days, due_date }: ToolArguments): void {
  if (type && !REPEAT_TYPES.some((known) => known === type))
    throw new Error(
      `重复方式无法识别：${textOf(type)}。可用的有 ${REPEAT_TYPES.join('、')}；每个工作日是 weekly 加 repeat_days "1,2,3,4,5"`,
    );
  const days = textOf(repeat_days).trim();
  if (type === 'none' || type === 'weekly' || NOTHING.test(days)) return;
  const isSame =
    type === 'daily'
      ? toWeekdays(days) === WEEK.join(',')
      : Number(days) === Number(/^\d{4}-\d\d-(\d\d)/.exec(textOf(due_date))?.[1]);
  if (!isSame)
    throw new Error('repeat_days 只能和 repeat_type "weekly" 一起用；每月、每年在哪一天，由 due_date 决定');
}
