import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useModelServer } from '../../../tests/support/peers/useModelServer';
import { NoteDAO } from '../../dao/NoteDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { formatStoredTime } from '../../utils/time/storedTime';
import { AIService } from '../aiService/AIService';
import { HistoricalDataMigrationService } from './HistoricalDataMigrationService';
import { USER, useMemory } from './testMemory';

/**
 * Six characters repeated 200 times make 1200, which is more than the 800 that are kept when no
 * summary can be had.
 */
const LONG = '很长的笔记。'.repeat(200);
const SUMMARY = '这是一篇很长的笔记的摘要。';
const server = useModelServer();
const memory = useMemory();
let ai: AIService;
let indexer: HistoricalDataMigrationService;

const ago = (minutes: number) => formatStoredTime(new Date(Date.now() - minutes * 60_000));

/**
 * An hour is old enough to count as settled, so notes are indexed by default. The extra fields are
 * spread last and can replace any of the others.
 */
function addNote(content: string, minutes = 60, fields = {}): number {
  const note = { title: '标题', content, created_at: ago(minutes), updated_at: ago(minutes), ...fields };
  return new NoteDAO(memory.manager).createInTransaction(note, { skipChangeLog: true }).id;
}

function addTodo(content: string): void {
  memory.db.prepare('INSERT INTO todos (content) VALUES (?)').run(content);
}

beforeEach(async () => {
  ai = new AIService(new SettingDAO(memory.manager), { info: () => {}, warn: () => {}, error: () => {} });
  await ai.saveConfig(server.config());
  indexer = new HistoricalDataMigrationService(memory.service, ai, memory.db);
});

afterEach(() => {
  indexer.close();
  vi.useRealTimers();
});

it('indexes what is recent and settled, once, and shares the run', async () => {
  const id = addNote(LONG, 60, { tags: 'a, b' });
  addNote('still being written', 5);
  addNote('from last year', 91 * 24 * 60);
  addNote('x');
  addTodo('写季度报告');
  addTodo('买牛奶');
  server.reply(SUMMARY);

  // Of the six items two are stored and two count as skipped. The note of five minutes ago and the
  // one from 91 days back appear in neither number.
  const first = { success: true, memoryCount: 2, updatedCount: 0, skippedCount: 2, errors: [] };
  // The second call comes while the first is running and gets the same result, even though it
  // names another user.
  expect(await Promise.all([indexer.migrateAll(), indexer.migrateAll('other')])).toEqual([first, first]);
  expect(memory.column('content')).toEqual(['待办任务: 写季度报告\n状态: 待处理', `标题\n${SUMMARY}`]);
  expect(memory.service.getSourceIndex(USER, 'note:').get(`note:${id}`)?.metadata).toMatchObject({
    note_id: id,
    tags: ['a', 'b'],
  });
  // The two stored items now count as skipped as well, 2 + 2 = 4. One summary and two embeddings
  // in total show that the second run cost nothing.
  expect(await indexer.migrateAll()).toMatchObject({ memoryCount: 0, skippedCount: 4 });
  expect([server.requests.length, memory.embedder.texts.length]).toEqual([1, 2]);

  memory.db.exec('UPDATE todos SET is_completed = 1; UPDATE notes SET is_deleted = 1');
  expect(await indexer.migrateAll()).toMatchObject({ updatedCount: 1 });
  expect(memory.column('content')).toEqual(['待办任务: 写季度报告\n状态: 已完成']);
  expect(memory.service.getStatus().lastIndexedAt).toBeGreaterThan(0);
});

it('leaves out what the user has deleted, and what they have put in other words, until its text changes', async () => {
  const id = addNote('备忘：门锁');
  for (const content of ['写季度报告', '预订会议室']) addTodo(content);
  await indexer.migrateAll();
  await memory.service.deleteMemory(1);
  await memory.service.updateMemory(2, '会议室由前台预订');
  const touch = "is_completed = 1, updated_at = datetime('now')";
  memory.db.exec(`UPDATE todos SET ${touch}`);
  expect(await indexer.migrateAll()).toMatchObject({ memoryCount: 0, updatedCount: 0 });
  expect(memory.column('content')).toEqual(['会议室由前台预订', '标题\n备忘：门锁']);

  await memory.service.clearUserMemories(USER);
  // Newer than the note's first time but long enough ago to be settled, so the note is looked at
  // again. A changed tag alone does not bring the cleared memory back; the new content further
  // down does.
  memory.db.exec(`UPDATE notes SET tags = 'a', updated_at = '${ago(20)}'`);
  expect(await indexer.migrateAll()).toMatchObject({ memoryCount: 0 });
  memory.db.exec(`UPDATE notes SET content = '备忘：新的门锁' WHERE id = ${id}`);
  await indexer.migrateAll();
  expect(memory.column('content')).toEqual(['标题\n备忘：新的门锁']);
});

