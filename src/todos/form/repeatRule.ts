/*
 * Puts a repeat rule into words and works out the rule that follows from a change. No rule is
 * altered in place: toggling a weekday goes through the same function as other changes, so
 * interval and days are settled in one spot. Weekdays travel as numbers joined by commas and are
 * read back against the list of seven.
 */
import type { RepeatType } from '../../../common/types/todos/todo';
import { clamp } from '../../utils/clamp';
import type { RepeatRule } from './todoFormValues';

/** The types on offer. `unit` is what their interval counts. */
export const REPEAT_TYPES: readonly { type: RepeatType; label: string; unit?: string }[] = [
  { type: 'none', label: '不重复' },
  { type: 'daily', label: '每天', unit: '天' },
  { type: 'weekly', label: '每周', unit: '周' },
  { type: 'monthly', label: '每月', unit: '月' },
  { type: 'yearly', label: '每年', unit: '年' },
];

export const WEEKDAYS = [...'一二三四五六日'].map((name, index) => ({ day: index + 1, name }));

export const MAX_INTERVAL = 365;

export function repeatUnit({ repeat_type }: RepeatRule): string | undefined {
  return REPEAT_TYPES.find(({ type }) => type === repeat_type)?.unit;
}

/**
 * Filtering the seven days gives week order without duplicates and drops what is no weekday: "" is
 * read as 0 and "31" as 31, so both lead to an empty list.
 */
export function chosenWeekdays({ repeat_days }: RepeatRule): readonly number[] {
  const named = repeat_days.split(',').map(Number);
  return WEEKDAYS.map(({ day }) => day).filter((day) => named.includes(day));
}

/** Such as "每2周的周一、周三". */
export function describeRepeatRule(rule: RepeatRule): string {
  if (rule.repeat_type === 'none') return '不重复';
  const unit = repeatUnit(rule);
  if (!unit) return '自定义';
  const interval = rule.repeat_interval ?? 1;
  const period = `每${interval > 1 ? interval : ''}${unit}`;
  const chosen = rule.repeat_type === 'weekly' ? chosenWeekdays(rule) : [];
  const names = WEEKDAYS.filter(({ day }) => chosen.includes(day)).map(({ name }) => `周${name}`);
  return names.length > 0 ? `${period}的${names.join('、')}` : period;
}

/** The whole rule after a change. The days belong to their type: weekdays, or the day to which it comes back each month. */
export function changeRepeatRule(rule: RepeatRule, change: Partial<RepeatRule>): RepeatRule {
  const { repeat_type, repeat_interval, repeat_days } = { ...rule, ...change };
  return {
    repeat_type,
    repeat_interval: repeat_type === 'none' ? null : (repeat_interval ?? 1),
    repeat_days: repeat_type === rule.repeat_type ? repeat_days : '',
  };
}

export function toggleWeekday(rule: RepeatRule, day: number): RepeatRule {
  const chosen = chosenWeekdays(rule);
  // The default sort compares as text, which is enough for the single digits 1 to 7.
  const days = chosen.includes(day) ? chosen.filter((other) => other !== day) : [...chosen, day].sort();
  return changeRepeatRule(rule, { repeat_days: days.join(',') });
}

/**
 * Text without a number gives NaN and, like "0", falls back to 1. "-4" gets past `||` and is
 * raised to 1 by the clamp.
 */
export function readInterval(text: string): number {
  return clamp(Number.parseInt(text, 10) || 1, 1, MAX_INTERVAL);
}
