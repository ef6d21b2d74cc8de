import { once } from 'node:events';
import { createServer } from 'node:http';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import { StreamableHTTPServerTransport } from '@modelcontextprotocol/sdk/server/streamableHttp.js';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { findFreePort } from '../../../tests/support/freePort';
import { callMcpTool, readToolResult } from '../../../tests/support/peers/mcpClient';
import { SettingDAO } from '../../dao/SettingDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { AIService } from '../aiService/AIService';
import { NoteService } from '../notes/NoteService';
import { TagService } from '../tags/TagService';
import { isOpen } from '../todos/completion';
import { TodoService } from '../todos/TodoService';
import { MCPServer } from './MCPServer';
import type { McpServices } from './types';

const manager = useTestDatabase();
let services: McpServices & { readonly todoService: TodoService };

/**
 * Some tests also call this halfway through: the database keeps its rows, while whatever the
 * services held in memory is gone, as after a restart of the program.
 */
const startServices = () => {
  const tagService = new TagService(new TagDAO(manager));
  services = {
    noteService: new NoteService(manager),
    todoService: new TodoService(new TodoDAO(manager), tagService),
    tagService,
    aiService: new AIService(new SettingDAO(manager)),
  };
};
beforeEach(startServices);

async function call(name: string, args?: Record<string, unknown>) {
  // `services` is read at the time of the call, so a test that replaces the object affects its
  // next call.
  return readToolResult(await new MCPServer(services).handleToolCall({ params: { name, arguments: args } }));
}

function addProgramServices() {
  const dao = new WidgetDAO(manager);
  const clipService = { clipUrl: vi.fn().mockResolvedValue({ noteId: 7 }) };
  const widgetService = { dao, listWidgets: vi.fn(), getInstance: vi.fn() };
  // Puts a new object in place of `services`, so servers must be built after this call to see the
  // clip and widget services.
  services = { ...services, clipService, widgetService };
  return { dao, clipService, widgetService };
}

it('serves a real client over HTTP, with a fresh server for each request', async () => {
  const { clipService } = addProgramServices();
  const tools = new MCPServer(services);
  const http = createServer(async (request, response) => {
    // The client also tries a GET to open an event stream. The answer 405 tells it that there is
    // none, and it goes on with POST alone.
    if (request.method !== 'POST') return response.writeHead(405).end();
    // Without a session id generator the transport is stateless, which is why a new server and
    // transport can serve each POST.
    const transport = new StreamableHTTPServerTransport({ sessionIdGenerator: undefined });
    await (await tools.createServer()).connect(transport);
    return transport.handleRequest(request, response);
  });
  const port = await findFreePort();
  await once(http.listen(port, '127.0.0.1'), 'listening');
  onTestFinished(() => http.close().closeAllConnections());
  const client = new Client({ name: 'test', version: '1' });
  await client.connect(new StreamableHTTPClientTransport(new URL(`http://127.0.0.1:${port}/mcp`)));

  expect(client.getServerVersion()).toEqual({ name: 'Zezar', version: '1.0.0' });
  const names = (await client.listTools()).tools.map(({ name }) => name);
  expect(names).toHaveLength(18);
  expect(names.slice(0, 4)).toEqual(['clip_url', 'list_widgets', 'query_widget_data', 'create_note']);
  // Mixed separators, spaces and an empty piece in the tags come out as `a,b,c`, and the code
  // fence around the whole content is taken off.
  const written = { tags: ' a ,， b、c', content: '```markdown\n# d\n```' };
  expect(await callMcpTool(client, 'create_note', written)).toMatchObject({
    data: { title: '', tags: 'a,b,c', content: '# d', category: 'default' },
  });
  expect(await callMcpTool(client, 'clip_url', { url: 'https://a.test', bookmark: true })).toEqual({
    noteId: 7,
  });
  expect(clipService.clipUrl).toHaveBeenCalledWith('https://a.test', {
    kind: 'bookmark',
    target: { tags: [] },
    source: 'mcp',
  });
});

const SEARCH_HELP = 'search_notes 没有参数 query，可用的参数有：keyword、category、limit';

