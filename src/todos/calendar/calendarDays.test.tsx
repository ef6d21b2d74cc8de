import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { subscribeNotify, type ToastEvent } from '../../ui/notify/notify';
import { formatFocusLong, formatFocusShort } from './focusTimes';
import { buildMonthGrid } from './monthGrid';
import { moveNoteToDay } from './moveNoteToDay';
import { buildNoteDayIndex } from './noteCalendar';
import { buildTodoDayIndex } from './todoDays';

/**
 * A text with a time but no zone is read as local time. A bare date would be read as UTC and could
 * land on the day before.
 */
const utc = (localTime: string) => new Date(localTime).toISOString();
/**
 * Without a second time the note counts as not touched since it was written.
 */
const note = (id: number, created: string, updated = created) =>
  toPageNote(noteRecord({ id, created_at: utc(created), updated_at: utc(updated) }));

// Runs after a failed test too, so the clock set in one case doesn't reach the next.
afterEach(() => void vi.useRealTimers());

describeInTimeZones('the days of the calendar', () => {
  it.each([
    ['2026-02-10', 4, '2026-02-01', '2026-02-28'],
    ['2026-03-31', 5, '2026-03-01', '2026-04-04'],
    ['2026-05-01', 6, '2026-04-26', '2026-06-06'],
    ['2026-10-25', 5, '2026-09-27', '2026-10-31'],
  ])('shows the month of %s in %i weeks', (day, weeks, first, last) => {
    // Half an hour before midnight, a slip into UTC could land on the next day, and for 31 March
    // in the next month.
    const keys = buildMonthGrid(new Date(`${day}T23:30`)).map(({ key }) => key);
    // The set shows up a day listed twice, as can happen where clocks change: 35 cells would then
    // hold 34 keys. February 2026 begins on a Sunday and has 28 days, so four weeks are enough.
    expect([new Set(keys).size, keys[0], keys.at(-1)]).toEqual([weeks * 7, first, last]);
  });

  it('marks today only in its own month', () => {
    // The grid of March runs to 4 April and so contains this day, but must not mark it.
    const now = new Date(2026, 3, 2);
    const todays = (month: number) => buildMonthGrid(new Date(2026, month), now).filter((day) => day.isToday);
    expect([todays(2).length, todays(3).length]).toEqual([0, 1]);
  });

  it('puts todos on their local day, and repeating ones also on the days they were done', () => {
    const index = buildTodoDayIndex([
      todoRecord({ id: 1, due_date: '2026-03-05' }),
      todoRecord({ id: 2, due_date: utc('2026-03-05T23:30') }),
      todoRecord({ id: 3, due_date: utc('2026-03-06T00:30'), completions: '["2026-03-04"]' }),
      todoRecord({
        id: 4,
        due_date: '2026-03-05T00:10:00',
        repeat_type: 'daily',
        completions: '["2026-03-04","2026-03-05"]',
      }),
      todoRecord({ id: 5 }),
    ]);
    const ids = Object.fromEntries([...index].map(([day, todos]) => [day, todos.map(({ id }) => id)]));
    expect(ids).toEqual({ '2026-03-04': [4], '2026-03-05': [1, 2, 4], '2026-03-06': [3] });
  });

  it('lists a note once on each day, and never as edited on the day it was written', () => {
    const late = note(1, '2026-03-03T23:50', '2026-03-05T00:10');
    const early = note(2, '2026-03-03T00:10', '2026-03-03T23:00');
    // Note 1 is logged on the day it was written, where it must not count as edited. On the 5th
    // both the log and its last update name it, yet it is listed once. The deleted note 3 and the
    // unknown id are dropped.
    const log = {
      '2026-03-03': ['note-1'],
      '2026-03-04': ['note-1', 'note-3', 'gone'],
      '2026-03-05': ['note-1'],
    };
    const deleted = { ...note(3, '2026-03-03T12:00'), is_deleted: 1 } as const;
    // The later note goes in first, so this also checks that written notes are put in order of
    // time.
    expect(Object.fromEntries(buildNoteDayIndex([late, early, deleted], log))).toEqual({
      '2026-03-03': { created: [early, late], edited: [] },
      '2026-03-04': { created: [], edited: [late] },
      '2026-03-05': { created: [], edited: [late] },
    });
  });

  it.each([
    ['2026-03-31', ['2026-03-31T23:00', '2026-03-01T23:00'], '已把「未命名笔记」移到 3 月 31 日'],
    ['2026-04-10', ['2026-04-10T10:00', '2026-03-01T23:00'], '已把「未命名笔记」移到 4 月 10 日'],
    ['2026-04-11', [], '不能把笔记移到未来的日子'],
    ['2026-03-01', [], undefined],
  ])('moves a note of 1 March, 23:00 to %s and back', async (day, times, message) => {
    // Now is 10:00 on 10 April. A move to 31 March keeps the note's 23:00, but on 10 April that
    // would lie ahead, so the present time is taken instead. The next day is refused with a
    // message, and the note's own day does nothing.
    vi.setSystemTime(new Date('2026-04-10T10:00'));
    const core = startFakeCore({ 'note:update': (id) => ({ success: true, data: noteRecord({ id }) }) });
    const toasts: ToastEvent[] = [];
    const stop = subscribeNotify((event) => event.type === 'toast' && toasts.push(event));
    await moveNoteToDay(note(1, '2026-03-01T23:00'), new Date(`${day}T00:00`));
    // Stopped before the undo, so just the toasts of the move itself are collected.
    stop();
    // Takes the move back, which is the second time in each list. Nothing is awaited before the
    // check, so the undo has to send its request at once.
    toasts[0]?.action?.onClick();
    expect(toasts[0]?.message).toBe(message);
    expect(core.asked('note:update')).toEqual(times.map((time) => [1, { created_at: utc(time) }]));
  });
});

it.each([
  [59, '1分', '0分钟'],
  [3570, '1小时', '59分钟'],
  [3660, '1小时', '1小时1分钟'],
  [5400, '1.5小时', '1小时30分钟'],
  [7200, '2小时', '2小时'],
])('writes %i seconds of focus as %s and %s', (seconds, short, long) => {
  // The short form rounds and the long one cuts off: 3570 seconds are 59.5 minutes, written as 1小时
  // and as 59分钟.
  const { value, unit } = formatFocusShort(seconds);
  expect([`${value}${unit}`, formatFocusLong(seconds)]).toEqual([short, long]);
});
