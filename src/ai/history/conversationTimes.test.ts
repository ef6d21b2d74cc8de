/*
 * Checks both formats of a conversation's time against a fixed now, so that the cases don't depend
 * on the clock.
 */
import { expect, it } from 'vitest';
import { formatConversationAge, formatConversationTime } from './conversationTimes';

const NOW = new Date(2026, 5, 17, 9, 5).getTime();

// Ten hours before 09:05 is 23:05 of the day before: yesterday by the calendar, yet less than a
// whole day.
it.each([
  [0.5, '08:35', '08:35'],
  [10, '昨天', '23:05'],
  [26, '昨天', '昨天'],
  [72, '6/14', '3天前'],
  [168, '6/10', '6月10日'],
])('%d hours ago', (hours, inPanel, inSidebar) => {
  const time = NOW - hours * 3_600_000;
  expect([formatConversationTime(time, NOW), formatConversationAge(time, NOW)]).toEqual([inPanel, inSidebar]);
});
