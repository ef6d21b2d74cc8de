/*
 * Pins down which days the grid holds and how they are shaded, in several time zones.
 */
import { expect, it } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { activityWeeks } from './activityWeeks';

describeInTimeZones('the weeks of activity', () => {
  it.each([
    ['early on a Monday', () => new Date(2026, 3, 6, 0, 0), 1],
    ['late on a Sunday', () => new Date(2026, 3, 12, 23, 59), 7],
  ])('run from a Monday across both changes of the clock, %s', (_case, now, shown) => {
    // 25 weeks before Monday 6 April 2026 is 13 October 2025. The 182 distinct days show that no
    // date is skipped or doubled where the clock changes.
    const weeks = activityWeeks([], now());
    expect([weeks[0]?.[0]?.day, weeks[25]?.[6]?.day]).toEqual(['2025-10-13', '2026-04-12']);
    expect(new Set(weeks.flat().map(({ day }) => day)).size).toBe(182);
    expect(weeks[25]?.filter(({ isFuture }) => !isFuture)).toHaveLength(shown);
  });

  it('are shaded against the busiest day that is shown', () => {
    // With noon of 9 March as now, 10 March is still to come and 1 January 2025 lies before the
    // span, so neither 99 counts. The most is 5: 1 / 5 × 4 = 0.8 rounds up to level 1.
    const counts = { '2025-01-01': 99, '2026-03-08': 1, '2026-03-09': 5, '2026-03-10': 99 };
    const activity = Object.entries(counts).map(([day, count]) => ({ day, count }));
    const cells = activityWeeks(activity, new Date(2026, 2, 9, 12)).flat();
    expect(cells.filter(({ level }) => level > 0)).toMatchObject([
      { title: '3月8日 · 1 条', level: 1 },
      { title: '3月9日 · 5 条', level: 4 },
    ]);
  });
});
