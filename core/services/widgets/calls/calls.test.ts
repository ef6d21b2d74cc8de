import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { PERMISSIONS } from '../manifest';
import { useWidgets, widgetCode } from '../testWidgets';

const world = useWidgets();
const ALL = { permissions: PERMISSIONS };
/**
 * Turns an outcome into a string to compare: done for success, else the error's code, or ERROR
 * when it has none.
 */
const codeOf = (call: Promise<unknown>) => call.then(() => 'done').catch(({ code = 'ERROR' }) => code);

describe('what a widget may do', () => {
  // Each row holds a method, the permission it needs, and whether a draft is kept from running it.
  it.each([
    ['notes.list', 'notes:read', false],
    ['notes.get', 'notes:read', false],
    ['notes.create', 'notes:write', true],
    ['notes.update', 'notes:write', true],
    ['todos.list', 'todos:read', false],
    ['todos.create', 'todos:write', true],
    ['todos.update', 'todos:write', true],
    ['ai.complete', 'ai:complete', true],
    ['net.fetch', 'net:fetch', true],
    ['notify', 'notify', true],
    ['schedule.set', 'notify', true],
    ['schedule.remove', 'notify', true],
    ['schedule.list', 'notify', false],
    ['files.pick', 'files', true],
    ['files.save', 'files', true],
    ['clipboard.write', 'clipboard:write', true],
  ])('%s needs %s', async (method, permission, isBlockedInPreview) => {
    // All other permissions are declared, so the refusal can come only from the one left out. The
    // calls get no parameters, as the check comes before they are read.
    const without = world.add({ permissions: PERMISSIONS.filter((other) => other !== permission) });
    expect(await codeOf(without.call(method))).toBe('PERMISSION_DENIED');
    // Here the manifest declares everything, but the user has not approved the widget yet.
    expect(await codeOf(world.add(ALL, { trusted: false }).call(method))).toBe('PERMISSION_REQUIRED');
    // A draft needs no approval: calls that only read run at once, and the others stop with
    // PREVIEW_ONLY.
    const draftId = world.service.createDraft(widgetCode(ALL));
    expect(await codeOf(world.service.handleRpc(draftId, method))).toBe(
      isBlockedInPreview ? 'PREVIEW_ONLY' : 'done',
    );
  });

  it('changes with the very next call, also when the sync has written', async () => {
    const { service } = world;
    const { widgetId, call } = world.add(ALL, { trusted: false });
    // This call names no permission, so it works even while the widget waits for approval.
    expect(await call('data.collections')).toEqual([]);
    service.approve(widgetId);
    expect(await call('notes.list')).toEqual([]);

    // The arriving code does not declare notes:read. Writing it straight through the DAO, as a
    // sync would, must still change what the next call may do.
    const arrived = { ...service.getWidget(widgetId), code: widgetCode() };
    service.dao.upsertWidgetFromSync(arrived);
    service.dao.addVersion(widgetId, arrived.code);
    expect(await codeOf(call('notes.list'))).toBe('PERMISSION_DENIED');
    // Plain objects inherit a member of this name, so looking methods up in an object instead of a
    // Map would find one.
    expect(await codeOf(call('constructor'))).toBe('UNKNOWN_METHOD');
    service.dao.upsertWidgetFromSync({ ...arrived, isDeleted: true });
    await expect(call('data.collections')).rejects.toThrow('组件不存在或已删除');
  });

  it('does not include the network before the user has allowed the hosts', async () => {
    // The permission net:fetch is declared and approved here, yet the hosts need an approval of
    // their own.
    const { widgetId, call } = world.add({ ...ALL, network: ['a.org', 'b.org'] });
    await expect(call('net.fetch', { url: 'https://a.org' })).rejects.toThrow(
      '等待用户允许访问：a.org、b.org',
    );
    // Approval covers only the two hosts of the manifest, so a third is still refused, now with a
    // different code.
    world.service.approveNetwork(widgetId);
    expect(await codeOf(call('net.fetch', { url: 'https://c.org' }))).toBe('NET_HOST_NOT_ALLOWED');
  });
});

