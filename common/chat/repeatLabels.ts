import type { AutomationRepeat } from '../types/ai/automation';

/** How often a scheduled task runs, in words. */
export const REPEAT_LABELS: Readonly<Record<string, string>> = {
  once: '一次',
  daily: '每天',
  weekdays: '每个工作日',
  weekly: '每周',
  monthly: '每月',
} satisfies Record<AutomationRepeat, string>;