// Two forms of failure are told apart: `isError` for a call that cannot be carried out as written,
// `success: false` for one that was understood but found no note or feature. `constructor` must be
// unknown although plain objects inherit a property of that name. Rows with id 1 name no existing
// record, so their errors show that arguments are checked before the record is looked up. Unknown
// parameters are refused, but nulls and the extras that clients send along, such as `_meta`, are
// let through.
it.each([
  ['constructor', {}, { isError: true, error: 'Unknown tool: constructor' }],
  ['get_note', { id: 99 }, { success: false, error: '笔记不存在' }],
  ['update_note', { content: 'whose?' }, { success: false, error: '笔记不存在' }],
  ['create_todo', undefined, { isError: true, error: '待办事项内容不能为空' }],
  ['toggle_todo_complete', {}, { isError: true, error: '待办事项不存在' }],
  [
    'create_todo',
    { content: 'a', due_date: '明天' },
    { isError: true, error: expect.stringContaining('截止日期无法识别') },
  ],
  [
    'update_todo',
    { id: 1, due_date: '2027-13-45' },
    { isError: true, error: expect.stringContaining('截止日期无法识别') },
  ],
  [
    'create_todo',
    { content: 'a', repeat_type: '每天' },
    { isError: true, error: expect.stringContaining('重复方式无法识别') },
  ],
  [
    'create_todo',
    { content: 'a', repeat_type: 'weekly', repeat_days: '周一' },
    { isError: true, error: expect.stringContaining('重复的星期无法识别') },
  ],
  [
    'create_todo',
    { content: 'a', repeat_type: 'daily', repeat_days: '1-5' },
    { isError: true, error: expect.stringContaining('weekly') },
  ],
  [
    'create_todo',
    { content: 'a', repeat_type: 'monthly', repeat_days: '15' },
    { isError: true, error: expect.stringContaining('due_date') },
  ],
  ['update_todo', { id: 1, content: ' ' }, { isError: true, error: '待办事项内容不能为空' }],
  ['update_note', { id: 1, content: 12_345 }, { isError: true, error: 'content 必须是文本' }],
  [
    'update_note',
    { id: 1, note_type: 'pdf' },
    { isError: true, error: 'note_type 只能是 markdown 或 whiteboard' },
  ],
  [
    'update_note',
    { id: 1, note_type: '' },
    { isError: true, error: 'note_type 只能是 markdown 或 whiteboard' },
  ],
  ['search_notes', { query: 'a' }, { isError: true, error: SEARCH_HELP }],
  ['search_notes', { keyword: ['a'] }, { isError: true, error: 'keyword 必须是文本' }],
  ['search_notes', { keyword: 'a', category: 5 }, { isError: true, error: 'category 必须是文本' }],
  [
    'search_notes',
    { keyword: 'a', limit: '3', category: null, tag: null, _meta: {}, sessionId: 'x' },
    { success: true, data: [] },
  ],
  ['list_tags', { random_string: '' }, { success: true, data: [] }],
  [
    'create_note',
    { note_type: 'whiteboard' },
    { isError: true, error: expect.stringContaining('note_type') },
  ],
  ['update_note', { id: 1, base: ['x'] }, { isError: true, error: expect.stringContaining('base') }],
  ['clip_url', { url: 'a', tags: 'x' }, { isError: true, error: 'tags 必须是列表' }],
  [
    'create_todo',
    { content: 'a', parent_todo_id: 'x' },
    { isError: true, error: expect.stringContaining('sync_id') },
  ],
  ['ai_chat', {}, { isError: true, error: 'messages 须是列表，至少有一条消息' }],
  ['search_notes', {}, { success: true, data: [] }],
  ['search_notes', { keyword: 'a', limit: 3.7 }, { success: true, data: [] }],
  ['search_memories', {}, { success: false, message: 'Mem0 功能未启用（精简版 MCP Server）', data: [] }],
  ['clip_url', {}, { isError: true, error: '剪藏只在 Zezar 应用运行时可用（HTTP MCP）' }],
  ['list_widgets', {}, { isError: true, error: '组件只在 Zezar 应用运行时可用（HTTP MCP）' }],
])('answers %s with %j', async (name, args, expected) => {
  expect(await call(name, args)).toEqual(expected);
});

