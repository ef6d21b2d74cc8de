import { beforeEach, describe, expect, it, vi } from 'vitest';
import { textDigest } from '../../../common/textDigest';
import { NoteDAO } from '../../dao/NoteDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { NoteService } from '../notes/NoteService';
import type { LinkedTasks } from './LinkedTasks';

const manager = useTestDatabase();
const line = (name: string, mark = ' ', reference = 't') => `- [${mark}] [${name}](app://todo/${reference})`;

let notes: NoteDAO;
let todos: TodoDAO;
let service: NoteService;
let tasks: LinkedTasks;
let id: number;
let todoId: number;

beforeEach(() => {
  // A new `LinkedTasks` puts itself on the manager as its follower, so the service comes before
  // the first writes.
  service = new NoteService(manager);
  tasks = service.linkedTasks;
  notes = new NoteDAO(manager);
  todos = new TodoDAO(manager);
  todoId = todos.create({ sync_id: 't', content: '买牛奶' }).id;
  id = notes.create({ title: '清单', content: `前\n\n${line('买牛奶')}\n\n后` }).id;
});

/**
 * Index 2 skips `前` and the blank line. When the task is replaced by two lines, this reads the
 * first of them.
 */
const text = () => notes.findById(id)?.content.split('\n')[2];
const todo = () => [todos.findById(todoId)?.content, todos.findById(todoId)?.is_completed];
const write = (task: string) => notes.update(id, { content: `前\n\n${task}\n\n后` });
const addSubtask = () => todos.create({ content: '带袋子', parent_todo_id: 't' });
/** As earlier editions left it, or another device. */
const drift = (task: string) => notes.update(id, { content: `前\n\n${task}\n\n后` }, { skipChangeLog: true });
const versions = () =>
  notes.listVersions(id).versions.map((version) => notes.getVersion(id, version.id).content);

describe('an edit of the line', () => {
  it.each([
    [line('买豆浆'), line('买豆浆'), ['买豆浆', 0]],
    [line('买牛奶', 'x'), line('买牛奶', 'x'), ['买牛奶', 1]],
    [line('买豆浆', 'X'), line('买豆浆', 'X'), ['买豆浆', 1]],
    // Its words are gone for a moment, or for good.
    [line('待办'), line('待办'), ['买牛奶', 0]],
    [line(''), line(''), ['买牛奶', 0]],
    // A copied line that became another task.
    [`${line('买牛奶')}\n${line('买豆浆')}`, line('买牛奶'), ['买牛奶', 0]],
    ['', '', ['买牛奶', 0]],
  ])('%s', (edited, stored, expected) => {
    write(edited);
    expect(text()).toBe(stored);
    expect(todo()).toEqual(expected);
  });

  it('keeps the lines of a todo that has several', () => {
    todos.update(todoId, { content: '周末大扫除\n擦窗\n换床单' });
    expect(text()).toBe(line('周末大扫除 擦窗 换床单'));
    write(line('周末大扫除！ 擦窗 换被单'));
    expect(todo()).toEqual(['周末大扫除！\n擦窗\n换被单', 0]);
  });

  it('loses no words of a long todo', () => {
    const content = '带上'.repeat(150);
    todos.update(todoId, { content });
    write(line(`尽快${content}`));
    expect(todo()).toEqual([`尽快${content}`, 0]);
  });

  it('leaves a line without words alone while its note is written, and gives it the name back on the next day', async () => {
    write(line('待办'));
    // This edit is elsewhere in the note, but each write looks at the task lines again, and a
    // nameless one must stay as it is.
    write(`${line('待办')}\n更多`);
    expect([text(), ...todo()]).toEqual([line('待办'), '买牛奶', 0]);
    await tasks.settle({ isNewDay: true });
    expect(text()).toBe(line('买牛奶'));
  });

  it('leaves a line alone that undo brings back before its words', () => {
    write('');
    write(line('待办'));
    expect([text(), ...todo()]).toEqual([line('待办'), '买牛奶', 0]);
  });

  it('keeps both names when the todo got another one before its line followed', () => {
    drift(line('买鲜奶'));
    write(line('买鲜奶两瓶'));
    expect(todo()).toEqual(['买牛奶 / 买鲜奶两瓶', 0]);
    expect(text()).toBe(line('买牛奶 / 买鲜奶两瓶'));
  });

  it('takes what was typed on in a task before its new link was stored', () => {
    write('- [ ] 买牛奶');
    write(line('买牛奶两瓶'));
    expect(todo()).toEqual(['买牛奶两瓶', 0]);
  });

  it('takes what is typed in a task for which an older note has only a link', () => {
    drift('[买牛奶](app://todo/t)');
    write(line('先买奶'));
    expect([text(), ...todo()]).toEqual([line('先买奶'), '先买奶', 0]);
  });

  it('puts back a tick that the todo refuses, and tells the user why', async () => {
    addSubtask();
    // The changed first paragraph shows that a user's refused tick is put back alone, and the rest
    // of the edit is stored.
    const content = `前加字\n\n${line('买牛奶', 'x')}\n\n后`;
    const base = [textDigest(notes.findById(id)?.content ?? '')];
    const answer = await service.updateNote(id, { content, base });
    expect(answer).toMatchObject({ success: true, message: '请先完成全部子任务：带袋子' });
    expect(notes.findById(id)?.content).toBe(content.replace('[x]', '[ ]'));
    expect(todo()).toEqual(['买牛奶', 0]);
  });

  it.each([
    [true, '请先完成全部子任务：带袋子'],
    [false, '没有修改待办的权限，不能勾选连着待办的任务'],
  ])('fails a program whose tick is refused (it may change todos: %s)', async (renamesTodos, error) => {
    addSubtask();
    const before = notes.findById(id);
    // Makes the note one that the program has read. The test after this group leaves it out, and
    // there the write succeeds with the tick put back.
    if (before) service.readNotes.remember('widget', [before]);
    const content = `前加字\n\n${line('买牛奶', 'x')}\n\n后`;
    const program = { name: 'widget', renamesTodos };
    expect(await service.updateNote(id, { content, program })).toEqual({ success: false, error });
    // The whole record is compared: the error also keeps the changed first paragraph from being
    // stored.
    expect(notes.findById(id)).toEqual(before);
  });
});

