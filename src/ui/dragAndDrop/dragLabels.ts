import type { TodoQuadrant } from '../../../common/types/todos/todo';

export const QUADRANT_LABELS: Readonly<Record<TodoQuadrant, string>> = {
  urgent_important: '重要且紧急',
  not_urgent_important: '重要不紧急',
  urgent_not_important: '紧急不重要',
  not_urgent_not_important: '不紧急不重要',
};

/** The todos of this program carry the word of their two flags; those of others may have a plain level. */
export const PRIORITY_LABELS: Readonly<Record<string, string>> = {
  high: '高优先级',
  medium: '中优先级',
  low: '低优先级',
  urgent: '紧急重要',
  important: '重要不紧急',
  normal: '紧急不重要',
};

export function isQuadrant(value: string | null | undefined): value is TodoQuadrant {
  return !!value && Object.hasOwn(QUADRANT_LABELS, value);
}

/** "3月7日" for 2026-03-07, and "" for anything that is no such date. */
export function formatMonthDay(date: string | null | undefined): string {
  const [, month, day] = /^\d{4}-(\d\d)-(\d\d)$/.exec(date ?? '') ?? [];
  return month && day ? `${Number(month)}月${Number(day)}日` : '';
}