it('lists notes page by page', async () => {
  for (let count = 0; count < 22; count++) await call('create_note', { title: `${count}` });
  // Of the 22 notes the default page shows 20. Pages of 5 make 5 pages, and the second must equal
  // entries 5 to 9 of the first list, so the order may not depend on the page size.
  const first = (await call('list_notes')).data.notes;
  expect(first).toHaveLength(20);
  expect((await call('list_notes', { page: 2, pageSize: 5 })).data).toEqual({
    notes: first.slice(5, 10),
    pagination: { page: 2, limit: 5, total: 22, totalPages: 5 },
  });
});

it('lets neither a text nor null take the place of a drawing', async () => {
  const scene = '{"elements":[{"id":"a"}]}';
  await services.noteService.createNote({ note_type: 'whiteboard', content: scene });
  // `{}` is valid JSON but has no elements, so it is refused like plain text.
  for (const content of ['# Markdown', '', '{}']) {
    expect(await call('update_note', { id: 1, content })).toEqual({
      success: false,
      error: expect.any(String),
    });
  }
  // Null counts as left out: the title changes and the drawing stays.
  expect((await call('update_note', { id: 1, title: 'New', content: null })).data).toMatchObject({
    title: 'New',
    content: scene,
  });
  // A drawing without elements is still a drawing, so this is the permitted way to empty one.
  expect((await call('update_note', { id: 1, content: '{"elements":[]}' })).success).toBe(true);
});

it('makes no whiteboard of words, and no words of one', async () => {
  // Returns just the error, so undefined stands for a change that was accepted.
  const change = async (id: number, changes: object) => (await call('update_note', { id, ...changes })).error;
  await services.noteService.createNote({ content: 'words' });
  await services.noteService.createNote({ note_type: 'whiteboard', content: '{"elements":[]}' });
  expect(await change(1, { note_type: 'whiteboard' })).toContain('不是画布数据');
  expect(await change(2, { note_type: 'markdown' })).toContain('画布数据');
  // The type may change when fitting content comes in the same call.
  expect(await change(1, { note_type: 'whiteboard', content: '{"elements":[]}' })).toBeUndefined();
  services.noteService.noteDAO.update(2, { content: 'words' }); // as an earlier version let it happen
  expect(await change(2, { note_type: 'markdown' })).toBeUndefined();
});

it('puts no todo where no list would show it any more', async () => {
  const { todoService } = services;
  const top = todoService.createTodo({ content: 'top' });
  const middle = todoService.createTodo({ content: 'middle', parent_todo_id: top.sync_id });
  // The service accepts this third level, which the tool refuses further down. It is built here to
  // show how existing records of that kind are treated.
  const low = todoService.createTodo({ content: 'low', parent_todo_id: middle.sync_id });
  const gone = todoService.createTodo({ content: 'gone' });
  const other = todoService.createTodo({ content: 'other' });
  const move = async ({ id }: TodoRecord, parent = top) =>
    (await call('update_todo', { id, parent_todo_id: parent.sync_id })).error;
  todoService.deleteTodo(gone.id);
  // Without a second argument the parent is `top`, so this tries to put `top` under itself.
  expect(await move(top)).toBe('待办不能是自己的子任务');
  expect(await move(top, low)).toContain('本身是子任务');
  expect(await move(top, other)).toContain('这条待办有子任务');
  expect(await move(top, gone)).toContain('已删除');
  expect((await call('create_todo', { content: 'new', parent_todo_id: middle.sync_id })).error).toContain(
    '本身是子任务',
  );
  // What stands there already can be changed, ticked and brought up.
  expect((await call('update_todo', { ...low, is_urgent: true })).data).toMatchObject({ is_urgent: 1 });
  expect((await call('toggle_todo_complete', { id: low.id })).data).toMatchObject({ is_completed: 1 });
  // Moving up from `middle` to `top` leaves `low` at the second level, where it is allowed.
  expect(await move(low)).toBeUndefined();
  expect(await move(other)).toBeUndefined();
  // A copy of the whole record may name a parent that has gone since.
  todoService.deleteTodo(top.id);
  expect((await call('update_todo', { ...middle, is_urgent: true })).data).toMatchObject({ is_urgent: 1 });
});

