/*
 * Tests the reminders through the calls a widget makes, and `nextOccurrence` directly where only
 * the arithmetic counts. Each test starts with the fake clock at `NOW`; those about delivery move
 * it, start the scheduler and let its timer run.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { HOUR_MS } from '../../../../common/durations';
import { useWidgets } from '../testWidgets';
import { nextOccurrence } from './nextOccurrence';

const NOW = new Date(2026, 0, 10, 9).getTime();
const world = useWidgets();
beforeEach(() => void vi.useFakeTimers({ now: NOW }));

/**
 * `set` fills in a valid one-off reminder an hour ahead, so a test names only the fields it is
 * about.
 */
function addWidget() {
  const widget = world.add({ permissions: ['notify'] });
  const set = (item: object) =>
    widget.call('schedule.set', { id: 'a', at: NOW + HOUR_MS, title: 't', ...item });
  return { ...widget, set };
}

// -1e300 is a number but lies outside what a `Date` can hold. `NOW` itself is refused because a
// one-off time must be later than now.
it.each([
  [{ id: 'a.b' }, '提醒 id'],
  [{ at: 'soon' }, '提醒时间 at 无效'],
  [{ at: -1e300, repeat: 'hourly' }, '提醒时间 at 无效'],
  [{ repeat: 'yearly' }, 'repeat 只能是 hourly / daily / weekly / monthly'],
  [{ at: NOW }, '一次性提醒的时间必须晚于现在'],
  [{ title: ' ' }, '提醒需要 title'],
])('refuses %j', async (item, message) => {
  await expect(addWidget().set(item)).rejects.toThrow(message);
});

// A time equal to now counts as reached, so the first row moves a full day on. The second began
// two billion hours ago less 1 ms, which puts its next time 1 ms ahead.
it.each([
  [NOW, 'daily', NOW + 24 * HOUR_MS],
  [NOW - 2_000_000_000 * HOUR_MS + 1, 'hourly', NOW + 1],
  [new Date(2025, 11, 31, 9).getTime(), 'monthly', new Date(2026, 0, 31, 9).getTime()],
  [new Date(2025, 0, 31, 9).getTime(), 'monthly', new Date(2026, 0, 31, 9).getTime()],
  [new Date(-200_000, 0, 15, 9).getTime(), 'monthly', new Date(2026, 0, 15, 9).getTime()],
] as const)('moves %d on %s', (at, repeat, next) => {
  expect(nextOccurrence(at, repeat, NOW)).toBe(next);
});

// Months count from 0, so this goes from 2 January to 1 April, across the start of summer time.
// Adding multiples of 24 hours would end at ten o'clock.
it('keeps the hour of the day when the clocks are changed', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  const nine = (month: number, day: number) => new Date(2026, month, day, 9).getTime();
  for (const [repeat, next] of [['daily', nine(3, 2)] as const, ['weekly', nine(3, 3)] as const]) {
    expect(nextOccurrence(nine(0, 2), repeat, nine(3, 1))).toBe(next);
  }
  vi.unstubAllEnvs();
});

it('reminds on the last day of a shorter month, and on its own day again afterwards', async () => {
  const { set, call } = addWidget();
  await set({ at: new Date(2025, 9, 31, 9).getTime(), repeat: 'monthly' });
  world.service.startScheduler();
  const days: string[] = [];
  // 31 February rolls over to 3 March, by when the reminder of 28 February is past and has moved
  // on to 31 March.
  for (const month of [0, 1, 2]) {
    vi.setSystemTime(new Date(2026, month, 31, 8));
    await vi.advanceTimersByTimeAsync(2 * HOUR_MS);
    days.push(new Date(Number(((await call('schedule.list')) as { at: number }[])[0]?.at)).toDateString());
  }
  expect(days).toEqual(['Sat Feb 28 2026', 'Tue Mar 31 2026', 'Thu Apr 30 2026']);
});

it('keeps 50 reminders of an instance, and replaces one by its id', async () => {
  const { set, call } = addWidget();
  for (let id = 0; id < 50; id++) await set({ id });
  await expect(set({ id: 50 })).rejects.toThrow('每个实例最多 50 个提醒');
  // The list is full, yet this passes, as id 7 replaces itself. Being due 1 ms from now, it also
  // comes first in the list.
  await set({ id: 7, at: new Date(NOW + 1).toISOString() });
  expect(await call('schedule.list')).toHaveProperty('0.id', '7');
  expect([await call('schedule.remove', { id: 7 }), await call('schedule.remove', { id: 7 })]).toEqual([
    true,
    false,
  ]);
});

// At 14 hours, 'stale' and 'lost' were due 13 hours ago and stay silent, while 'late' was due 2
// hours ago and is shown.
it('delivers once what was last due at most twelve hours ago', async () => {
  const { set, call, widgetId, instanceId } = addWidget();
  await set({ id: 'stale', repeat: 'daily' });
  await set({ id: 'lost' });
  await set({ id: 'late', at: NOW + 12 * HOUR_MS, title: '喝水', data: { cups: 1 } });
  const deleted = addWidget();
  await deleted.set({ at: NOW + 12 * HOUR_MS });
  world.service.deleteInstance(deleted.instanceId);
  world.service.setStorage('damaged', 'schedules:x', [null, { at: 'x' }]);

  vi.setSystemTime(NOW + 14 * HOUR_MS);
  world.service.startScheduler();
  vi.advanceTimersByTime(HOUR_MS / 2);
  expect(world.notifications).toEqual([{ title: '喝水', body: '', widgetId, instanceId }]);
  expect(world.sent.at(-1)).toMatchObject([
    'widget:event',
    { instanceId, payload: { id: 'late', data: { cups: 1 } } },
  ]);
  expect(await call('schedule.list')).toMatchObject([{ id: 'stale', at: NOW + 25 * HOUR_MS }]);
  expect(world.service.getStorage(deleted.widgetId, `schedules:${deleted.instanceId}`)).toBeNull();

  // 'stale' was due at 25, 49 and 73 hours. The last is 2 hours ago, so one notification is added,
  // not three.
  vi.setSystemTime(NOW + 75 * HOUR_MS); // The computer was off for days.
  vi.advanceTimersByTime(HOUR_MS);
  expect(world.notifications).toHaveLength(2);
});
