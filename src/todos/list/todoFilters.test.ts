/*
 * Checks filterRows and sortRows on eight shared rows at a fixed noon, comparing ids in their
 * order. The dates lie close to the limits of a day and of a week, where time zones and the change
 * of clocks matter.
 */
import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { filterRows, NO_FILTERS, type TodoFilters } from './todoFilters';
import { sortRows, type TodoRow, toRow } from './todoRows';

const ids = (rows: readonly TodoRow[]) => rows.map(({ id }) => id);

describeInTimeZones('the rows of the todo list', () => {
  // In New York this day has 23 hours.
  const now = new Date(2026, 2, 8, 12);
  // Row 2 has an unreadable date, row 6 a tag that merely contains "b", and row 7 fell due one
  // minute before now.
  const rows = [
    todoRecord({ id: 1, due_date: '2026-03-15', tags: 'a, b', created_at: '2026-01-01 09:00:00' }),
    todoRecord({ id: 2, due_date: 'soon', created_at: '2026-01-01T08:00:00.000Z' }),
    todoRecord({ id: 3, due_date: '2026-03-09', tags: 'b', is_completed: 1 }),
    todoRecord({ id: 4, due_date: '2026-03-08', is_urgent: 1 }),
    todoRecord({ id: 5, due_date: new Date(2026, 2, 7, 23, 59).toISOString(), is_important: 1 }),
    todoRecord({ id: 6, tags: 'ab' }),
    todoRecord({ id: 7, due_date: new Date(2026, 2, 8, 11, 59).toISOString() }),
    todoRecord({ id: 8, due_date: '2026-03-07', is_completed: 1 }),
  ].map((todo) => toRow(todo));

  // Row 1 is due exactly seven days on and so falls outside "7d". Row 7 is both overdue and due
  // today.
  it.each<[Partial<TodoFilters>, number[]]>([
    [{ dues: ['today', 'none'] }, [2, 4, 6, 7]],
    [{ dues: ['overdue'] }, [5, 7]],
    [{ dues: ['7d'] }, [3, 4, 7]],
    [{ tags: ['b'] }, [1, 3]],
    [{ tags: ['b'], statuses: ['pending'] }, [1]],
    [{ priorities: ['normal'] }, [4]],
  ])('are filtered by %o', (chosen, expected) => {
    expect(ids(filterRows(rows, { ...NO_FILTERS, ...chosen }, now))).toEqual(expected);
  });

  // By due date, rows 2 and 6 come last, as an unreadable date counts like none.
  it.each([
    ['priority', [5, 4, 1, 2, 3, 6, 7, 8]],
    ['dueDate', [8, 5, 4, 7, 3, 1, 2, 6]],
    ['createdAt', [1, 2, 3, 4, 5, 6, 7, 8]],
  ] as const)('are sorted by %s', (order, expected) => {
    expect(ids(sortRows(rows, order))).toEqual(expected);
  });
});