it('keeps what it replaces in a note, also twice within a minute, and moves one to the trash', async () => {
  const { noteDAO } = services.noteService;
  noteDAO.create({ title: 'Plan' });
  // In each round the user types past the server and the client then replaces that text. Both
  // typed texts must become versions, although the rounds follow each other at once.
  for (const typed of ['typed', 'typed again']) {
    noteDAO.update(1, { content: typed });
    startServices(); // it knows nothing of the note
    expect(await call('update_note', { id: 1, content: 'older' })).toMatchObject({
      success: true,
      data: { content: 'older' },
      message: expect.stringContaining('历史版本'),
    });
  }
  // Changing the title alone adds no version, so the list below still has two entries, the newest
  // first.
  await call('update_note', { id: 1, title: 'Other' });
  const kept = noteDAO.listVersions(1).versions.map(({ id }) => noteDAO.getVersion(1, id));
  expect(kept.map(({ title, content }) => `${title}: ${content}`)).toEqual([
    'Plan: typed again',
    'Plan: typed',
  ]);
  expect(await call('update_note', { id: 1, is_deleted: true })).toMatchObject({
    success: true,
    data: { title: 'Other', is_deleted: 1 },
  });
  expect(await call('get_note', { id: 1 })).toEqual({ success: false, error: '笔记不存在' });
});

it('takes nothing of an older copy for a change', async () => {
  const { noteService, todoService } = services;
  const note = noteService.noteDAO.create({ title: 'Plan', tags: 'a,b', content: 'one\ntwo' });
  const [todo] = ['Call', 'Pay'].map((content) =>
    todoService.createTodo({ content, due_date: '2030-01-01' }),
  );
  // From here on the client holds the old copies. The user's edits below come after this reading,
  // and that makes the copies stale.
  const read = (await call('get_note', { id: note.id })).data;
  const [listed] = (await call('list_todos')).data.filter(({ id }: { id: number }) => id === todo?.id);

  const mine = { title: 'My plan', tags: 'a', content: 'one, and mine\ntwo', is_pinned: 1 } as const;
  noteService.noteDAO.update(note.id, mine);
  const done = { is_completed: 1, is_important: 1, due_date: '2030-02-02T09:00:00.000Z' } as const;
  todoService.updateTodo(listed.id, done);
  // Many models write the number as a text.
  const sent = { ...read, id: `${note.id}`, tags: 'a,b,c', content: `${read.content}\nthree` };
  // Three texts are compared: the one read, the one sent and the one stored. The client read `a,b`
  // and sent `a,b,c`, so it added `c`; the user had removed `b`, which leaves `a,c`. The title was
  // sent as it was read, so it is no change and the user's stays. In the content the user's first
  // line and the client's third both survive.
  expect((await call('update_note', sent)).data).toMatchObject({
    ...mine,
    tags: 'a,c',
    content: 'one, and mine\ntwo\nthree',
  });
  // Of the whole record just `is_urgent` differs from what was listed, so the user's completion,
  // importance and new date are kept.
  expect((await call('update_todo', { ...listed, is_urgent: true })).data).toMatchObject({
    ...done,
    is_urgent: 1,
  });
  // Who insists on a field means it.
  const move = async () =>
    (await call('update_todo', { id: listed.id, due_date: '2030-01-01' })).data.due_date;
  // The first call sends the date that the client once read, which passes for an old copy. Its
  // answer shows the stored date, so the same value sent again is a real wish. The title below
  // follows the same rule.
  expect([await move(), await move()]).toEqual([done.due_date, '2030-01-01']);
  const rename = async () => (await call('update_note', { id: note.id, title: 'Plan' })).data.title;
  expect([await rename(), await rename()]).toEqual(['My plan', 'Plan']);
});