describe('data', () => {
  const rows = { collection: 'rows' };

  it('is written whole or not at all, and announced', async () => {
    const { instanceId, call } = world.add();
    // Drops earlier broadcasts, because the last expectation counts those sent from here on.
    world.sent.length = 0;
    // The bare 5 is not a record and is stored as { value: 5 }.
    await call('data.insert', { ...rows, items: [5, { _id: 'a', x: 1, y: 2 }] });
    // The id a is already taken, so the insert fails at its second item. The empty first item must
    // not stay behind, and the query below finds just two records.
    expect(await codeOf(call('data.insert', { ...rows, items: [{}, { _id: 'a' }] }))).toBe('ERROR');
    // One item more than MAX_INSERT.
    expect(await codeOf(call('data.insert', { ...rows, items: Array(1001).fill(1) }))).toBe('TOO_MANY');
    expect(await codeOf(call('data.query', { collection: '1st' }))).toBe('INVALID_COLLECTION');
    // A null in the patch removes the field x and leaves y alone.
    await call('data.update', { ...rows, id: 'a', patch: { x: null } });
    expect(await call('data.get', { ...rows, id: 'a' })).not.toHaveProperty('x');
    expect(await call('data.query', rows)).toMatchObject([{ value: 5 }, { y: 2 }]);
    // The first delete answers true; the second finds nothing and answers false.
    for (const isRemoved of [true, false])
      expect(await call('data.delete', { ...rows, id: 'a' })).toBe(isRemoved);
    await expect(call('data.update', { ...rows, id: 'a' })).rejects.toThrow('记录 a 不存在');
    // Three announcements: the insert, the update and the first delete. Refused or failed calls
    // and the second delete send none.
    expect(world.sent).toMatchObject(Array(3).fill(['widget:data-changed', { instanceId, ...rows }]));
  });

  it('of others is read where it is imported, and never written', async () => {
    const { widgetId, instanceId: instance } = world.add({ name: '账本' });
    world.service.addRecordsFromAI(instance, 'rows', [{ _id: 'a' }]);
    // The second widget imports a single collection of the first, named by widget id and
    // collection.
    const { call } = world.add({ imports: [`${widgetId}.rows`] });
    expect(await call('widgets.instances', { widgetId })).toEqual([
      { id: instance, name: '账本', widgetName: '账本' },
    ]);
    expect(await call('data.query', { ...rows, instance })).toHaveLength(1);
    // Each call misses by one thing: a collection that is not imported, a widget id cut to 8
    // characters, or a write to a collection that may only be read.
    const refused = [
      call('data.get', { collection: 'secrets', instance }),
      call('widgets.instances', { widgetId: widgetId.slice(0, 8) }),
      ...['insert', 'update', 'delete'].map((verb) => call(`data.${verb}`, { ...rows, instance, id: 'a' })),
    ];
    expect(new Set(await Promise.all(refused.map(codeOf)))).toEqual(new Set(['PERMISSION_DENIED']));
  });

  it('of the interface is kept for each place', async () => {
    const { instanceId } = world.add();
    // Instance and key stay the same, so only the placement can separate the values.
    const ask = (method: string, placement: 'note' | 'page', value?: unknown) =>
      world.service.handleRpc(instanceId, method, { key: 'tab', value }, { placement });
    // With false as the value, the test also shows that a stored falsy value is not mistaken for a
    // missing one.
    await ask('state.set', 'note', false);
    expect([await ask('state.get', 'note'), await ask('state.get', 'page')]).toEqual([false, null]);
    // Setting without a value clears the entry, which then reads as null.
    await ask('state.set', 'note');
    expect(await ask('state.get', 'note')).toBeNull();
  });
});

