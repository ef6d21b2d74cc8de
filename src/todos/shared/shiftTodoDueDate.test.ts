import { expect, it } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { shiftTodoDueDate } from './shiftTodoDueDate';

/**
 * Text with a time but no zone is read as local time, so the expected instants fit whatever zone
 * the test runs in. A date alone would be read as UTC midnight, hence the T00:00 in the cases
 * below.
 */
const local = (text: string) => new Date(text).toISOString();

// Clocks change on 8 March in New York and on 29 March in Berlin.
describeInTimeZones('moving a todo to another day', () => {
  it.each([
    [
      'a date stays a date',
      { due_date: '2026-03-07', has_time: 0 },
      '2026-03-30',
      { due_date: '2026-03-30', has_time: 0 },
    ],
    ['without a due date', {}, new Date('2026-03-30T23:30'), { due_date: '2026-03-30', has_time: 0 }],
    [
      'the time of day stays across a clock change',
      { due_date: local('2026-03-07T23:30'), has_time: 1 },
      '2026-03-30',
      { due_date: local('2026-03-30T23:30'), has_time: 1 },
    ],
    [
      'backwards, with a time without a zone and no flag',
      { due_date: '2026-03-30T00:15:00' },
      '2026-03-07',
      { due_date: local('2026-03-07T00:15'), has_time: 1 },
    ],
    [
      'the flag decides',
      { due_date: '2026-03-10', has_time: 1 },
      '2026-03-12',
      { due_date: local('2026-03-12T00:00'), has_time: 1 },
    ],
    [
      'the end moves along in its own form',
      { due_date: '2026-12-30', has_time: 0, end_date: local('2026-12-31T18:00') },
      '2027-01-01',
      { due_date: '2027-01-01', has_time: 0, end_date: local('2027-01-02T18:00') },
    ],
    ['its own day', { due_date: local('2026-03-10T23:30'), has_time: 1 }, '2026-03-10', null],
    ['no day', { due_date: '2026-03-10' }, 'soon', null],
    ['a due date that is none', { due_date: 'soon' }, '2026-03-10', null],
  ])('%s', (_name, todo, target, patch) => {
    expect(shiftTodoDueDate(todo, target)).toEqual(patch);
  });
});