it('takes the beginning when there is no summary, and goes on after an item that fails', async () => {
  const failing = addNote('cannot be embedded', 30);
  addNote(LONG);
  server.reply('太短');
  // For other texts this gives false and the embedding goes ahead. The failure is listed in
  // errors, while the run as a whole still succeeds.
  memory.embedder.onRequest = ({ text }) => text?.includes('cannot') && Promise.reject(new Error('broken'));
  expect(await indexer.migrateAll()).toMatchObject({ success: true, errors: [`note ${failing}: broken`] });
  expect(memory.column('content')).toEqual([`标题\n${LONG.slice(0, 800)}...`]);
});

it('adopts a memory without a hash unless its note is newer', async () => {
  memory.insert({ source_key: `note:${addNote(LONG)}` });
  // This memory is two hours old and its note one hour, so it is updated. The one above is kept as
  // it is and only gets its hash, which is why no summary is requested for the long note.
  memory.insert({ source_key: `note:${addNote('changed since')}`, updated_at: Date.now() - 7_200_000 });
  expect(await indexer.migrateAll()).toMatchObject({ updatedCount: 1, skippedCount: 1 });
  expect(memory.column("metadata ->> 'source_hash'")).toEqual(
    Array(2).fill(expect.stringMatching(/^\w{16}$/)),
  );
  expect(server.requests).toEqual([]);
});

it('keeps the newest items in a full layer, and comes to rest', async () => {
  const ids = Array.from({ length: 2000 }, (_, age) => addNote(`note ${age}`, 20 + age));
  addNote(LONG, 3000);
  addTodo('newer than all');
  await indexer.migrateAll();
  const keys = memory.column('source_key');
  expect(keys).toEqual(['todo:1', ...ids.slice(0, -1).map((id) => `note:${id}`)]);
  expect(await indexer.migrateAll()).toMatchObject({ memoryCount: 0, skippedCount: 2002 });
  expect(server.requests).toEqual([]);
});

it("leaves half of the minute's requests to the user, and stores no stopgap when the program ends", async () => {
  for (let count = 0; count < 12; count++) addNote(LONG);
  server.reply(...Array(12).fill(SUMMARY));
  const isWaiting = vi.spyOn(ai, 'isHalfOfRateLimitUsed');
  const run = indexer.migrateAll();
  // The indexer now holds back, and the user's own request must still get through.
  await vi.waitFor(() => expect(isWaiting).toHaveLastReturnedWith(true), 30_000);
  expect(await ai.chat([{ role: 'user', content: 'my own turn' }])).toMatchObject({ success: true });

  indexer.close();
  // Ten of the twelve notes were done before the close. The single distinct content shows that the
  // other two were not stored with a cut text in place of a summary.
  expect(await run).toMatchObject({ success: false, memoryCount: 10 });
  expect(memory.column('DISTINCT content')).toEqual([`标题\n${SUMMARY}`]);
});

it('runs at once, hourly, and 20 s after the last loss of focus', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  const runs = vi
    .spyOn(indexer, 'migrateAll')
    .mockResolvedValue({ success: true, memoryCount: 0, skippedCount: 0 });
  // Moves the clock and gives the number of runs so far, not those of this step. The call before
  // && returns vi, which is truthy.
  const after = (seconds: number) => vi.advanceTimersByTime(seconds * 1000) && runs.mock.calls.length;

  indexer.triggerMigrationOnBackground();
  expect(after(19)).toBe(0);
  // Starts the 20 seconds again: 19 more bring nothing, and the run comes with the next one.
  indexer.triggerMigrationOnBackground();
  expect([after(19), after(1)]).toEqual([0, 1]);
  indexer.triggerMigrationOnBackground();
  indexer.cancelBackgroundMigration();
  indexer.startAutoMigration(USER);
  indexer.startAutoMigration(USER);
  // The cancelled wait adds no run. The two starts raise the count from 1 to 3, but the hour after
  // that adds just one, so a second start does not leave two hourly timers.
  expect([after(60), after(3600)]).toEqual([3, 4]);
  indexer.stopAutoMigration();
  expect(after(7200)).toBe(4);
});