it('takes a toggle for the state that the client has not seen, and a second "done" for none', async () => {
  // Just `Date` is faked; real timers keep running, so awaited work still completes. Month 4 is
  // May.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 8, 10) });
  onTestFinished(() => void vi.useRealTimers());
  const { todoService } = services;
  const repeating = { due_date: '2026-05-08', repeat_type: 'daily' } as const;
  const parent = todoService.createTodo({ content: 'Tidy up', ...repeating });
  const ids = [
    todoService.createTodo({ content: 'Call' }),
    todoService.createTodo({ content: 'Water', ...repeating }),
    todoService.createTodo({ content: 'kitchen', parent_todo_id: parent.sync_id }),
  ].map(({ id }) => id);
  const isOpenNow = (id: number) => isOpen(todoService.getTodoById(id) ?? parent);
  const toggle = async () => {
    for (const id of ids) await call('toggle_todo_complete', { id });
    return ids.map(isOpenNow);
  };
  todoService.readTodos.remember(
    'mcp ',
    ids.flatMap((id) => todoService.getTodoById(id) ?? []),
  );
  // The user completes all of them on 8 May without the client knowing.
  for (const id of [...ids, parent.id]) todoService.toggleTodoComplete(id);
  vi.setSystemTime(new Date(2026, 4, 9, 10));
  expect(ids.map(isOpenNow)).toEqual([false, true, true]);
  expect(await toggle()).toEqual([false, true, true]);
  expect(await toggle()).toEqual([true, false, false]);
  expect(await toggle()).toEqual([false, true, true]);
});

it('completes a repeating todo for today', async () => {
  const today = localDay(new Date());
  await call('create_todo', { content: 'Water', due_date: today });
  await call('update_todo', { id: 1, repeat_type: 'daily' });
  // `completions` is a JSON list of days, kept as text. An answer without data is turned into
  // `refused`.
  const days = async (args: object) =>
    (await call('update_todo', { id: 1, ...args })).data?.completions ?? 'refused';
  expect(await days({ is_completed: true })).toBe(`["${today}"]`);
  // Completing twice on one day must not enter the day twice.
  expect(await days({ is_completed: true })).toBe(`["${today}"]`);
  // Beside another change `is_completed: false` does not take the day back; sent without one, as
  // in the next line, it does.
  expect(await days({ is_completed: false, content: 'Water plants' })).toBe(`["${today}"]`);
  expect(await days({ is_completed: false })).toBe('[]');
  expect(await days({ due_date: '2999-01-01' })).toBe('[]');
  // With the due date in the far future nothing is due today, so there is no day to complete.
  expect(await days({ is_completed: true })).toBe('refused');
  expect(await call('toggle_todo_complete', { id: 1 })).toMatchObject({ isError: true });
});

it('keeps what the user has added to a todo, however often a client goes on from its own text', async () => {
  await call('create_todo', { content: 'Trip', description: 'step 1' });
  // Plays the user, who writes through the service; `update` plays the client.
  const type = (description: string) => services.todoService.updateTodo(1, { description });
  const update = async (description: string) =>
    (await call('update_todo', { id: 1, description })).data.description;
  type('step 1\npassport');
  // The client replaces its own line, `step 1`, and the user's `passport` stays. The next call
  // must work the same way although the client still leaves `passport` out: its new text is
  // compared with what it sent before, not with the merged result.
  expect(await update('step 2')).toBe('step 2\npassport');
  expect(await update('step 3')).toBe('step 3\npassport');
  startServices();
  // The same must hold after the services have been rebuilt, so the knowledge cannot live in their
  // memory alone.
  expect(await update('step 4')).toBe('step 4\npassport');
  type('visa\nstep 4\npassport');
  // Sorted, because the test fixes which lines survive but not their order.
  expect((await update('step 5')).split('\n').sort()).toEqual(['passport', 'step 5', 'visa']);
  startServices();
  // Here the client sends the user's lines as well, so its text is taken as it stands and no line
  // is doubled.
  expect(await update('visa\npassport\nstep 6')).toBe('visa\npassport\nstep 6');

  await call('list_todos');
  // After listing, the client has seen the whole description; what it leaves out now is meant to
  // go.
  expect(await update('step 7')).toBe('step 7');
  // Written straight to the database to get a description of NULL. It must work as a starting
  // point for merging as well: the user's line and the client's are joined.
  manager.getDatabase().exec('UPDATE todos SET description = NULL');
  await call('list_todos');
  type('visa');
  expect(await update('money')).toBe('visa\nmoney');
});

