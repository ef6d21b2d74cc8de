import type { TextKey } from '../i18n/messageKeys';
import type { HomeTodoStats } from './data/useHomeCardData';

/** The greeting for a local hour. Unlike the rail's, it knows the afternoon. */
export function homeGreetingKey(hour: number): TextKey {
  // Night spans midnight, so it is tested first from both ends: 23 and 3 are night. The later
  // tests then need only an upper bound: 13 is noon, 18 is evening.
  if (hour < 6 || hour >= 22) return 'profile.greetingNight';
  if (hour < 12) return 'profile.greetingMorning';
  if (hour < 14) return 'profile.greetingNoon';
  return hour < 18 ? 'profile.greetingAfternoon' : 'profile.greetingEvening';
}

export function summariseDay({ dueToday, overdue }: Pick<HomeTodoStats, 'dueToday' | 'overdue'>): string {
  const today = dueToday > 0 ? `今天还有 ${dueToday} 项待办` : '今天没有待办';
  // The overdue part is added even when nothing is due today: 0 and 2 give "今天没有待办，2 项已逾期".
  return overdue > 0 ? `${today}，${overdue} 项已逾期` : today;
}
