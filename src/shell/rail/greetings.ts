/*
 * Supplies the avatar's greetings: a fixed set for Christmas mode, otherwise a text key by the
 * hour.
 */
import type { TextKey } from '../../i18n/messageKeys';

export const CHRISTMAS_GREETINGS = [
  '🎄 圣诞快乐',
  '🎅 Ho Ho Ho!',
  '✨ Merry Christmas!',
  '🎁 愿你的圣诞充满欢乐',
  '\u2744\uFE0F 祝你幸福安康',
  '🌟 愿圣诞之光照亮你的心',
] as const;

/** The greeting for a local hour. */
export function greetingKey(hour: number): TextKey {
  // Night runs across midnight, so it takes both ends of the day: 22 to 5.
  if (hour < 6 || hour >= 22) return 'profile.greetingNight';
  if (hour < 12) return 'profile.greetingMorning';
  return hour < 18 ? 'profile.greetingNoon' : 'profile.greetingEvening';
}
