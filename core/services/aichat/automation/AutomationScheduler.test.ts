/*
 * Checks the scheduler with a clock set by hand and a mocked runTask, calling tick directly
 * instead of waiting for the timer. The cases cover the calculation of the next run, the refusal
 * of bad tasks, late and failing runs, a change of time zone, and ticks that overlap or are
 * stopped.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { AutomationRepeat, AutomationTask } from '../../../../common/types/ai/automation';
import { SettingDAO } from '../../../dao/SettingDAO';
import { useTestDatabase } from '../../../dao/testDatabase';
import { AutomationScheduler, type TaskOutcome } from './AutomationScheduler';
import { nextOccurrence } from './schedule';

/**
 * Text without an offset is read in the zone that TZ names at the moment of the call, so the same
 * text gives another instant after a stub.
 */
const time = (local: string) => new Date(local).getTime();
const TASK = { title: '简报', prompt: '汇报', at: '2026-11-09T08:00', repeat: 'daily' };

const runTask = vi.fn<(task: AutomationTask) => Promise<TaskOutcome>>();
const notify = vi.fn();
const settingDAO = new SettingDAO(useTestDatabase());
let clock: string;
let scheduler: AutomationScheduler;

beforeEach(() => {
  clock = '2026-11-09T07:00';
  runTask.mockReset().mockResolvedValue({ success: true });
  notify.mockReset();
  // The arrow reads clock on each call, so assigning a new text to it moves the scheduler's time.
  scheduler = new AutomationScheduler({ settingDAO, runTask, notify, now: () => time(clock) });
  // Vitest runs a function returned from beforeEach after the test, which puts TZ back.
  return () => void vi.unstubAllEnvs();
});

/** Makes the next run last until it is released. */
function holdNextRun(): () => void {
  let release = () => {};
  // The promise's executor runs at once, so release is already the real one when it is returned.
  // Later runs fall back to the default success.
  runTask.mockReturnValueOnce(new Promise((resolve) => (release = () => resolve({ success: true }))));
  return release;
}

// The columns are repeat, first time, now and expected run. Monthly from the 31st falls on 28
// February and then returns to 31 March. 14 November 2026 is a Saturday, so weekdays begin on
// Monday the 16th. The last two rows cross a clock change in New York, and the local hour must
// stay.
it.each<[AutomationRepeat, string, string, string]>([
  ['monthly', '2026-01-31T09:00', '2026-01-31T09:00', '2026-02-28T09:00'],
  ['monthly', '2026-01-31T09:00', '2026-02-28T09:00', '2026-03-31T09:00'],
  ['weekdays', '2026-11-13T08:00', '2026-11-13T08:00', '2026-11-16T08:00'],
  ['weekdays', '2026-11-14T08:00', '2026-11-10T00:00', '2026-11-16T08:00'],
  ['weekly', '2026-03-02T08:00', '2026-03-31T00:00', '2026-04-06T08:00'],
  ['daily', '2026-10-20T08:00', '2026-11-02T09:00', '2026-11-03T08:00'],
])('runs %s from %s, after %s, at %s in every time zone', (repeat, at, now, next) => {
  for (const zone of ['Asia/Shanghai', 'America/New_York']) {
    vi.stubEnv('TZ', zone);
    expect(nextOccurrence(time(at), repeat, time(now))).toBe(time(next));
  }
});

// The last row has no repeat, which counts as once, and a time equal to now, which is already too
// late.
it.each([
  [{ title: ' ' }, '需要 title'],
  [{ prompt: undefined }, '需要 prompt'],
  [{ repeat: 'hourly' }, 'repeat 只能是 once / daily / weekdays / weekly / monthly'],
  [{ at: '明天早上' }, 'at 需要是时间'],
  [{ repeat: undefined, at: '2026-11-09T07:00' }, '一次性任务的时间必须晚于现在'],
])('refuses a task with %j', (fields, error) => {
  expect(() => scheduler.add({ ...TASK, ...fields })).toThrow(error);
});

