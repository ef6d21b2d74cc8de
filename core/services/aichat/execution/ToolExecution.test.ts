/*
 * Drives tool calls through the whole chat service: a call to a write tool answers with a card or
 * an error, the card is confirmed through world.chat, and the DAOs then show what was stored. The
 * tests share one world and put their own listeners, getters and optional services into it.
 * Several expect complete lists or ids that count from 1, so they need to start from empty tables.
 */
import { formatISO } from 'date-fns';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { drawingDigest } from '../../../../common/drawingDigest';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { WidgetDAO } from '../../../dao/WidgetDAO';
import { createStandIn } from '../../testStandIn';
import type { WidgetService } from '../../widgets/WidgetService';
import type { AutomationScheduler } from '../automation/AutomationScheduler';
import { useTestChat } from '../testChat';
import { fakeMemory } from '../testMemory';

const world = useTestChat();
const { noteDAO, call } = world;
/**
 * Written out here as well as in ConfirmedActions; toEqual compares the exact wording, so both
 * have to change together.
 */
const GONE = { success: false, error: '待确认操作不存在或已过期' };

// Done here and not at the end of a test, so that a failed expectation does not leave a frozen
// clock to the next one.
afterEach(() => vi.useRealTimers());

describe('a call that would write', () => {
  it('shows an edit before and after, and changes nothing until it is confirmed', async () => {
    const { id } = noteDAO.create({ title: '计划', content: '周三开会，周五出差' });
    const announced = vi.fn();
    world.chat.setNotesChangedListener(announced);
    // 周 stands twice in the note, in 周三 and 周五, so the call does not say which place is meant and
    // is refused.
    const twice = await call('edit_note', { id, edits: [{ find: '周', replace: '星期' }] });
    expect(twice).toEqual({ success: false, error: expect.any(String) });

    // A content of null beside the edits has to count as not given; taken as a rewrite, it would
    // not yield a partial preview.
    const card = await call('edit_note', { id, content: null, edits: [{ find: '周三', replace: '周四' }] });
    expect(card.preview).toMatchObject({
      mode: 'partial',
      total: 1,
      changes: [{ before: '周三', after: '周四' }],
    });
    expect(announced).not.toHaveBeenCalled();

    expect(await world.chat.executePendingAction(card.actionId)).toMatchObject({ success: true });
    expect(announced.mock.calls).toMatchObject([[[{ id, content: '周四开会，周五出差' }], 'edit_note']]);
    // The first run has taken the entry out of the store, and no snapshot is passed here to stand
    // in for it.
    expect(await world.chat.executePendingAction(card.actionId)).toEqual(GONE);
  });

  it('does not rewrite a note that the user has changed since', async () => {
    const { id } = noteDAO.create({ content: '旧' });
    const card = await call('edit_note', { id, content: '新', _base_hash: '编的' });
    // The note changes between card and confirmation. The card was made for 旧, so the run has to
    // fail and leave the newer text in place.
    noteDAO.update(id, { content: '我又写了' });
    expect(await world.chat.executePendingAction(card.actionId)).toMatchObject({ success: false });
    expect(noteDAO.findById(id)?.content).toBe('我又写了');
  });

  // A markdown fence is taken off only if it encloses the whole text. ```js stays because it is a
  // code block of its own, and the text with 乙 stays because its first fence closes before the
  // end. Weekdays end up as sorted numbers from 1 to 7: '1-5' becomes 1,2,3,4,5, and [0, 6]
  // becomes 6,7 since 0 is Sunday. The monthly '1' can be dropped because the due date already
  // falls on the first.
  it.each([
    [
      'create_note',
      { title: '新', content: '```markdown\n# 甲\n\n```js\na\n```\n```' },
      { content: '# 甲\n\n```js\na\n```' },
    ],
    ['create_note', { title: '新', content: '```js\na\n```' }, { content: '```js\na\n```' }],
    ['create_note', { title: '新', content: '````md\n```\na\n```\n````' }, { content: '```\na\n```' }],
    [
      'create_note',
      { title: '新', content: '```md\n# 甲\n```\n乙\n```js\na\n```' },
      { content: '```md\n# 甲\n```\n乙\n```js\na\n```' },
    ],
    ['edit_note', { append: '```md\n## 结论\n```', tags: '#家 #急' }, { append: '## 结论', tags: '家,急' }],
    ['create_todo', { content: '买菜', tags: '["家", "急"]' }, { tags: '家,急' }],
    ['create_todo', { content: '买菜', subtasks: [{ title: '葱' }] }, { subtasks: [{ content: '葱' }] }],
    [
      'create_todo',
      { content: '站会', repeat_type: 'weekly', repeat_days: '1-5', repeat_interval: '2 周' },
      { repeat_days: '1,2,3,4,5', repeat_interval: 2 },
    ],
    ['create_todo', { content: '爬山', repeat_type: 'weekly', repeat_days: [0, 6] }, { repeat_days: '6,7' }],
    [
      'create_todo',
      { content: '房租', repeat_type: 'monthly', repeat_days: '1', due_date: '2030-02-01', order: 1 },
      { repeat_type: 'monthly', repeat_days: '' },
    ],
    [
      'create_todo',
      { content: '买菜', repeat_type: 'once', repeat_interval: 'none' },
      { repeat_type: 'none' },
    ],
  ])('reads the arguments of %s as the model meant them: %j', async (name, args, settled) => {
    const { id } = noteDAO.create({ content: '旧' });
    expect((await call(name, { id, ...args })).args).toMatchObject(settled);
  });

  // Here the fence may be part of what the user keeps in the note, so the same wrapping that is
  // removed elsewhere has to survive.
  it('keeps a text in its fence where the note has such blocks already', async () => {
    const { id } = noteDAO.create({ content: '```markdown\n# 模板一\n```' });
    const append = '```markdown\n# 模板二\n```';
    expect((await call('edit_note', { id, append })).args).toMatchObject({ append });
  });

  // Each row holds something that could only be dropped or overwritten: a weekday by name, steps
  // as one text instead of a list, and plain text for a note whose content is a drawing. The
  // answer has to be an error, not a card that leaves it out.
  it.each([
    ['create_todo', { content: '买菜', repeat_type: 'weekly', repeat_days: ['周一'] }],
    ['create_todo', { content: '买菜', subtasks: '葱\n姜' }],
    ['edit_note', { content: '甲' }],
  ])('makes no card of %s where something would be lost without a word: %j', async (name, args) => {
    const { id } = noteDAO.create({ note_type: 'whiteboard', content: '{"elements":[]}' });
    expect(await call(name, { id, ...args })).toEqual({ success: false, error: expect.any(String) });
  });

  it('makes no card of an edit in a note that lies in the trash', async () => {
    const { id } = noteDAO.create({ content: '旧' });
    noteDAO.softDelete(id);
    const error = `未找到ID为 ${id} 的笔记`;
    expect(await call('edit_note', { id, content: '新' })).toEqual({ success: false, error });
  });

  // The value is trimmed and put in lower case, action stands in for a missing mode, and mode wins
  // where both are given. A patch that is the text 'null' counts as none.
  it.each([
    [{ action: ' Replace' }, '整张重画', { mode: 'replace' }],
    [{ mode: 'replace', patch: 'null' }, '整张重画', { mode: 'replace' }],
    [{ mode: 'append', action: 'replace' }, '追加内容', { mode: 'append' }],
  ])('says on its card what %j does to a whiteboard', async (how, said, settled) => {
    const drawing = { target_note_id: 7, mermaid: 'graph LR' };
    const card = await call('update_whiteboard', { ...drawing, ...how });
    // toEqual also shows that action and patch are gone from the arguments, so what runs later
    // cannot read them differently from the card.
    expect([card.summary, card.args]).toEqual([`修改画布 #7（${said}）`, { ...drawing, ...settled }]);
  });

  it('tells the page which drawing it would replace, and its card how much of it there is', async () => {
    const elements = [{ id: 'a' }, { id: 'b', isDeleted: true }];
    const { id } = noteDAO.create({ note_type: 'whiteboard', content: JSON.stringify({ elements }) });
    // Both values are the model's own claims and have to be overwritten with those worked out from
    // the stored drawing.
    const claimed = { _base_hash: '编的', replaced_elements: 0 };
    const board = { target_note_id: id, mermaid: 'graph LR', ...claimed };
    // Of the two elements one is marked as deleted, so the digest covers only 'a' and the count is
    // 1.
    expect((await call('update_whiteboard', { ...board, mode: 'replace' })).args).toMatchObject({
      _base_hash: drawingDigest([{ id: 'a' }]),
      replaced_elements: 1,
    });
    // Without a mode nothing is replaced, so the claimed digest is removed and not corrected.
    expect((await call('update_whiteboard', board)).args).not.toHaveProperty('_base_hash');
  });

  it('names the records on its card, and never as the model would', async () => {
    const { id } = noteDAO.create({ title: '例会', content: '周三' });
    const parent = world.todoDAO.create({ content: '搬家' });
    const edit = await call('edit_note', { id, append: '周四', note_title: '编的' });
    expect(edit.summary).toBe('修改笔记「例会」中的 1 处内容');
    const todo = { content: '打包', parent_id: parent.id };
    expect((await call('create_todo', { ...todo, source_note_id: id })).summary).toBe(
      '创建待办「打包」，作为待办「搬家」的子任务，关联笔记「例会」',
    );
    expect((await call('create_todos', { todos: [todo] })).args.todos).toMatchObject([
      { parent_content: '搬家' },
    ]);
    // One note that exists is enough for a card. The entry for 99 stays, but loses the title the
    // model made up for it; if none of the notes existed, the call would be refused, as the table
    // of errors below shows.
    const edits = [
      { id, title: '周会' },
      { id: 99, title: '没有', note_title: '编的' },
    ];
    expect((await call('edit_notes', { edits })).args.edits).toEqual([
      { id, title: '周会', note_title: '例会', note_tags: '' },
      { id: 99, title: '没有' },
    ]);
  });

  it('tells how much shorter a note would become', async () => {
    const lines = Array.from({ length: 30 }, (_, day) => `第 ${day} 天`);
    const { id } = noteDAO.create({ content: lines.join('\n\n') });
    // Five lines and a remark stand in for all thirty. The old text has 10 × 5 + 20 × 6 characters
    // and 29 breaks of two, 228 in all; the new one has 25 + 10 + 5 × 2 = 45, so lostChars is 183.
    const content = [...lines.slice(0, 5), '（其余部分保持不变）'].join('\n\n');
    const { preview } = await call('edit_note', { id, content });
    expect(preview).toMatchObject({
      mode: 'rewrite',
      total: 1,
      lostChars: lines.join('\n\n').length - content.length,
    });
  });

  // Mermaid text describes a whole drawing, so the mode has to say whether it is added or takes
  // the place of the old one. 'edit' says neither, and the error names the two that do.
  it('makes no card of a drawing that would take the place of a whiteboard as an "edit"', async () => {
    const answer = await call('update_whiteboard', { mermaid: 'graph LR', mode: 'edit' });
    expect(answer).toEqual({ success: false, error: expect.stringContaining('append 或 replace') });
  });

  it('holds on to the whiteboard that was open when nothing else names one', async () => {
    const shown = noteDAO.create({ note_type: 'whiteboard' });
    world.chat.setCurrentNoteGetter(async () => shown);
    const card = await call('update_whiteboard', { mermaid: 'graph LR', mode: 'replace' });
    // The id is fixed when the card is made, so opening another note before confirming does not
    // move the change there.
    expect(card.args.target_note_id).toBe(shown.id);
  });

  // The draft_id given by the model is dropped from the arguments, which leaves them empty.
  it('does not let the model claim that a widget has passed its trial', async () => {
    expect((await call('create_widget', { draft_id: 'draft' })).args).toEqual({});
  });

  it.each([
    ['update_settings', { changes: [] }, '一次请修改 1–10 项设置'],
    ['create_todo', { content: '买菜', due_date: '明天' }, '截止日期无法识别：明天'],
    [
      'create_todos',
      { todos: [{ content: '买菜', subtasks: [{ content: '鱼', due_date: '明天' }] }] },
      '截止日期无法识别',
    ],
    ['create_todos', { todos: '[{"content":"买菜"}]' }, 'todos 必须是数组'],
    ['create_todos', { todos: [{ content: '买菜', parent_id: 99 }] }, '未找到ID为 99 的父待办'],
    ['create_todos', { todos: [{ content: '买菜' }], embed_in_note: true }, '需要指定 source_note_id'],
    ['create_todo', { content: '搬家', subtasks: [{ content: '打包', subtasks: ['书'] }] }, '不能再有子任务'],
    ['create_todo', { content: '书', parent_id: 2 }, '本身是子任务'],
    ['create_todo', { content: '书', parent_id: 1, subtasks: ['小说'] }, '不能再有子任务'],
    ['create_todo', { content: '站会', repeat_type: 'weekdays' }, '每个工作日是 weekly'],
    ['create_todo', { content: '站会', repeat_type: 'daily', repeat_days: '1-5' }, '只能和 repeat_type'],
    ['create_todo', { content: '站会', repeat_type: 'weekly', repeat_interval: '两周' }, '重复间隔无法识别'],
    ['create_todo', { content: '房租', repeat_type: 'monthly', repeat_days: '1' }, '由 due_date 决定'],
    ['create_note', { title: '周报', content: ['# 周报', '一切正常'] }, 'content 必须是文本'],
    ['edit_notes', { edits: [{ id: 99, title: '题' }] }, '未找到这些笔记'],
    ['edit_notes', { edits: [{ id: 1, title: '', tags: '' }] }, '没有要修改的内容'],
    ['create_note', { title: '', content: ' ' }, '标题和内容不能为空'],
    ['create_todo', { content: '' }, '待办内容不能为空'],
    ['create_todos', { todos: [{ content: '' }] }, '待办内容不能为空'],
    ['update_memory', { id: 99, content: '茶' }, '未找到这条记忆'],
    ['cancel_scheduled_task', { id: 99 }, '没有找到这个定时任务'],
    ['create_widget_instance', { widget_id: 99 }, '组件不存在'],
    ['add_widget_records', { instance_id: 99 }, '实例不存在'],
    ['edit_note', { text: '新' }, '没有要修改的内容'],
    ['edit_note', { edits: [{ find: '旧', replace: 5 }] }, '第 1 处修改的 replace 必须是文本'],
  ])('makes no card of %s with %j, which could not work', async (name, args, error) => {
    // These services have to be present but know nothing of id 99, so that the rows on memories,
    // widgets and tasks fail on the missing record.
    world.optional.mem0Service = fakeMemory();
    world.optional.widgetService = createStandIn<WidgetService>({ dao: new WidgetDAO(world.manager) });
    world.chat.setAutomationScheduler(createStandIn<AutomationScheduler>({ list: () => [] }));
    const { id } = noteDAO.create({ content: '旧' });
    const parent = world.todoDAO.create({ content: '搬家' });
    world.todoDAO.create({ content: '打包', parent_todo_id: parent.sync_id });
    expect(await call(name, { id, ...args })).toEqual({
      success: false,
      error: expect.stringContaining(error),
    });
  });

  it('shows on its card the texts that will be stored, whatever the model gave', async () => {
    world.optional.mem0Service = fakeMemory({ getContent: (id) => `第 ${id} 条` });
    const memory = await call('update_memory', {
      id: '7',
      content: ['茶', '咖啡'],
      previous_content: '编的',
    });
    // A list given for a text is joined with commas, and previous_content comes from the memory
    // service, whatever the model claimed.
    expect(memory.args).toEqual({ id: '7', content: '茶,咖啡', previous_content: '第 7 条' });
    const card = await call('create_todos', {
      todos: [{ content: '菜', description: ['![](https://a.example)'] }],
    });
    expect(card.args.todos).toEqual([{ content: '菜', description: '![](https://a.example)' }]);
  });

  it('takes a todo as models write it: every field filled in, days by their first second, steps as mere texts', async () => {
    // Models tend to fill in every field. Empty texts and a 0 for interval, parent or note have to
    // count as not given, or the call would fail on a parent or a note with the id 0.
    const blanks = { description: '', tags: '', repeat_type: '', repeat_days: '', repeat_interval: 0 };
    const todo = { ...blanks, content: '买菜', parent_id: 0, due_date: '2030-01-03T00:00:00' };
    // formatISO writes the local offset into the text, so this due date has to come back as the
    // local day, 2030-01-02, in whatever zone the test runs.
    const steps = ['牛奶', '', { content: '鸡蛋', due_date: formatISO(new Date(2030, 0, 2)) }];
    const todos = [
      { ...todo, subtasks: steps },
      '订票',
      { content: '' },
      { content: '跨年', due_date: '2030-01-01 00:00' },
    ];
    const card = await call('create_todos', { todos, source_note_id: 0, embed_in_note: false });
    expect(card.summary).toContain('批量创建 3 条待办，含 2 个子任务');
    expect(await world.chat.executePendingAction(card.actionId)).toMatchObject({ success: true });
    const stored = world.todoDAO.findAll({ sortBy: 'created_at' });
    // Midnight with seconds, as in 2030-01-03T00:00:00, is read as a day without a time.
    // 2030-01-01 00:00 has no seconds and is kept as a real time, so it is stored as an instant
    // with has_time 1.
    expect(stored.map(({ content, due_date, has_time }) => [content, due_date, has_time])).toEqual([
      ['买菜', '2030-01-03', 0],
      ['订票', null, 0],
      ['跨年', new Date(2030, 0, 1).toISOString(), 1],
    ]);
    expect(world.todoDAO.getSubtasks(stored[0]?.sync_id ?? '')).toMatchObject([
      { content: '牛奶' },
      { content: '鸡蛋', due_date: '2030-01-02' },
    ]);
  });

  it('says on its card on which day a repeating todo begins', async () => {
    // Only Date is replaced, so real timers go on running while calls are awaited.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 11, 10) }); // a Monday
    const todo = { content: '跑步', repeat_type: 'weekly', repeat_days: '2,4' };
    const timed = { ...todo, due_date: '2026-05-11 07:30' };
    const card = await call('create_todos', {
      todos: [{ ...todo, repeat_type: 'daily', repeat_days: '' }, todo, timed],
    });
    const days = ['2026-05-11', '2026-05-12', '2026-05-12T07:30:00'];
    expect(card.args.todos).toMatchObject(days.map((due_date) => ({ due_date })));
    await world.chat.executePendingAction(card.actionId);
    const stored = world.todoDAO.findAll({ sortBy: 'created_at' }).map(({ due_date }) => due_date);
    // The card shows the timed date in local time without a zone; the database holds the same
    // moment as a UTC text.
    expect(stored).toEqual([...days.slice(0, 2), new Date(2026, 4, 12, 7, 30).toISOString()]);
  });

  it('makes a card of a canvas that no page could try, and none of one that failed', async () => {
    // The two answers are queued in order: the first check throws, which says nothing about the
    // canvas and so still gives a card; the second finds a fault, which goes back to the model as
    // an error.
    const checker = vi.fn().mockRejectedValueOnce(new Error('页面出错'));
    world.chat.setCanvasChecker(checker.mockResolvedValueOnce({ ok: false, error: '未知类型' }));
    expect(await call('create_whiteboard', {})).toHaveProperty('confirmationHint');
    const error = '画布没有通过渲染检查：未知类型。请修正后重新调用。';
    expect(await call('create_whiteboard', {})).toEqual({ success: false, error });
  });
});

