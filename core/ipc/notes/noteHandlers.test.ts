/*
 * Runs the note channels from the page's side down to a real test database, with the actual
 * services in between. Before each test the services are built anew and the same three notes are
 * written, so tests may change or delete them freely. Large tables cover the channels that answer,
 * with data or with a failure, and those that reject the request. The single tests cover what
 * takes several requests in a row, such as retention periods and restoring a version.
 */
import { beforeEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { EditorDraftService } from '../../services/notes/EditorDraftService';
import { NoteService } from '../../services/notes/NoteService';
import { TrashRetention } from '../../services/notes/TrashRetention';
import type { ServiceTable } from '../../services/serviceTable';
import { useTestPages } from '../testPages';
import { registerNoteHandlers } from './noteHandlers';

const manager = useTestDatabase();
/**
 * The handlers keep this one object, so it is filled and emptied in place and never replaced.
 */
const services: ServiceTable = {};
const { ask } = useTestPages(() => registerNoteHandlers(services));

// The notes that each test finds. The last one is in the trash.
const [APPLE, PEAR, TRASHED, UNKNOWN] = [101, 102, 103, 999];

// The retention service is given the note service, so that one has to exist first.
beforeEach(() => {
  const settings = new SettingDAO(manager);
  services.noteService = new NoteService(manager);
  services.editorDraftService = new EditorDraftService(manager);
  services.trashRetention = new TrashRetention(settings, services.noteService);
  // A fixed start lets the tests compare the whole policy, date included.
  settings.set('trash_retention_since', '2026-01-01 00:00:00');
  // The rows differ where the tests need it: the first note is the newer one and has a tag, the
  // second is pinned, and the third was deleted just now, so no retention period has run out for
  // it. The change entry lies years back to tell a short activity range from a long one.
  manager.getDatabase().exec(`
    DELETE FROM notes;
    INSERT INTO notes (id, sync_id, title, content, tags, category, is_pinned, is_deleted, updated_at, deleted_at)
    VALUES
      (${APPLE}, 'apple', '苹果', '红的', 'fruit', 'work', 0, 0, '2026-01-02 00:00:00', NULL),
      (${PEAR}, 'pear', '梨', '黄的', '', 'home', 1, 0, '2026-01-01 00:00:00', NULL),
      (${TRASHED}, 'plum', '李子', '紫的', '', 'home', 0, 1, '2026-01-01 00:00:00', datetime('now'));
    INSERT INTO changes (entity_type, entity_id, operation, created_at)
    VALUES ('note', 'apple', 'update', '2020-05-01 12:00:00');
  `);
});

const done = (message: string) => ({ success: true, message });
/**
 * Compares only the named fields of the data, so ids or times that a test cannot foresee do no
 * harm.
 */
const note = (fields: object) => success(expect.objectContaining(fields));
/**
 * Matches notes by id alone, but their number and order must agree.
 */
const notes = (...ids: number[]) => ids.map((id) => expect.objectContaining({ id }));

// Each row is channel, arguments and expected answer. "note:get-some" keeps the order asked for
// and puts null in place of the trashed note. Searching for "的" would also hit the text of the
// trashed note, so its absence shows that the trash is left out. The heatmap is empty by default
// but finds the change of 2020 when asked for 36,500 days, about a hundred years. Unknown ids are
// answered with a failure here, not with a rejection.
it.each<[RequestChannel, unknown[], unknown]>([
  ['note:create', [{ title: ' 周报 ', tags: ['a', 'b'] }], note({ title: '周报', tags: 'a,b' })],
  ['note:get-by-id', [APPLE], note({ id: APPLE, content: '红的' })],
  ['note:get-by-id', [UNKNOWN], failure('笔记不存在')],
  ['note:get-all', [{ category: 'work' }], note({ notes: notes(APPLE) })],
  ['note:get-some', [[PEAR, TRASHED, APPLE]], success([notes(PEAR)[0], null, notes(APPLE)[0]])],
  ['note:get-pinned', [], success(notes(PEAR))],
  ['note:get-deleted', [], note({ notes: notes(TRASHED) })],
  ['note:get-recently-modified', [], success(notes(APPLE, PEAR))],
  ['note:get-recently-modified', [1], success(notes(APPLE))],
  ['note:update', [APPLE, { title: '青苹果' }], note({ title: '青苹果', content: '红的' })],
  ['note:update', [UNKNOWN, { title: '' }], failure('笔记不存在')],
  ['note:update', [APPLE, { created_at: 'gestern' }], failure('创建时间格式不正确')],
  ['note:update', [APPLE, { created_at: '2999-01-01' }], failure('创建时间不能晚于现在')],
  ['note:auto-save', [UNKNOWN, ''], failure('笔记不存在')],
  ['note:delete', [APPLE], done('笔记已删除')],
  ['note:delete', [UNKNOWN], failure('笔记不存在')],
  ['note:restore', [TRASHED], note({ id: TRASHED, is_deleted: 0 })],
  ['note:restore', [UNKNOWN], failure('笔记不存在')],
  ['note:permanent-delete', [TRASHED], done('笔记已永久删除')],
  ['note:permanent-delete', [UNKNOWN], failure('笔记不存在')],
  ['note:toggle-pin', [APPLE], note({ id: APPLE, is_pinned: 1 })],
  ['note:toggle-pin', [UNKNOWN], failure('笔记不存在')],
  ['note:search', ['红'], success(notes(APPLE))],
  ['note:search', ['  '], success([])],
  ['note:search-ids', [' 的 '], success([APPLE, PEAR])],
  ['note:search-ids', ['  '], success([])],
  ['note:batch-update', [[APPLE, PEAR], { category: 'x' }], done('已更新 2 条笔记')],
  ['note:batch-delete', [[APPLE, PEAR]], done('已删除 2 条笔记')],
  ['note:batch-restore', [[TRASHED]], done('已恢复 1 条笔记')],
  ['note:batch-permanent-delete', [[TRASHED]], done('已永久删除 1 条笔记')],
  ['note:empty-trash', [], success({ count: 1, ids: [TRASHED] })],
  [
    'note:batch-set-tags',
    [{ noteIds: [APPLE], tags: ['red'], replaceMode: false }],
    success({ updatedCount: 1, totalCount: 1, errors: [] }),
  ],
  ['note:batch-set-tags', [{ noteIds: [], tags: [] }], failure('无效的笔记ID列表')],
  ['note:batch-set-tags', [{ noteIds: [APPLE], tags: 'red' }], failure('无效的标签列表')],
  ['note:get-stats', [], note({ total: 2, pinned: 1, deleted: 1, categories: 2 })],
  ['note:get-activity-heatmap', [], success({})],
  ['note:get-activity-heatmap', [36_500], success({ '2020-05-01': 1 })],
  ['note:get-activity-range', ['2020-05-01', '2020-05-02'], success({ '2020-05-01': ['apple'] })],
  ['note:export', [{ format: 'csv' }], failure('不支持的导出格式')],
  [
    'note:export',
    [],
    {
      ...note({ version: '1.0.0', totalNotes: 2 }),
      filename: expect.stringMatching(/^Zezar-export-[\d-]{10}\.json$/),
    },
  ],
  ['note:import', [{ notes: [{ title: 'x' }] }], success({ successCount: 1, errorCount: 0, errors: [] })],
  ['note:import', [{}], failure('无效的导入数据格式')],
  ['note:get-trash-policy', [], success({ days: 30, since: '2026-01-01 00:00:00' })],
  [
    'note:set-trash-retention',
    [0],
    success({ policy: { days: 0, since: '2026-01-01 00:00:00' }, purged: 0 }),
  ],
  ['note:stage-draft', [{ key: 'k', noteId: APPLE, revision: 1, updates: {} }], { success: true }],
  ['note:clear-draft', [{ key: 'k', revision: 1 }], { success: true }],
])('%s %j answers', async (channel, args, answer) => {
  // toEqual passes over keys that are undefined, so an answer may carry such a key unnoticed.
  expect(await ask(channel, ...args)).toEqual(answer);
});

it('auto-saves the content alone', async () => {
  // The third argument tries to blank the other fields. The handler takes only the id and the
  // content, so title and tags must survive.
  await ask('note:auto-save', APPLE, '绿的', { title: '', content: '', tags: '' });
  expect(services.noteService?.noteDAO.findById(APPLE)).toMatchObject({
    title: '苹果',
    content: '绿的',
    tags: 'fruit',
  });
});

it('has nothing to empty in an empty trash', async () => {
  // The first request removes the one trashed note; only the second meets an empty trash.
  await ask('note:empty-trash');
  expect(await ask('note:empty-trash')).toEqual(success({ count: 0 }));
});

it('keeps the retention period when the new one is refused', async () => {
  await ask('note:set-trash-retention', 7);
  // 45 is not among the periods on offer. The policy read afterwards must still say 7, which shows
  // that the refusal came before anything was stored.
  expect(await ask('note:set-trash-retention', 45)).toEqual(failure('不支持的保留天数'));
  expect(await ask('note:get-trash-policy')).toEqual(note({ days: 7 }));
});

it('says how many notes a shorter period deletes, not which', async () => {
  // Moves the deletion back to the day the retention began, so that seven days have passed by
  // either date. Without this the note, trashed a moment ago, would not count.
  manager.getDatabase().exec(`UPDATE notes SET deleted_at = '2026-01-01 00:00:00' WHERE id = ${TRASHED}`);
  // Has to be asked before the period is set, since setting it deletes the very notes that are
  // counted.
  expect(await ask('note:count-expired', 7)).toEqual(success(1));
  const answer = await ask('note:set-trash-retention', 7);
  // The comparison covers the whole answer, so a list of the deleted ids beside the count would
  // fail it.
  expect(answer).toEqual(success({ policy: { days: 7, since: '2026-01-01 00:00:00' }, purged: 1 }));
});

it('brings an earlier text back, unless the note has changed since the history was read', async () => {
  // The test needs the history switched on before the update, as that update is what leaves "红的"
  // behind as a version.
  new SettingDAO(manager).set('noteHistoryEnabled', true, 'boolean');
  await ask('note:update', APPLE, { content: '绿的' });
  const { noteDAO } = new NoteService(manager);
  // Read directly from the database layer, so the answers of the channels are compared with
  // something other than themselves.
  const { versions, revision } = noteDAO.listVersions(APPLE);
  const version = versions[0]?.id;
  expect(await ask('note:versions', APPLE)).toEqual(note({ versions, revision }));
  expect(await ask('note:version', APPLE, version)).toEqual(note({ id: version, content: '红的' }));
  // Restoring changes the note as well, so the same revision is out of date when it is sent a
  // second time below.
  expect(await ask('note:restore-version', APPLE, version, revision)).toEqual(note({ content: '红的' }));

  await expect(ask('note:restore-version', APPLE, version, revision)).rejects.toThrow(
    '笔记已更新，请重新打开历史版本后再恢复',
  );
});

// These methods throw instead of answering an envelope, and a pass-through handler lets that
// reject the request. "note:versions" thus rejects for an unknown note where "note:get-by-id"
// answers a failure.
it.each<[RequestChannel, unknown[], string]>([
  ['note:versions', [UNKNOWN], '笔记不存在'],
  ['note:version', [APPLE, 1], '历史版本不存在'],
  ['note:stage-draft', [{ key: '', noteId: APPLE, revision: 1, updates: {} }], '草稿数据无效'],
])('%s %j fails the request', async (channel, args, message) => {
  await expect(ask(channel, ...args)).rejects.toThrow(message);
});

// The two outcomes follow from how a channel is registered: note channels pass through and reject,
// while the trash policy runs inside attemptData and answers.
it('fails or answers a failure while the services are being built', async () => {
  services.noteService = undefined;
  services.trashRetention = undefined;
  await expect(ask('note:get-all')).rejects.toThrow('服务尚未初始化');
  await expect(ask('note:auto-save', APPLE, '')).rejects.toThrow('服务尚未初始化');
  expect(await ask('note:get-trash-policy')).toEqual(failure('服务尚未初始化，请稍后重试'));
});
