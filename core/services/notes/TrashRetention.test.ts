/*
 * Checks when notes in the trash are deleted for good, against a real test database and a real
 * `NoteService`. Ages are made by writing past times straight into the rows, while fake clocks
 * serve the cases where the system time jumps or the interval has to pass. Many tests first move
 * the start of the policy back with `countFrom`, because a note's time in the trash counts from
 * that start at the earliest.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { NoteService } from './NoteService';
import { TrashRetention } from './TrashRetention';

const manager = useTestDatabase();
const settings = new SettingDAO(manager);

let notes: NoteService;
let retention: TrashRetention;

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  notes = new NoteService(manager);
  retention = new TrashRetention(settings, notes);
});

afterEach(() => {
  // The interval must be cleared while the timers that made it are still in place, so this comes
  // before the return to real ones.
  retention.stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Gives UTC as "YYYY-MM-DD HH:MM:SS", without milliseconds or zone. A negative number gives a time
 * in the future.
 */
function daysAgo(days: number): string {
  return new Date(Date.now() - days * 86_400_000).toISOString().slice(0, 19).replace('T', ' ');
}

function countFrom(days: number): string {
  const since = daysAgo(days);
  settings.set('trash_retention_since', since);
  return since;
}

/**
 * Writes past the DAO into `created_at` of the policy's row, which these tests use as the time of
 * the last run.
 */
function setLastRun(time: string): void {
  manager
    .getDatabase()
    .prepare("UPDATE settings SET created_at = ? WHERE key = 'trash_retention_since'")
    .run(time);
}

/** Puts a note into the trash as it was so many days ago. */
function trash({ days, deletedAt = daysAgo(days) }: { days: number; deletedAt?: string | null }): number {
  // The title is the age in days, which tells the notes apart in a failing test.
  const { id } = notes.noteDAO.create({ title: `${days}` });
  manager
    .getDatabase()
    .prepare('UPDATE notes SET is_deleted = 1, deleted_at = ?, updated_at = ? WHERE id = ?')
    .run(deletedAt, daysAgo(days), id);
  return id;
}

it('deletes for good what lay in the trash for longer than the period', async () => {
  const since = countFrom(365);
  const old = trash({ days: 31 });
  // Has no time of deletion, so its last change, 31 days ago, must decide.
  const undated = trash({ days: 31, deletedAt: null });
  const recent = trash({ days: 29 });
  // Older than the period but not in the trash, so it must survive.
  const live = notes.noteDAO.create({ updated_at: daysAgo(100) }).id;

  expect(await retention.purgeExpired()).toEqual({
    policy: { days: 30, since },
    purged: 2,
    ids: [old, undated],
  });
  expect(notes.noteDAO.findDeletedIds()).toEqual([recent]);
  expect(notes.noteDAO.findById(live)).not.toBeNull();
});

it('counts from the start of the policy for notes that were there before', async () => {
  // A year old, yet the policy starts only with the run below, so its 30 days have just begun.
  trash({ days: 365 });
  expect(await retention.purgeExpired()).toMatchObject({ purged: 0 });
  const { since } = retention.getPolicy();
  expect(Math.abs(Date.parse(`${since}Z`) - Date.now())).toBeLessThan(60_000);
  expect(settings.get('trash_retention_since')).toMatchObject({ value: since, type: 'string' });

  countFrom(31);
  expect(await retention.purgeExpired()).toMatchObject({ purged: 1 });
});

it.each([
  ['behind', -2000],
  ['ahead', 1000],
])('lets the time in the trash begin anew after the clock was %s', async (_, days) => {
  countFrom(365);
  const id = trash({ days: 31, deletedAt: '2020-01-01 00:00:00' });
  // The sign is turned round: -2000 puts the last run 2000 days into the past, 1000 puts it 1000
  // days into the future.
  setLastRun(daysAgo(-days));
  // The second run shows that the new beginning was stored and not just applied once.
  for (let run = 0; run < 2; run++) expect(await retention.purgeExpired()).toMatchObject({ purged: 0 });
  countFrom(365);
  expect(await retention.purgeExpired()).toMatchObject({ ids: [id] });
});