describe('a confirmed card', () => {
  it.each<[string, ToolArguments, string[]]>([
    ['edit_note', { content: '新' }, ['旧']],
    ['edit_note', { append: '新' }, ['旧']],
    ['edit_note', { title: '新题', tags: '新' }, []],
    ['create_todo', { content: '买菜', embed_in_note: true }, ['旧']],
    ['create_todo', { content: '买菜' }, []],
  ])('of %s with %j keeps the texts %j, though the history is off', async (name, args, kept) => {
    const { id } = noteDAO.create({ content: '旧' });
    const card = await call(name, { id, source_note_id: id, ...args });
    expect(await world.chat.executePendingAction(card.actionId)).toMatchObject({ success: true });
    const { versions } = noteDAO.listVersions(id);
    expect(versions.map((version) => noteDAO.getVersion(id, version.id).content)).toEqual(kept);
  });

  it('runs from its own snapshot once the store has forgotten it, unless that names no write tool', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const card = await call('create_note', { title: '周报', content: '内容' });
    // Exactly the lifetime of an entry: take asks for an expiry later than now, so the action is
    // already gone at this very millisecond.
    vi.advanceTimersByTime(600_000);
    expect(world.chat.consumePendingAction(card.actionId)).toEqual(GONE);
    expect(await world.chat.executePendingAction('x', null, { ...card, name: 'read_note' })).toEqual(GONE);
    // Same id as before, but now with the card, from which the action is rebuilt. The one note
    // found below also shows that the two refused calls wrote nothing.
    await world.chat.executePendingAction(card.actionId, null, card);
    expect(noteDAO.findRecent()).toMatchObject([{ title: '周报' }]);
  });

  it('creates the todos as the user left them, and announces them with the note that embeds them', async () => {
    const { id } = noteDAO.create({ content: '购物' });
    const [onNotes, onTodos] = [vi.fn(), vi.fn()];
    world.chat.setNotesChangedListener(onNotes);
    world.chat.setTodosChangedListener(onTodos);
    const card = await call('create_todos', {
      todos: [{ content: '菜' }],
      source_note_id: id,
      embed_in_note: true,
    });
    await world.chat.executePendingAction(card.actionId, { todos: [{ content: '米' }] });
    expect(world.todoDAO.findAll()).toMatchObject([{ content: '米' }]);
    expect(onNotes.mock.calls).toMatchObject([[[{ id }], 'create_todos']]);
    expect(onTodos).toHaveBeenCalledOnce();
  });
});