it('tells a program that has never read the note why its ticks are put back', async () => {
  const program = { name: 'widget', renamesTodos: true };
  const answer = await service.updateNote(id, { content: line('买牛奶', 'x'), program });
  const message = expect.stringContaining('任务「买牛奶」已按待办恢复');
  expect(answer).toMatchObject({ success: true, data: { content: line('买牛奶') }, message });
});

it('lets all lines follow the todo, also in the trash, without an edit of their notes', () => {
  const other = notes.create({ content: `> ${line('买牛奶')}` });
  notes.softDelete(other.id);
  const before = notes.findById(id);
  const told = vi.fn();
  tasks.on('lines-written', told);
  todos.update(todoId, { content: '买[豆]浆', is_completed: 1 });
  expect(text()).toBe(line('买\\[豆\\]浆', 'x'));
  expect(notes.findByIdIncludeDeleted(other.id)?.content).toBe(`> ${line('买\\[豆\\]浆', 'x')}`);
  expect(notes.findById(id)?.updated_at).toBe(before?.updated_at);
  expect(versions()).toEqual([]);
});

it.each([
  [`walk ${'x'.repeat(192)} to`, ' the end', ['run', 'go']],
  [`买${'很'.repeat(198)}多`, '的东西', ['卖']],
  [`买${'真'.repeat(198)}多`, '的东西', ['明天再买']],
])(
  'keeps the end of a long task that its todo has no room for, whatever the todo is called now: %s',
  (seen, hidden, [verb = '', ...others]) => {
    write(line(`${seen}${hidden}`));
    expect(todo()).toEqual([seen, 0]);
    for (const name of [seen.replace(/^(?:walk|买)/, verb), ...others]) {
      todos.update(todoId, { content: name });
      expect(text()).toBe(line(`${name}${hidden}`));
      expect(todo()).toEqual([`${name}${hidden}`.slice(0, 200).trimEnd(), 0]);
    }
  },
);