it('adds to a description that the client has never read, and replaces it when it has', async () => {
  services.todoService.createTodo({ content: 'Rent', description: 'by transfer', tags: 'home' });
  const update = async (changes: object) => (await call('update_todo', { id: 1, ...changes })).data;
  expect(await update({ description: 'paid', tags: 'done' })).toMatchObject({
    description: 'by transfer\npaid',
    tags: 'home,done',
  });
  await call('list_todos');
  expect(await update({ content: 'The rent', description: 'paid' })).toMatchObject({
    content: 'The rent',
    description: 'paid',
  });
});

it('takes no older copy of a note for a wish to rename its todos', async () => {
  const { noteService, todoService } = services;
  const { sync_id } = todoService.createTodo({ content: 'milk' });
  const line = (name: string) => `- [ ] [${name}](app://todo/${sync_id})`;
  const write = async (name: string) => {
    await call('update_note', { id: 1, content: line(name) });
    return todoService.getTodoById(1)?.content;
  };
  noteService.noteDAO.create({ content: line('milk') });
  await call('get_note', { id: 1 });
  todoService.updateTodo(1, { content: 'oat milk' });
  noteService.noteDAO.update(1, { content: line('oat milk') });
  // `milk` is the name that the client read before the user changed it, so it is a stale copy and
  // renames nothing.
  expect(await write('milk')).toBe('oat milk');

  noteService.noteDAO.update(1, { content: line('oat milk') });
  // A search result counts as reading too. The client now knows `oat milk`, so `soy milk` is a
  // deliberate new name.
  await call('search_notes', { keyword: 'oat' });
  expect(await write('soy milk')).toBe('soy milk');
  startServices();
  expect(await write('milk')).toBe('soy milk');
  await call('update_note', { id: 1, content: '# List\n\n- [ ] soy milk' });
  expect(noteService.noteDAO.findById(1)?.content).toBe(`# List\n\n${line('soy milk')}`);
});

it('announces what it does to todos, and lists the done ones only when asked', async () => {
  const heard = vi.fn();
  services.todoService.on('todo-created', heard).on('todo-updated', heard);
  await call('create_todo', { content: 'Call' });
  await call('update_todo', { id: 1, is_urgent: true });
  await call('toggle_todo_complete', { id: 1 });
  // One event for the creation and one each for the update and the toggle.
  expect(heard).toHaveBeenCalledTimes(3);
  expect((await call('list_todos')).data).toEqual([]);
  expect((await call('list_todos', { includeCompleted: true })).data).toMatchObject([{ is_urgent: 1 }]);
});

// A list of messages is joined to one text with a line of the form `role: content` for each
// message. The refusal that the memory service returns reaches the client as a plain failure
// without its details.
it.each([
  [undefined, ''],
  [
    [
      { role: 'user', content: '你好' },
      { role: 'assistant', content: '好' },
    ],
    'user: 你好\nassistant: 好',
  ],
])('makes a memory of %j', async (messages, content) => {
  const addMemory = vi.fn().mockResolvedValue({ success: false, blocked: true });
  services = { ...services, mem0Service: { addMemory, searchMemories: vi.fn() } };
  expect(await call('add_memory', { messages })).toEqual({
    success: false,
    message: '添加记忆失败',
    data: {},
  });
  expect(addMemory).toHaveBeenCalledWith('current_user', content, { metadata: {} });
});