it('reads and writes notes', async () => {
  const { call } = world.add(ALL);
  const source = { type: 'clip', url: 'https://a.org' };
  const clip = world.notes.noteDAO.create({ title: 'clip', content: 'text', meta: { source } });
  await call('notes.create', { title: 'own', content: 'body', tags: ['a', 'b'] });
  // Breaks the JSON in the note's meta. Listing must cope with it: the note appears below with
  // source null and does not disturb the search by source.
  world.manager.getDatabase().exec("UPDATE notes SET meta = '{broken' WHERE title = 'own'");

  expect(await call('notes.list', { source: 'clip', withContent: true })).toMatchObject([
    { source, content: 'text' },
  ]);
  const tagged = await call('notes.list', { tag: 'b' });
  expect(tagged).toMatchObject([{ title: 'own', tags: ['a', 'b'], source: null }]);
  // The content is left out unless withContent asks for it.
  expect(tagged).not.toHaveProperty('0.content');
  // The note is found by its sync id here and by its local id below. A null content keeps the old
  // text, and is_deleted has no effect, since the note can still be read afterwards.
  await call('notes.update', { id: clip.sync_id, title: 'new', content: null, is_deleted: 1 });
  expect(await call('notes.get', { id: clip.id })).toMatchObject({ title: 'new', content: 'text' });
  // An update without any fields succeeds and returns the note as it is.
  expect(await call('notes.update', { id: clip.id })).toMatchObject({ title: 'new' });
  await expect(call('notes.update', { id: 'gone' })).rejects.toThrow('笔记不存在');
});

it('reads nothing by writing', async () => {
  const note = world.notes.noteDAO.create({ title: 'secret', content: 'secret' });
  const todo = world.todos.createTodo({ content: 'secret' });
  // Neither read permission is declared, so an answer containing the title or content would leak
  // what the widget may not see.
  const { call } = world.add({ permissions: ['notes:write', 'todos:write'] });
  expect(await call('notes.update', { id: note.id })).toEqual({ id: note.id, syncId: note.sync_id });
  const ids = { id: todo.id, sync_id: todo.sync_id };
  expect(await call('todos.update', { id: todo.id, is_completed: false })).toEqual(ids);
  expect(await call('todos.update', { id: todo.id, is_important: true })).toEqual(ids);
});