it('stores each todo once when a card has failed half-way and is tried again', async () => {
  const [rice, greens] = [{ content: '米' }, { content: '菜' }];
  const parent = world.todoDAO.create({ content: '购物' });
  const card = await call('create_todos', { todos: [rice, { ...greens, parent_id: parent.id }] });
  world.todoDAO.softDelete(parent.id);
  expect(await world.chat.executePendingAction(card.actionId)).toMatchObject({ success: false });
  // The failed run has used up the stored entry, so the card is passed as a snapshot. The parent
  // is left out this time so that 菜 can succeed.
  await world.chat.executePendingAction(card.actionId, { todos: [rice, greens] }, card);
  // 米 and 菜 make two, as the parent in the trash is not listed; storing 米 a second time would make
  // three.
  expect(world.todoDAO.findAll()).toHaveLength(2);
});

it('takes the current note from the request, and asks the main window only without one', async () => {
  const [shown, attached] = [noteDAO.create({ title: '屏幕上的' }), noteDAO.create({ title: '附上的' })];
  world.chat.setCurrentNoteGetter(async () => shown);
  const age = { timeLabel: '', stalenessLabel: '' };
  // Title and content are left empty on purpose: 附上的 can then reach the answer only by way of the
  // id, from the stored note.
  const currentNote = {
    ...age,
    id: attached.id,
    title: '',
    note_type: 'markdown',
    tags: '',
    content: '',
  } as const;
  const read = (options = {}) => world.chat._executeTool('get_current_note', {}, options);
  expect(await read({ contextPackage: { currentNote } })).toContain('附上的');
  // A package without a note means that none was attached, so the note in the main window must not
  // slip in. Only a call with no package at all falls back to the getter.
  expect(await read({ contextPackage: {} })).not.toContain('屏幕上的');
  expect(await read()).toContain('屏幕上的');
});

