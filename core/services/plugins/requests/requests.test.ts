import { existsSync, readFileSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { localDay } from '../../../../common/dueDay';
import { fieldsOf } from '../../../../common/isRecord';
import { pluginPermissions } from '../../../../common/types/plugins/plugin';
import { writeFiles } from '../../../../tests/support/pluginFolder';
import { TodoDAO } from '../../../dao/TodoDAO';
import { usePlugins } from '../testPlugins';

const world = usePlugins();

/**
 * Grants all permissions unless told otherwise, and returns the plugin's folder for tests that put
 * files into it.
 */
async function install(permissions: readonly string[] = pluginPermissions) {
  const folder = world.add('p', '', { permissions });
  await world.manager.listInstalledPlugins();
  return folder;
}

/**
 * 'notes.list' becomes the scope 'notes' and the action 'list'. The payload may be left out, as
 * the refusals are tested without one.
 */
function ask(name: string, payload?: unknown) {
  const [scope = '', action = ''] = name.split('.');
  return world.manager.answerRequest('p', scope, action, payload);
}

// The expected errors pin the order of the checks. search.nothing fails on the permission of its
// scope before the action is looked up, and mem0.add on its missing service before any permission.
// constructor and toString exist on every plain object, so they must not pass for an action or a
// scope.
it.each([
  ['notes.list', '插件 p 没有权限: notes:read'],
  ['notes.constructor', '未知的笔记 RPC 动作: constructor'],
  ['search.nothing', '没有权限: search:advanced'],
  ['tags.update', '没有权限: tags:write'],
  ['mem0.add', 'Mem0 服务不可用'],
  ['ai.chat', '没有权限: ai:inference'],
  ['storage.nothing', '未知的存储动作: nothing'],
  ['toString.call', '未知的 RPC scope: toString'],
])('refuses %s without permissions', async (name, error) => {
  await install([]);
  await expect(ask(name)).rejects.toThrow(error);
});

it('answers nothing to the window of a plugin that is off', async () => {
  await install();
  await world.manager.disablePlugin('p');
  await expect(ask('notes.list')).rejects.toThrow('插件未运行或已禁用');
});

it('leaves a todo its date and its words when a plugin sends none that could be stored', async () => {
  await install();
  await ask('todos.create', { content: 'a', due_date: '2030-01-01' });
  // Each change holds one value that can't be stored and must be refused with its own message.
  for (const [data, error] of [
    [{ due_date: '明天' }, '截止日期无法识别'],
    [{ end_date: '后天' }, '截止日期无法识别'],
    [{ completed_at: '昨天' }, '截止日期无法识别'],
    [{ focus_time_seconds: -1 }, '专注时长不能小于 0'],
    [{ content: ' ' }, '待办内容不能为空'],
  ] as const)
    await expect(ask('todos.update', { id: 1, data })).rejects.toThrow(error);
  // Read after all five refusals, so it would show if any of them had still changed the content or
  // the date.
  expect(await ask('todos.findById', { id: 1 })).toMatchObject({ content: 'a', due_date: '2030-01-01' });
});

it('keeps the text of notes and todos from a plugin that may not read it', async () => {
  // The two permissions ending in :full are left out, so that only outlines may be given.
  await install(['notes:read', 'notes:write', 'todos:read', 'todos:write']);
  await ask('notes.create', { title: 'a', content: 'secret' });
  await ask('todos.create', { content: 'b', description: 'secret' });
  const answers = [
    await ask('notes.list'),
    await ask('notes.getRandom'),
    await ask('notes.update', { id: 1, data: { title: 'c' } }),
    await ask('todos.list'),
  ];
  expect(answers).toMatchObject([
    { notes: [{ title: 'a' }] },
    { id: 1 },
    { data: { title: 'c' } },
    [{ content: 'b' }],
  ]);
  // Searching the whole answer as text finds the word in whatever field it might turn up.
  expect(JSON.stringify(answers)).not.toContain('secret');
});

it('changes, finds and counts notes, todos and tags', async () => {
  await install();
  const told: unknown[] = [];
  const { noteService } = world;
  for (const event of ['note-created', 'note-updated', 'note-deleted'] as const) {
    noteService.on(event, ({ id }: { readonly id: number }) => told.push([event, id]));
  }
  await ask('notes.create', { title: ' 咖啡 ', content: 'text' });
  // A content of null leaves the text as it was. The title has lost the spaces it was created
  // with, and favorited is the stored 1, not true.
  expect(await ask('notes.update', { id: 1, data: { content: null, is_favorite: true } })).toMatchObject({
    data: { title: '咖啡', content: 'text', favorited: 1 },
  });
  expect(await ask('search.fullText', { query: '咖啡' })).toMatchObject({
    total: 1,
    results: [{ noteId: 1 }],
  });
  expect(await ask('analytics.notesStats')).toEqual({ total: 1, byCategory: { 未分类: 1 } });
  await ask('notes.delete', { id: 1 });
  await expect(ask('notes.delete', { id: 9 })).rejects.toThrow('笔记不存在');
  expect(await ask('notes.findById', { id: 1 })).toBeNull();
  // The failed deletion of note 9 must add no event, so three are expected, in the order of the
  // changes.
  expect(told).toEqual([
    ['note-created', 1],
    ['note-updated', 1],
    ['note-deleted', 1],
  ]);

  await ask('todos.create', { content: 'a', id: 9 });
  expect(await ask('todos.update', { id: 1, data: { is_completed: true } })).toMatchObject({
    content: 'a',
    is_completed: true,
  });
  // Changes the content without the plugin knowing. It last knew 'a', so its 'c a' must not
  // overwrite 'a b', and both are kept with a slash between them.
  new TodoDAO(world.database).update(1, { content: 'a b' });
  expect(await ask('todos.update', { id: 1, data: { content: 'c a' } })).toMatchObject({
    content: 'a b / c a',
  });
  expect(await ask('analytics.todosStats')).toEqual({
    total: 1,
    completed: 1,
    pending: 0,
    completionRate: 1,
  });
  await ask('tags.create', { name: 'x' });
  expect(await ask('tags.list')).toMatchObject([{ name: 'x' }]);
});

it('lets a plugin undo nothing with an older copy', async () => {
  await install();
  await ask('notes.create', { title: '计划', content: '一' });
  await ask('todos.create', { content: 'a', due_date: '2030-01-01' });
  // These copies are taken before the changes below, so they grow old while the plugin holds them.
  const [note, todo] = [await ask('notes.findById', { id: 1 }), await ask('todos.findById', { id: 1 })];
  const todos = new TodoDAO(world.database);
  await world.noteService.updateNote(1, { title: '新计划', content: '一\n二' });
  todos.update(1, { due_date: '2030-02-02', is_completed: 1 });
  // The whole old copy is sent back with one field changed. Its title is the one the plugin read,
  // so it counts as no change and the new title stays. For the content, the line added above '一'
  // and the one added below it are both kept.
  await ask('notes.update', { id: 1, data: { ...fieldsOf(note), content: '零\n一' } });
  await ask('todos.update', { id: 1, data: { ...fieldsOf(todo), is_urgent: true } });
  expect(await ask('notes.findById', { id: 1 })).toMatchObject({ title: '新计划', content: '零\n一\n二' });
  expect(todos.findById(1)).toMatchObject({ due_date: '2030-02-02', is_completed: 1, is_urgent: 1 });
});

it('completes a repeating todo for today, and not for good', async () => {
  await install();
  const today = localDay(new Date());
  await ask('todos.create', { content: 'water', due_date: today, repeat_type: 'daily' });
  const update = async (data: object) => {
    await ask('todos.update', { id: 1, data });
    const todo = new TodoDAO(world.database).findById(1);
    return [todo?.is_completed, todo?.completions];
  };
  expect(await update({ is_completed: true })).toEqual([0, JSON.stringify([today])]);
  // A false that comes along with new content leaves today's tick in place, but the same false on
  // its own takes it away.
  expect(await update({ content: 'water it', is_completed: false })).toEqual([0, JSON.stringify([today])]);
  expect(await update({ is_completed: false })).toEqual([0, '[]']);

  const store = new TodoDAO(world.database);
  store.create({ content: 'fern', parent_todo_id: store.findById(1)?.sync_id });
  // The open subtask blocks its parent, and the error names it. Once it is ticked the parent can
  // be completed, after which the subtask reads as open again.
  await expect(update({ is_completed: true })).rejects.toThrow('请先完成全部子任务：fern');
  await ask('todos.update', { id: 2, data: { is_completed: true } });
  await update({ is_completed: true });
  expect(await ask('todos.findById', { id: 2 })).toMatchObject({ is_completed: false });
});

it('reads its own files and what the user picked, wherever links lead', async () => {
  const folder = await install();
  const secret = path.join(world.root, 'secret.txt');
  writeFiles(world.root, { 'secret.txt': '秘' });
  // The link lies in the plugin's folder but leads out of it, so looking at its path alone would
  // not be enough to refuse it.
  symlinkSync(secret, path.join(folder, 'link.html'));
  for (const filePath of [secret, 'link.html', '../../../secret.txt']) {
    await expect(ask('filesystem.readFile', { filePath })).rejects.toThrow('无权读取');
    await expect(ask('ui.openWindow', { url: filePath })).rejects.toThrow(`插件文件不存在: ${filePath}`);
  }
  // With no answer queued the dialog picks nothing. Only the second call, which picks the secret
  // file, makes that path readable.
  expect(await ask('filesystem.pickFile')).toBeNull();
  world.dialogs.openAnswers.push([secret]);
  await ask('filesystem.pickFile');
  // The size counts bytes, not characters: '秘' takes three in UTF-8.
  expect(await ask('filesystem.readFile', { filePath: secret })).toEqual({ content: '秘', size: 3 });
  await ask('ui.openWindow', { url: '/index.js' });
  expect(world.sent).toMatchObject([
    ['plugin:ui-open-window', { url: '/index.js', title: '插件窗口', width: 800 }],
  ]);
});

it('shows a few of the notifications that come in a flood, and whose they are', async () => {
  await install();
  // All requests are sent at once, so they fall into the same short span of time.
  const answers = await Promise.all(
    Array.from({ length: 1000 }, () => ask('notifications.show', { title: 'again' })),
  );
  const taken = answers.filter((answer) => fieldsOf(answer).acknowledged).length;
  expect(taken).toBeLessThan(50);
  const titles = world.sent.map(([, event]) => fieldsOf(fieldsOf(event).payload).title);
  // Notifications shown and requests acknowledged must agree in number, so no refused one appears
  // and no accepted one is lost. A further title names the plugin behind the flood.
  expect(titles.filter((title) => title === 'again')).toHaveLength(taken);
  expect(titles).toContainEqual(expect.stringContaining('「p」'));
});

it('stores in a file while the database fails, and loses no row by it', async () => {
  await install();
  const file = path.join(world.folder, 'storage', 'p.json');
  const read = () =>
    Promise.all(['kept', 'changed', 'removed'].map((key) => ask('storage.getItem', { key })));
  for (const key of ['kept', 'changed', 'removed']) await ask('storage.setItem', { key, value: 1 });

  // With query_only on, SQLite refuses writes but still reads, so the old rows stay visible while
  // changes have to go elsewhere.
  world.database.getDatabase().pragma('query_only = ON');
  await ask('storage.setItem', { key: 'changed', value: 2 });
  await ask('storage.removeItem', { key: 'removed' });
  expect(JSON.parse(readFileSync(file, 'utf8')).changed).toBe(2);
  // The answers combine both places: 1 comes from the database, 2 from the file, and null hides a
  // row that the database could not delete.
  expect(await read()).toEqual([1, 2, null]);

  world.database.getDatabase().pragma('query_only = OFF');
  // With writes possible again, the values stay the same and the file is gone.
  expect(await read()).toEqual([1, 2, null]);
  expect(existsSync(file)).toBe(false);

  // Puts back a file as if left from a failure. clear must drop its value too, or 3 would come
  // back.
  writeFiles(world.folder, { 'storage/p.json': '{"kept":3}' });
  await ask('storage.clear');
  expect(await read()).toEqual([null, null, null]);
});