describe('todos', () => {
  it('are due on the local day', async () => {
    vi.stubEnv('TZ', 'Asia/Shanghai');
    // Runs even if the test fails, so the time zone does not leak into other tests.
    onTestFinished(() => void vi.unstubAllEnvs());
    vi.useFakeTimers({ now: new Date('2026-03-10T06:00+08:00') });
    const { call } = world.add(ALL);
    // A time without an offset is local: 07:00 on March 10 is 23:00 on March 9 in UTC, yet it must
    // count as the 10th.
    for (const due_date of ['2026-03-09', '2026-03-10', '2026-03-10T07:00', '2026-03-11T07:00']) {
      await call('todos.create', { content: due_date, due_date });
    }
    expect(await call('todos.list', { filter: 'today' })).toEqual([
      expect.objectContaining({ content: expect.stringContaining('03-10') }),
      expect.objectContaining({ content: expect.stringContaining('03-10') }),
    ]);
  });

  it('take a number for the day or the moment that it means', async () => {
    const { call } = world.add(ALL);
    const create = (due_date: unknown) => call('todos.create', { content: 'call', due_date });
    // Eight digits are read as year, month and day, and give a date without a time.
    expect(await create(20261231)).toMatchObject({ due_date: '2026-12-31' });
    // Milliseconds since 1970 give a moment, so the time of day is kept.
    expect(await create(Date.UTC(2026, 11, 31, 9))).toMatchObject({ due_date: '2026-12-31T09:00:00.000Z' });
    // A ten-digit number, unlike the two above, is refused instead of being stored as some wrong
    // day.
    await expect(create(1_798_700_000)).rejects.toThrow('截止日期无法识别');
  });

  it('keep what the user has changed since the widget has read them', async () => {
    const { call } = world.add(ALL);
    const fields = { content: 'Trip', description: 'tickets', due_date: '2030-01-01' };
    const read = world.todos.createTodo(fields);
    const { id } = read;
    await call('todos.list');
    const mine = { description: 'tickets\npassport', due_date: '2030-02-02', is_completed: 1 } as const;
    world.todos.updateTodo(id, mine);
    // Sends back the whole old copy with one field changed. The old date must not undo the user's
    // new one, and the two descriptions are merged: 2 tickets from the widget, passport from the
    // user.
    await call('todos.update', { ...read, description: '2 tickets' });
    expect(world.todos.getTodoById(id)).toMatchObject({ ...mine, description: '2 tickets\npassport' });
  });

  it.each([
    ['notes:write', 'milk'],
    ['todos:write', 'soy milk'],
  ] as const)('take a new name from a note when the widget also has %s', async (permission, name) => {
    const { id, sync_id } = world.todos.createTodo({ content: 'milk' });
    const line = (task: string) => `- [ ] [${task}](app://todo/${sync_id})`;
    const note = world.notes.noteDAO.create({ content: line('milk') });
    const { call } = world.add({ permissions: ['notes:read', 'notes:write', permission] });
    await call('notes.get', { id: note.id });
    await call('notes.update', { id: note.id, content: line('soy milk') });
    expect(world.todos.getTodoById(id)).toMatchObject({ content: name });
  });

  it('that repeat are done for today, however often they are ticked, until a widget takes that back', async () => {
    // Only Date is faked, so real timers keep running. Months count from 0, which makes this 23:00
    // on March 10, local time.
    vi.useFakeTimers({ now: new Date(2026, 2, 10, 23), toFake: ['Date'] });
    const { call } = world.add(ALL);
    const { id } = world.todos.createTodo({ content: 'pill', repeat_type: 'daily', due_date: '2026-03-10' });
    await call('todos.list');
    // Each row ticks or unticks, then gives the expected state. The first tick moves the due date
    // from the 10th to the 11th and records the 10th; the second changes nothing. The first untick
    // reverses that, and another one has no further effect.
    for (const [is_completed, due_date, completions] of [
      [true, '2026-03-11', '["2026-03-10"]'],
      [true, '2026-03-11', '["2026-03-10"]'],
      [false, '2026-03-10', '[]'],
      [false, '2026-03-10', '[]'],
    ])
      expect(await call('todos.update', { id, is_completed })).toMatchObject({ due_date, completions });
    expect(await codeOf(call('todos.update', { id: 99, is_completed: true }))).toBe('NOT_FOUND');
  });

  it('are completed once, changed field by field, and announced', async () => {
    const { call } = world.add(ALL);
    const { id } = world.todos.createTodo({ content: 'call', tags: 'work', due_date: '2026-01-01' });
    for (const _twice of [1, 2]) await call('todos.update', { id, is_completed: true });
    // Only the content is sent; the completion, tag and due date have to survive, as the list
    // below shows.
    await call('todos.update', { id, content: 'write' });
    expect(await call('todos.list', { filter: 'completed', tag: 'work' })).toMatchObject([
      { content: 'write', due_date: '2026-01-01' },
    ]);
    expect(await call('todos.list', { filter: 'pending' })).toEqual([]);
    expect(world.sent.at(-1)).toEqual(['todo:changed', { source: 'widget' }]);
    await expect(call('todos.create', {})).rejects.toThrow('待办事项内容不能为空');
  });
});

describe('quotas', () => {
  it('count requests to the model that run side by side or fail, for a day', async () => {
    // One minute before midnight in UTC, so that the test can step into the next day.
    vi.useFakeTimers({ now: new Date('2026-03-10T23:59Z') });
    const { widgetId, call } = world.add(ALL);
    world.chat.mockResolvedValue({ success: false, error: 'AI功能未启用' });
    // A blank prompt is refused before it is counted, which leaves all 50 requests for the calls
    // below.
    expect(await codeOf(call('ai.complete', { prompt: ' ' }))).toBe('INVALID_PARAMS');
    // All 51 calls start before any has its answer. The last is refused only because each is
    // counted before it waits.
    const codes = await Promise.all(
      Array.from({ length: 51 }, () => codeOf(call('ai.complete', { prompt: 'hi' }))),
    );
    expect(codes).toEqual([...Array(50).fill('AI_FAILED'), 'QUOTA_EXCEEDED']);

    // Reaches midnight in UTC, where a new day's quota begins.
    vi.advanceTimersByTime(60_000);
    // The answer comes in a code block with an upper-case label and a trailing space, and must
    // still parse.
    world.chat.mockResolvedValue({
      success: true,
      data: {
        content: '```JSON\n{"a":1}\n``` ',
        finishReason: 'stop',
        usage: { prompt_tokens: 1, completion_tokens: 1, total_tokens: 2 },
      },
    });
    expect(await call('ai.complete', { prompt: 'hi', system: 'be brief', json: true })).toEqual({ a: 1 });
    expect(world.chat.mock.lastCall?.[0]).toMatchObject([
      { role: 'system' },
      { role: 'user', content: 'hi' },
    ]);
    // Only today's request counts; the 50 of the day before are gone.
    expect(world.service.getAiUsage(widgetId)).toEqual({ used: 1, limit: 50 });
  });

  it('count the notifications that are shown', async () => {
    const { widgetId, instanceId, call } = world.add(ALL);
    // One blank title and 31 usable ones, one more than the limit of 30.
    const codes = await Promise.all(
      [' ', ...Array(31).fill(' 喝水 ')].map((title) => codeOf(call('notify', { title }))),
    );
    // The blank title is refused without using quota, so 30 notifications still get through.
    expect(codes).toEqual(['INVALID_PARAMS', ...Array(30).fill('done'), 'QUOTA_EXCEEDED']);
    // Titles are trimmed before they are shown, and a missing body becomes an empty text.
    expect(world.notifications).toEqual(Array(30).fill({ title: '喝水', body: '', widgetId, instanceId }));
  });
});