it('keeps thirty tasks at most', () => {
  for (let count = 0; count < 30; count++) scheduler.add(TASK);
  expect(() => scheduler.add(TASK)).toThrow('定时任务最多 30 个');
});

// The task is due at 08:00, so 20:00 is exactly twelve hours late and still runs, while 20:01 does
// not. On the 12th the daily task is measured from that morning's 08:00, one hour ago, but the
// single one from the 9th.
it.each([
  ['2026-11-09T20:00', ['daily', 'once'], 'done', '2026-11-10T08:00'],
  ['2026-11-09T20:01', [], 'skipped', '2026-11-10T08:00'],
  ['2026-11-12T09:00', ['daily'], 'done', '2026-11-13T08:00'],
])(
  'at %s catches up on the tasks %j, and tells of one that comes too late',
  async (now, runs, lastStatus, next) => {
    scheduler.add(TASK);
    scheduler.add({ ...TASK, repeat: 'once' });
    clock = now;
    await scheduler.tick();
    expect(runTask.mock.calls.map(([{ repeat }]) => repeat)).toEqual(runs);
    const outcomes = notify.mock.calls.filter(([{ repeat }]) => repeat === 'once');
    expect(outcomes).toMatchObject([[{ title: TASK.title }, { success: runs.includes('once') }]]);
    // Only the daily task is left: the single one is removed whether it ran or came too late.
    expect(scheduler.list()).toMatchObject([{ lastStatus, nextRunAt: time(next) }]);
  },
);

it('has advanced a task before it runs, and reports one that throws', async () => {
  scheduler.add(TASK);
  clock = TASK.at;
  runTask.mockRejectedValue(new Error('断网'));
  // Not awaited yet, so the next line sees the task as it stands during the run.
  const tick = scheduler.tick();
  expect(scheduler.list()).toMatchObject([{ lastStatus: 'running', nextRunAt: time('2026-11-10T08:00') }]);
  await tick;
  expect(scheduler.list()).toMatchObject([{ lastStatus: 'failed' }]);
  expect(notify).toHaveBeenCalledWith(expect.anything(), { success: false, error: '断网' });
});

it('keeps a repeating task at its time on the clock when the computer travels', async () => {
  vi.stubEnv('TZ', 'Asia/Shanghai');
  scheduler.add(TASK);
  const once = scheduler.add({ ...TASK, repeat: 'once' }).nextRunAt;
  vi.stubEnv('TZ', 'America/New_York');
  // The single task keeps its instant. The daily one moves to 08:00 in New York, thirteen hours
  // later, and so sorts second.
  expect(scheduler.list().map(({ nextRunAt }) => nextRunAt)).toEqual([once, time(TASK.at)]);
});

it('runs what waits behind a slow task once, and not at all when it was cancelled', async () => {
  const ids = ['慢', '等着', '取消'].map((title) => scheduler.add({ ...TASK, title }).id);
  clock = TASK.at;
  const release = holdNextRun();
  const slowTick = scheduler.tick();
  scheduler.remove(ids[2] ?? '');
  // This second tick passes over the slow task, which is still running, and runs the waiting one.
  // When the first tick resumes, it finds that one already advanced and the cancelled one gone.
  await scheduler.tick();
  release();
  await slowTick;
  expect(runTask.mock.calls.map(([{ title }]) => title)).toEqual(['慢', '等着']);
});

it('leaves the waiting tasks due when it is stopped', async () => {
  scheduler.add(TASK);
  scheduler.add(TASK);
  clock = TASK.at;
  const release = holdNextRun();
  const tick = scheduler.tick();
  scheduler.stop();
  release();
  await tick;
  // The task never started keeps its old due time and so sorts first; the other was advanced to
  // the next day before the stop.
  expect(scheduler.list().map(({ lastStatus }) => lastStatus)).toEqual([null, 'running']);
  expect(notify).not.toHaveBeenCalled();
});
