import { afterEach, expect, test, vi } from 'vitest';
import { describeInTimeZones } from '../../../../../../common/testTimeZones';
import { useToolServices } from '../../testTools';

const { call, noteDAO, todoDAO } = useToolServices();
const subtasksOfFirst = () => todoDAO.getSubtasks(todoDAO.findAll()[0]?.sync_id ?? '');

// The test about today sets the clock, which would otherwise stay at that day for the tests after
// it.
afterEach(() => vi.useRealTimers());

test.each([
  [
    { repeat_type: 'weekly', repeat_days: '5, 1,1,9', repeat_interval: '2 周' },
    { repeat_days: '1,5', repeat_interval: 2, is_recurring: 1 },
  ],
  [
    { repeat_type: 'daily', repeat_days: '1,2', repeat_interval: 400 },
    { repeat_days: '', repeat_interval: 365 },
  ],
  [
    { repeat_type: 'hourly', repeat_interval: 0 },
    { repeat_type: 'none', repeat_interval: 1, is_recurring: 0 },
  ],
  [
    { is_important: true, is_urgent: 'false', parent_id: null, due_date: '' },
    { is_important: 1, is_urgent: 0, due_date: null },
  ],
])('stores %j', async (args, stored) => {
  await call('create_todo', { content: '跑步', ...args });
  expect(todoDAO.findAll()).toMatchObject([stored]);
});

test('subtasks name their parent by its sync id', async () => {
  const parent = todoDAO.create({ content: '搬家' });
  // The parent is given by its row id, and the empty object and the null among the subtasks must
  // vanish without failing the call.
  await call('create_todo', {
    content: '打包',
    parent_id: parent.id,
    subtasks: [{ content: '书' }, {}, null],
  });
  const [child] = todoDAO.getSubtasks(parent.sync_id);
  expect(child?.content).toBe('打包');
  expect(todoDAO.getSubtasks(child?.sync_id ?? '')).toMatchObject([{ content: '书' }]);
});

test('todos from a note link to it, and the note gets its list once', async () => {
  const note = noteDAO.create({ title: '会议[1]', content: '纪要' });
  // Each bracket of the title has become a blank, hence the one before the closing bracket.
  const link = `[会议 1 ](app://note/${note.sync_id})`;
  const todo = { content: '跟进', description: '周五前', subtasks: [{ content: '写信' }] };
  expect(
    await call('create_todo', { ...todo, source_note_id: note.sync_id, embed_in_note: true }),
  ).toMatchObject({
    success: true,
    noteId: note.sync_id,
    subtasks: [{ content: '写信', is_completed: 0 }],
  });
  expect(todoDAO.findAll()).toMatchObject([{ description: `周五前\n\n${link}` }]);
  // This subtask had no description of its own, so the link is all of it.
  expect(subtasksOfFirst()).toMatchObject([{ description: link }]);

  expect(
    await call('create_todos', {
      todos: [todo, { content: ' ' }],
      source_note_id: `${note.id}`,
      embed_in_note: true,
    }),
  ).toMatchObject({ count: 1 });
  // Both calls asked for the list, yet the note holds a single one.
  expect(noteDAO.findById(note.id)?.content).toBe(
    `纪要\n\n[待办清单](app://todo-list/note%2F${note.sync_id})\n\n`,
  );
});

test.each([true, false])(
  'a failure takes back every todo of its call (from a note: %s)',
  async (isFromNote) => {
    const note = noteDAO.create({ content: '纪要' });
    const todos = [
      { content: '一', subtasks: [{ content: '步' }] },
      { content: '二', parent_id: 999 },
    ];
    const source = isFromNote ? { source_note_id: note.id, embed_in_note: true } : {};
    await expect(call('create_todos', { todos, ...source })).rejects.toThrow('未找到ID为 999 的父待办');
    expect([todoDAO.findAll(), noteDAO.findById(note.id)]).toEqual([[], note]);
  },
);