describe('files', () => {
  // Puts the files next to the test database.
  const inFolder = (name: string) => path.join(path.dirname(world.manager.getDatabase().name), name);

  it('are read as text or Base64, up to their limit', async () => {
    // Chinese text in GBK, which is not valid UTF-8, so the encoding has to be recognised.
    const gbk = Buffer.from('c4e3bac3cac0bde7', 'hex');
    // The name large has no extension, and its content is one byte over the limit of 10 MB.
    const files = {
      'a.CSV': '\ufeff甲,乙',
      'b.bin': 'hi',
      'c.txt': gbk,
      large: Buffer.alloc(10 * 1024 * 1024 + 1),
    };
    for (const [name, content] of Object.entries(files)) writeFileSync(inFolder(name), content);
    // Answers for the first two dialogs. The third pick finds none left and returns an empty list.
    world.dialogs.openAnswers.push(
      [inFolder('a.CSV'), inFolder('b.bin'), inFolder('c.txt')],
      [inFolder('large')],
    );
    const { call } = world.add(ALL);
    // The entry .CSV becomes csv for the dialog's filter, while the second one is no extension and
    // is dropped.
    expect(await call('files.pick', { accept: ['.CSV', '*; rm'], multiple: true })).toMatchObject([
      { name: 'a.CSV', type: 'text/csv', text: '甲,乙' },
      { type: 'application/octet-stream', base64: 'aGk=' },
      { text: '你好世界' },
    ]);
    expect(world.dialogs.shown[0]).toMatchObject({ filters: [{ extensions: ['csv'] }] });
    await expect(call('files.pick')).rejects.toThrow('large 超过 10MB 上限');
    expect(await call('files.pick')).toEqual([]);
  });

  it('are saved where the user says, never where the widget does', async () => {
    world.dialogs.saveAnswers.push(inFolder('out.txt'));
    const { call } = world.add(ALL);
    // The proposed name tries to climb out of the folder. Only its last part is kept, with the
    // colon replaced, so the dialog is offered a_b.
    const saving = { name: '../../.ssh/a:b', content: 'aGk=', encoding: 'base64' };
    // The widget learns the name the user chose, without the folder.
    expect(await call('files.save', saving)).toEqual({ saved: true, name: 'out.txt' });
    expect(readFileSync(inFolder('out.txt'), 'utf8')).toBe('hi');
    world.dialogs.saveAnswers.push(inFolder('out.csv'));
    await call('files.save', { name: 'a:b', content: '甲,乙' });
    // Text saved as CSV gains a byte order mark, which the widget did not send.
    expect(readFileSync(inFolder('out.csv'), 'utf8')).toBe('\ufeff甲,乙');
    // Nothing follows the slash, so the dialog proposes the default name. With no answer left,
    // nothing is saved.
    expect(await call('files.save', { name: 'folder/' })).toEqual({ saved: false });
    expect(world.dialogs.shown).toMatchObject([
      { defaultPath: 'a_b' },
      { defaultPath: 'a_b' },
      { defaultPath: '导出.txt' },
    ]);
  });
});