it('lets it begin anew after the clock was set back and put right again between two runs', async () => {
  vi.useFakeTimers();
  countFrom(365);
  retention.start();
  await vi.advanceTimersByTimeAsync(60_000);
  const now = Date.now();
  // The next tick runs under the wrong time, and the one after it under the right time again.
  vi.setSystemTime('2020-01-01');
  await vi.advanceTimersByTimeAsync(60_000);
  vi.setSystemTime(now);
  trash({ days: 40, deletedAt: '2020-01-01 00:00:00' });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await retention.purgeExpired()).toMatchObject({ purged: 0 });
  countFrom(365);
  expect(await retention.purgeExpired()).toMatchObject({ purged: 1 });
});

it('lets it begin anew after the clock was behind by less than the longest pause for a whole run', async () => {
  // Taken before the clock is faked, so it is 60 days before the real present.
  const day = daysAgo(60);
  vi.useFakeTimers({ toFake: ['Date'] });
  countFrom(365);
  vi.setSystemTime(`${day}Z`);
  await retention.purgeExpired();
  setLastRun(day);
  vi.useRealTimers();
  trash({ days: 60 });
  // A new instance has no memory of the earlier run, so the jump must be noticed from the database
  // alone.
  expect(await new TrashRetention(settings, notes).purgeExpired()).toMatchObject({ purged: 0 });
});

it('keeps a note that was changed lately, whatever the clock said at its deletion', async () => {
  countFrom(365);
  // The deletion looks years old, but the last change 29 days ago is within the 30 days and holds
  // the note back.
  trash({ days: 29, deletedAt: '2020-01-01 00:00:00' });
  expect(await retention.purgeExpired()).toMatchObject({ purged: 0 });
});

it('lets no restored note be caught between selection and deletion', async () => {
  countFrom(365);
  const id = trash({ days: 31 });
  // Deliberately not awaited, so that the restoring starts while the purge is still unfinished.
  const purge = retention.purgeExpired();
  // Whoever comes next finds the note gone, not chosen.
  expect(await notes.restoreNote(id)).toEqual({ success: false, error: '笔记不存在' });
  expect(await purge).toMatchObject({ purged: 1 });
});

it('takes only the offered periods, and purges at once under a new one', async () => {
  const since = countFrom(365);
  trash({ days: 8 });
  for (const days of [45, '', 'week', -7]) {
    await expect(retention.setDays(days)).rejects.toThrow('不支持的保留天数');
  }
  expect(settings.exists('trash_retention_days')).toBe(false);

  // A period of 0 switches purging off: the note of 8 days stays until the period becomes 7.
  expect(await retention.setDays(0)).toEqual({ policy: { days: 0, since }, purged: 0 });
  expect(await retention.setDays('7')).toMatchObject({ policy: { days: 7 }, purged: 1 });
  expect(settings.get('trash_retention_days')).toMatchObject({ value: 7, type: 'number' });

  // Goes round `setDays`, as a synced value could. A period that isn't offered is read as 30.
  settings.set('trash_retention_days', 45, 'number');
  expect(retention.getPolicy().days).toBe(30);
});

it('lets the time in the trash begin anew when another computer has shortened it, also after a restart', async () => {
  // This run records the period of 30 days, against which the later 7 shows as shortened.
  countFrom(365);
  await retention.purgeExpired();
  const id = trash({ days: 20 });
  settings.set('trash_retention_days', 7, 'number');
  for (let run = 0; run < 2; run++)
    expect(await new TrashRetention(settings, notes).purgeExpired()).toMatchObject({ purged: 0 });
  // With the start 8 days back, the note has outlasted the 7 days.
  countFrom(8);
  expect(await retention.purgeExpired()).toMatchObject({ ids: [id] });
});

it('purges every six hours, whatever became of the last run', async () => {
  // Only the interval is faked; the date stays real, so the ages computed from it still hold.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  countFrom(365);
  const id = trash({ days: 31 });
  // Makes each deletion of a note fail inside the database, so the first run ends in an error.
  manager.getDatabase().exec(`
    CREATE TRIGGER refuse BEFORE DELETE ON notes BEGIN SELECT raise(ABORT, 'refused'); END;
  `);

  retention.start();
  await expect.poll(() => warn).toHaveBeenCalledWith('[TrashRetention] 清理失败:', 'refused');
  expect(notes.noteDAO.findDeletedIds()).toEqual([id]);

  manager.getDatabase().exec('DROP TRIGGER refuse');
  vi.advanceTimersByTime(6 * 60 * 60 * 1000);
  // Checked without waiting, so the run has to delete before it first pauses.
  expect(notes.noteDAO.findDeletedIds()).toEqual([]);
});