test.each([
  [{ content: ' ' }, '待办内容不能为空'],
  [{ embed_in_note: true }, '插入待办清单需要指定 source_note_id'],
  [{ source_note_id: 'gone' }, '来源笔记不存在或已删除'],
  [{ source_note_id: 'board', embed_in_note: true }, '待办清单只能插入文本笔记'],
])('refuses %j', async (args, message) => {
  // Made for every case, though only the last one names it. The content "事" is valid, so each
  // refusal comes from what the case adds or overrides.
  noteDAO.create({ sync_id: 'board', note_type: 'whiteboard' });
  await expect(call('create_todo', { content: '事', ...args })).rejects.toThrow(message);
  expect(todoDAO.findAll()).toEqual([]);
});

// "2026-02-30" has the right form but is no day. The error has to quote the given text, by which
// the model can tell which date was meant.
test.each(['明天', '2026', '2026-02-30', '2026-02-30 10:00', '2026-03-01 25:00'])(
  'the due date %s fails the call before anything is written',
  async (due_date) => {
    // The bad date sits in the last subtask, so all items must have been read before the first is
    // stored.
    const todos = [{ content: '一' }, { content: '二', subtasks: [{ content: '三', due_date }] }];
    await expect(call('create_todos', { todos })).rejects.toThrow(due_date);
    expect(todoDAO.findAll()).toEqual([]);
  },
);

test('a search goes by status and words, the pressing ones first', async () => {
  todoDAO.create({ content: 'Mail' });
  todoDAO.create({ content: '回信', description: 'e-MAIL', is_important: 1 });
  todoDAO.create({ content: 'mail 已发', is_completed: 1 });
  todoDAO.create({ content: '别的' });
  // One matches by its content, the other by its description, both regardless of case. The
  // important one comes first though it was created later.
  expect(await call('search_todos', { query: 'mail', status: 'pending' })).toMatchObject({
    todos: [{ content: '回信' }, { content: 'Mail' }],
  });
  expect(await call('search_todos', { status: 'completed' })).toMatchObject({
    todos: [{ timeLabel: '已完成' }],
  });
  // The limit cuts the list but not the total.
  expect(await call('search_todos', { limit: 3 })).toMatchObject({ total: 4, todos: [{}, {}, {}] });
});

describeInTimeZones('due dates', () => {
  // A day alone is stored as it is, with has_time 0. With a time it is stored as the UTC moment of
  // that local time, which can fall on another date.
  test.each([
    ['2026-03-05', '2026-03-05', 0],
    ['2026-03-05 00:30', new Date(2026, 2, 5, 0, 30).toISOString(), 1],
    ['2026-03-05T23:30:00', new Date(2026, 2, 5, 23, 30).toISOString(), 1],
  ])('%s is local', async (given, due_date, has_time) => {
    await call('create_todo', {
      content: '事',
      due_date: given,
      subtasks: [{ content: '步', due_date: given }],
    });
    expect([...todoDAO.findAll(), ...subtasksOfFirst()]).toMatchObject(Array(2).fill({ due_date, has_time }));
    // Times come back in local form with a T and seconds, so "2026-03-05 00:30" is shown as
    // "2026-03-05T00:30:00".
    const shown = { due_date: given.replace(' ', 'T').replace(/T00:30$/, 'T00:30:00') };
    expect(await call('search_todos', {})).toMatchObject({ todos: [{ ...shown, subtasks: [shown] }] });
  });

  test('today has what is open and due by the end of the local day', async () => {
    vi.setSystemTime(new Date(2026, 2, 5, 12));
    // 23:59 is still today and midnight of the 6th is not; the empty date means no due date, which
    // is never due.
    const dates = ['2026-03-04', '2026-03-05', '2026-03-05 23:59', '2026-03-06 00:00', '2026-03-06', ''];
    const subtasks = [{ content: '步', due_date: '2026-03-05' }];
    await call('create_todos', {
      todos: dates.map((due_date) => ({ content: `于${due_date}`, due_date, subtasks })),
    });
    todoDAO.create({ content: '已做', due_date: '2026-03-05', is_completed: 1 });
    expect(await call('get_today_todos')).toMatchObject({
      todos: [
        { content: '于2026-03-04', isOverdue: true, subtasks: [{ content: '步' }] },
        { content: '于2026-03-05', isDueToday: true },
        { content: '于2026-03-05 23:59', isDueToday: true },
      ],
    });
  });
});
