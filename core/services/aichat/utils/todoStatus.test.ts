/*
 * Checks the labels of due dates around one fixed noon, in several time zones, since a day must be
 * the user's and not that of UTC.
 */
import { expect, test } from 'vitest';
import { describeInTimeZones } from '../../../../common/testTimeZones';
import { getTodoTemporalStatus } from './todoStatus';

describeInTimeZones('the status of a todo', () => {
  test("follows the user's own calendar", () => {
    // Month 2 is March. The ISO strings are in UTC and may name another day than the local one.
    const at = (day: number, hour: number) => new Date(2026, 2, day, hour);
    const dues = [
      '2026-03-05',
      at(6, 1).toISOString(),
      at(6, 23).toISOString(),
      '2026-03-13',
      '2026-03-14',
      null,
    ];
    const labels = dues.map(
      (due_date) => getTodoTemporalStatus({ due_date, is_completed: 0 }, at(6, 12)).label,
    );
    expect(labels).toEqual(['已过期 1 天', '今天已过期', '今天到期', '7 天后到期', '未来待办', '无截止日期']);
    expect(getTodoTemporalStatus({ due_date: '2020-01-01', is_completed: 1 })).toMatchObject({
      label: '已完成',
      isOverdue: false,
    });
  });
});