describe('a long document', () => {
  it('grows part by part and ends as one card', async () => {
    const { doc_id, ...progress } = await call('write_document', {
      title: '报告',
      content: '```markdown\n# 一\n正文\n```',
    });
    // Without white space the part is #, 一, 正 and 文, so 4 characters; the fence around it is not
    // counted, because it has been taken off.
    expect(progress).toMatchObject({ parts: 1, chars: 4, headings: ['# 一'] });
    // A part of mere white space is refused and leaves the draft as it was, so the next call can
    // go on with the same doc_id.
    expect(await call('write_document', { doc_id, content: ' ' })).toHaveProperty(
      'error',
      'content 不能为空',
    );

    const card = await call('write_document', { doc_id, content: '## 二', finished: true });
    // The card covers the joined document: the 4 characters from before and the 3 of ## 二 make 7.
    expect(card.summary).toBe('保存长文《报告》，约 7 字');
    await world.chat.executePendingAction(card.actionId);
    expect(noteDAO.findRecent()).toMatchObject([{ title: '报告', content: '# 一\n正文\n\n## 二' }]);
    // The draft is dropped with its finished part, so its doc_id cannot be used to add more
    // afterwards.
    expect((await call('write_document', { doc_id, content: '三' })).error).toContain('找不到文档');
  });

  it('is forgotten six hours after its last part', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const { doc_id } = await call('write_document', { title: '报告', content: '一' });
    // One millisecond past six hours. The draft is dropped only when its age is greater than the
    // limit, so at exactly 21,600,000 it would still be there.
    vi.advanceTimersByTime(21_600_001);
    expect((await call('write_document', { doc_id, content: '二' })).error).toContain('找不到文档');
  });
});
