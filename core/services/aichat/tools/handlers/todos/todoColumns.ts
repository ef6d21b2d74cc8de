import { partTags } from '../../../../../../common/parseTags';
import type { ToolArguments } from '../../../../../../common/types/ai/conversation';
import type { TodoColumns } from '../../../../../../common/types/todos/todo';
import { textOf, wholeNumber } from '../../../../../utils/givenValues';
import { isEnabledSetting } from '../../../../../utils/isEnabledSetting';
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

function normalizeRepeat(item: ToolArguments): TodoColumns {
  const type = REPEAT_TYPES.find((known) => known === item.repeat_type) ?? 'none';
  if (type === 'weekly') expectWeekdays(item.repeat_days);
  const days = textOf(item.repeat_days)
    .split(/[,，、]/)
    .map((day) => Number.parseInt(day, 10));
  return {
    repeat_type: type,
    repeat_interval: wholeNumber(Number.parseInt(textOf(item.repeat_interval), 10), {
      fallback: 1,
      max: 365,
    }),
    repeat_days: type === 'weekly' ? [1, 2, 3, 4, 5, 6, 7].filter((day) => days.includes(day)).join(',') : '',
    is_recurring: type === 'none' ? 0 : 1,
  };
}

/** Without any that it knows, a todo would repeat on the weekday on which it was made. */
export function expectWeekdays(given: unknown): void {
  const days = textOf(given);
  if (days.trim() !== '' && !/(?:^|[,，、])\s*[1-7](?!\d)/.test(days))
    throw new Error(`重复的星期无法识别：${days}。请写成 1 到 7，1 是周一，7 是周日`);
}