it('finds a memory that was not there when the server started', async () => {
  const mem0Service = {
    addMemory: vi.fn().mockResolvedValue({ success: true, id: 3 }),
    searchMemories: vi.fn(),
  };
  // The first start yields no service, the later ones do. The second call succeeds because the
  // server asks again instead of holding on to the first failure.
  const startMemory = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValue(mem0Service);
  services = { ...services, startMemory };
  expect(await call('add_memory', { messages: 'likes tea' })).toMatchObject({ success: false });
  expect(await call('add_memory', { messages: 'likes tea' })).toMatchObject({ data: { id: 3 } });
});

// A limit above 500 is cut to 500 and a number written as text is accepted; 0, negative numbers
// and words fall back to 100.
it.each([
  [1000, 500],
  ['3', 3],
  [0, 100],
  [-1, 100],
  ['many', 100],
])('answers a limit of %j with %i records of a widget', async (limit, length) => {
  const { dao, widgetService } = addProgramServices();
  widgetService.getInstance.mockResolvedValue({
    instance: { id: 'i', name: 'May' },
    widget: { name: 'Bills' },
  });
  vi.spyOn(dao, 'listRecords').mockReturnValue(new Array(600).fill({}));
  const { records, ...rest } = await call('query_widget_data', {
    instance_id: 'i',
    collection: 'rows',
    limit,
  });
  // `count` tells how many records there are, 600, not how many were returned, so a client can see
  // that the list was cut.
  expect(rest).toEqual({ widget: 'Bills', instance: 'May', collection: 'rows', count: 600 });
  expect(records).toHaveLength(length);
});

it('takes the text "false" for false', async () => {
  const { id } = (await call('create_todo', { content: 'Call', is_urgent: 'false', is_important: 'True' }))
    .data;
  expect((await call('update_todo', { id, is_completed: 'false' })).data).toMatchObject({
    is_urgent: 0,
    is_important: 1,
    is_completed: 0,
  });
  await call('update_todo', { id, is_completed: 'true' });
  expect((await call('list_todos', { includeCompleted: 'false' })).data).toEqual([]);
});

it('takes null in the changes of a todo as left out, except for its date', async () => {
  const todo = {
    content: 'Call back',
    description: 'About the rent',
    is_urgent: true,
    due_date: '2030-01-02',
  };
  const { id } = (await call('create_todo', todo)).data;
  const nulls = { content: null, description: null, is_urgent: null, due_date: null };
  // The date alone can be taken away with null; for the other fields null keeps what is stored.
  expect(await call('update_todo', { id, ...nulls })).toMatchObject({
    data: { ...todo, is_urgent: 1, due_date: null },
  });
});

it('takes nothing away because a client fills in every field, and what it asks for by itself', async () => {
  const note = { title: 'Plan', content: 'one', category: 'work', tags: 'a' };
  const { id } = (await call('create_note', note)).data;
  const edit = async (changes: object) => (await call('update_note', { id, ...changes })).data;
  const blanks = { title: '', content: '', category: '', tags: '' };
  // Blanks beside a real change are taken for fields that the client merely filled in, so just the
  // title changes.
  expect(await edit({ ...blanks, title: 'New' })).toMatchObject({ ...note, title: 'New' });
  // A blank sent as the sole change is a wish to empty that field.
  expect(await edit({ tags: '' })).toMatchObject({ ...note, title: 'New', tags: '' });
  // Several blanks and nothing else could mean either, so the call is refused with the advice to
  // send that one field alone.
  expect(await call('update_note', { id, ...blanks })).toMatchObject({
    error: expect.stringContaining('只传这一项'),
  });
  // The rest of the record is exactly what was just read, so the blank content is the one
  // difference and counts as a wish.
  expect((await edit({ ...(await call('get_note', { id })).data, content: '' })).content).toBe('');

  const todo = { content: 'Rent', description: 'by transfer', due_date: '2030-01-02' };
  await call('create_todo', todo);
  const change = async (changes: object) => (await call('update_todo', { id: 1, ...changes })).data;
  expect(await change({ content: '', description: '', due_date: '', is_urgent: true })).toMatchObject(todo);
  expect(await change({ due_date: '' })).toMatchObject({ ...todo, due_date: null });
});