it('takes the whole name of a todo that is longer than a task can make it', () => {
  const name = `买${'很'.repeat(230)}多`;
  todos.update(todoId, { content: name });
  todos.update(todoId, { content: `卖${name}` });
  expect(text()).toBe(line(`卖${name}`));
});

it('gives a restored todo the name that its line got meanwhile, and a restored version the state of its todo', () => {
  todos.delete(todoId);
  write(line('买豆浆'));
  todos.restore(todoId);
  expect(todo()).toEqual(['买豆浆', 0]);

  const note = notes.findById(id);
  if (note) notes.keepVersion({ ...note, content: `旧\n\n${line('买牛奶', 'x')}` });
  const { versions: kept, revision } = notes.listVersions(id);
  notes.restoreVersion(id, kept[0]?.id ?? 0, revision);
  expect(notes.findById(id)?.content).toBe(`旧\n\n${line('买豆浆')}`);
  expect(todo()).toEqual(['买豆浆', 0]);
});

it('keeps the words of a line that has just come into a note, and whose todo has another name', () => {
  write('');
  write(line('明天买奶'));
  expect([text(), versions()]).toEqual([line('买牛奶'), [`前\n\n${line('明天买奶')}\n\n后`]]);
});

it('keeps the words of a line in a new note whose todo has another name', () => {
  const content = line('买鲜奶');
  id = notes.create({ content }).id;
  expect([notes.findById(id)?.content, versions()]).toEqual([line('买牛奶'), [content]]);
});

describe('what no write has told of', () => {
  it('ticks a todo that nobody has changed since its line was ticked in the text', async () => {
    drift(line('买牛奶', 'x'));
    await tasks.settle({ isNewDay: true });
    expect([text(), ...todo()]).toEqual([line('买牛奶', 'x'), '买牛奶', 1]);
  });

  it('follows the todo, and keeps words that only the line has', async () => {
    todos.update(todoId, { is_important: 1, updated_at: '2999-01-01 00:00:00' });
    drift(line('买牛奶和面包', 'x'));
    await tasks.settle({ isNewDay: false });
    expect(text()).toBe(line('买牛奶'));
    expect(versions()).toEqual([`前\n\n${line('买牛奶和面包', 'x')}\n\n后`]);

    // Only the tick differs now. No words are lost, so no second version is kept.
    drift(line('买牛奶', 'x'));
    await tasks.settle({ isNewDay: false });
    expect(text()).toBe(line('买牛奶'));
    expect(versions()).toHaveLength(1);
  });

  it('opens a repeating todo on the next day, and only then', async () => {
    // Only `Date` is faked: `settle` awaits its turns, and real timers go on running for it.
    vi.useFakeTimers({ now: new Date(2026, 4, 4, 23, 50), toFake: ['Date'] });
    try {
      todos.update(todoId, { repeat_type: 'daily', due_date: '2026-05-04' });
      write(line('买牛奶', 'x'));
      expect(todos.findById(todoId)).toMatchObject({ completions: '["2026-05-04"]', due_date: '2026-05-05' });
      vi.setSystemTime(new Date(2026, 4, 5, 0, 1));
      // Elsewhere it is yesterday still, and another device would tick it again.
      await tasks.settle({ isNewDay: false });
      expect(text()).toBe(line('买牛奶', 'x'));
      await tasks.settle({ isNewDay: true });
      expect(text()).toBe(line('买牛奶'));
      expect(todos.findById(todoId)?.due_date).toBe('2026-05-05');
    } finally {
      vi.useRealTimers();
    }
  });
});

it('tells of nothing that was rolled back', async () => {
  const told = vi.fn();
  tasks.on('lines-written', told);
  expect(() =>
    notes.inTransaction(() => {
      todos.update(todoId, { content: '买豆浆' });
      throw new Error('no');
    }),
  ).toThrow('no');
  // `tell` waits in a microtask that was queued before this one, so it has run when the test goes
  // on.
  await Promise.resolve();
  // An event may still come, but with an empty list, since changes that the stored text doesn't
  // show are filtered out.
  expect(told.mock.calls.flatMap(([changes]) => changes)).toEqual([]);
});
