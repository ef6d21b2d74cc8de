/*
 * Tests clean-up and statistics through the service, on rows inserted directly so that each case
 * can set its own ages, marks and use. Where a limit matters, cases lie on both sides of it.
 */
import { format, startOfDay } from 'date-fns';
import { expect, it } from 'vitest';
import { DAY_MS } from '../../../common/durations';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { NoteDAO } from '../../dao/NoteDAO';
import { USER, useMemory } from './testMemory';

const memory = useMemory();
const ago = (days: number) => Date.now() - days * DAY_MS;
const episode = { memory_layer: 'episodic', updated_at: ago(200), last_accessed_at: ago(200) };

// The last value is the number of rows removed. Neighbouring cases enclose the limits: two uses
// against three, 31 days against 29.
it.each([
  ['an old episode used twice', { ...episode, access_count: 2 }, 1],
  ['an old episode used three times', { ...episode, access_count: 3 }, 0],
  ['an old episode used lately', { ...episode, last_accessed_at: ago(10) }, 0],
  ['an old episode of another user', { ...episode, user_id: 'plugin' }, 0],
  ['an old fact', { updated_at: 1 }, 0],
  ['one replaced 31 days ago', { superseded_by: 5, updated_at: ago(31) }, 1],
  ['one deleted 29 days ago', { superseded_by: -1, updated_at: ago(29) }, 0],
  ['that of no todo', { source_key: 'todo:99' }, 1],
])('cleans up: %s', async (_name, row, removed) => {
  memory.insert(row);
  expect(await memory.service.cleanupMemories(USER)).toEqual({ removed, merged: 0 });
});

it('forgets a note in the trash', async () => {
  const { id } = new NoteDAO(memory.manager).createInTransaction({ title: 'a' }, { skipChangeLog: true });
  memory.insert({ source_key: `note:${id}` });
  expect((await memory.service.cleanupMemories(USER)).removed).toBe(0);
  // Sets the flag by plain SQL, so the second result depends on it alone.
  memory.db.exec('UPDATE notes SET is_deleted = 1');
  expect((await memory.service.cleanupMemories(USER)).removed).toBe(1);
});

it('lowers the importance of unused memories at each run, but never of the profile', async () => {
  for (const row of [{}, { memory_layer: 'profile' }, { last_accessed_at: ago(89) }]) {
    memory.insert({ importance_score: 0.8, last_accessed_at: ago(91), ...row });
  }
  for (let run = 0; run < 6; run++) await memory.service.cleanupMemories(USER);
  // 0.19208 is 0.8 × 0.7⁴, by way of 0.56, 0.392 and 0.2744: six runs, but only four reductions,
  // so the lowering stops. The third row, unused for 89 days, keeps its 0.8.
  expect(memory.column('importance_score')).toEqual([expect.closeTo(0.19208, 5), 0.8, 0.8]);
});

describeInTimeZones('the statistics', () => {
  it('counts active memories by local day, layer and category', async () => {
    // One millisecond separates the first two rows, yet they belong to different local days.
    // Grouping by UTC would put them together in zones away from it.
    const midnight = startOfDay(new Date()).getTime();
    const rows = [
      { created_at: midnight - 1 },
      { created_at: midnight },
      { created_at: 1 },
      { superseded_by: -1 },
    ];
    for (const row of rows) memory.insert({ memory_layer: 'profile', category: 'habit', ...row });
    // The row created at 1 is active but too old for `activity`. Three active of 50 make 6%.
    expect(await memory.service.getStats(USER)).toMatchObject({
      ...{ total: 4, active: 3, superseded: 1 },
      activity: [midnight - 1, midnight].map((time) => ({ day: format(time, 'yyyy-MM-dd'), count: 1 })),
      by_layer: { profile: { count: 3, limit: 50, usage: '6%' } },
      by_category: { habit: { count: 3 } },
      metrics: { hit_rate: 'N/A' },
    });
  });
});
