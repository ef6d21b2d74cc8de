import { addDays } from 'date-fns';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { NewTodo, TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { ChangeLogDAO } from '../../dao/ChangeLogDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { TagService } from '../tags/TagService';
import { TodoService } from './TodoService';

const NOT_FOUND = '待办事项不存在';

/**
 * The tests count on an empty database at their start: several compare whole lists or tag counts,
 * one drops a table and another leaves a trigger behind.
 */
const manager = useTestDatabase();
const stored = new TodoDAO(manager, new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' }));
const tags = new TagDAO(manager);
const service = new TodoService(stored, new TagService(tags));

beforeEach(() => {
  // Only Date is faked. Real timers must go on working, since one test below waits for a
  // setTimeout. Months count from 0, so 4 is May.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 8, 10) });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const add = (content: string, fields: TodoColumns = {}) => stored.create({ content, ...fields });
const contents = (todos: readonly TodoRecord[]) => todos.map((todo) => todo.content);
/**
 * Maps each tag to its count. The expectations below want a tag that has fallen out of use to be
 * absent here, not to stand at 0.
 */
const usage = () => Object.fromEntries(tags.findAll().map((tag) => [tag.name, tag.usage_count]));

/** As it comes from a page, which may send anything. */
const untyped = (json: string) => JSON.parse(json);

describe('createTodo', () => {
  it('stores what belongs to a new todo in its stored form', () => {
    const created = service.createTodo(
      untyped(`{ "content": "  交报告 ", "tags": [" a", "", "b ", 5], "is_important": true, "is_urgent": "",
        "repeat_type": "daily", "id": 70, "is_completed": true, "completions": "[1]" }`),
    );
    expect(created).toMatchObject({
      content: '交报告',
      description: '',
      tags: 'a,b,5',
      is_important: 1,
      is_urgent: 0,
      due_date: '2026-05-08',
      repeat_type: 'daily',
      repeat_interval: 1,
      parent_todo_id: null,
      is_completed: 0,
      completions: '[]',
    });
    expect(created.id).not.toBe(70);
    expect(service.getTodoById(created.id)).toEqual(created);
  });

  it.each<[NewTodo, string]>([
    [{ content: '  ' }, '待办事项内容不能为空'],
    [untyped('{}'), '待办事项内容不能为空'],
    [{ content: 'Call', due_date: '2026-05-42T09:00' }, '截止日期无法识别'],
    [{ content: 'Call', due_date: '-1' }, '截止日期无法识别'],
    [{ content: 'Call', due_date: '2026-02-30' }, '截止日期无法识别'],
  ])('refuses %j', (todo, message) => {
    expect(() => service.createTodo(todo)).toThrow(message);
    // A refusal has to come before anything is written. The 30th of February is refused too, where
    // date arithmetic would roll it over to 2 March.
    expect(stored.findAll()).toEqual([]);
  });
});

describeInTimeZones('Due dates', () => {
  // A bare day stays a bare day, and a time without an offset is local and stored in UTC. With
  // +08:00, 09:00 is 01:00 UTC whatever the local zone. The local instants are computed while the
  // tests are collected, so the zone must be in force by then.
  it.each([
    ['2026-05-09', '2026-05-09'],
    ['2026-05-09T09:00', new Date(2026, 4, 9, 9).toISOString()],
    ['2026-05-09 00:30:00', new Date(2026, 4, 9, 0, 30).toISOString()],
    ['2026-05-09T09:00:00+08:00', '2026-05-09T01:00:00.000Z'],
    ['2026/5/9 09:00', new Date(2026, 4, 9, 9).toISOString()],
    ['', null],
  ])('"%s" is stored as %s', (given, expected) => {
    expect(service.createTodo({ content: 'New', due_date: given }).due_date).toBe(expected);
    const { id } = add('Old', { due_date: '2026-01-01' });
    expect(service.updateTodo(id, { due_date: given }).due_date).toBe(expected);
  });
});

describe('updateTodo', () => {
  it('changes only what is given', () => {
    const todo = add('Call', { due_date: '2026-05-09', tags: 'a', is_important: 1, description: 'twice' });
    const changed = service.updateTodo(todo.id, {
      content: 'Write',
      is_important: false,
      is_completed: true,
    });
    expect(changed).toMatchObject({
      content: 'Write',
      is_important: 0,
      is_completed: 1,
      completed_at: expect.any(String),
      due_date: '2026-05-09',
      tags: 'a',
      description: 'twice',
    });
    // An empty list clears the tags, while a field that is left out keeps its value, as above.
    // Reopening also has to take away completed_at.
    expect(service.updateTodo(todo.id, { is_completed: false, tags: [] })).toMatchObject({
      completed_at: null,
      tags: '',
    });
  });
});

it('reopens a done todo that is to repeat from now on, in one step or two', () => {
  const { id } = add('Water', { is_completed: 1 });
  expect(service.updateTodo(id, { repeat_type: 'weekly' }).is_completed).toBe(0);
  const undated = add('Rake', { is_completed: 1, repeat_type: 'weekly' });
  expect(service.updateTodo(undated.id, { due_date: '2026-05-08' }).is_completed).toBe(0);
  expect(contents(service.getTodosDueToday())).toEqual(['Water', 'Rake']);
});

it.each<[string, (id: number) => unknown]>([
  ['updateTodo', (id) => service.updateTodo(id, { content: 'New', tags: 'new' })],
  ['deleteTodo', (id) => service.deleteTodo(id)],
  ['toggleTodoComplete', (id) => service.toggleTodoComplete(id)],
  ['addFocusTime', (id) => service.addFocusTime(id, 60)],
])('%s fails for a todo that is absent or in the trash', (_, act) => {
  const { id } = add('Trashed', { is_deleted: 1, tags: 'old' });
  const before = stored.findByIdIncludeDeleted(id);
  expect(() => act(id)).toThrow(NOT_FOUND);
  expect(() => act(id + 1)).toThrow(NOT_FOUND);
  expect(stored.findByIdIncludeDeleted(id)).toEqual(before);
  expect(usage()).toEqual({});
});

describe('tag counts', () => {
  it('follow the todos', () => {
    const { id } = service.createTodo({ content: 'First', tags: 'home, work' });
    const second = service.createTodo({ content: 'Second', tags: ['work'] });
    expect(usage()).toEqual({ home: 1, work: 2 });

    // Only the difference counts: home stays at 1, work falls from 2 to 1 and garden appears.
    service.updateTodo(id, { tags: 'home,garden' });
    expect(usage()).toEqual({ home: 1, garden: 1, work: 1 });
    service.updateTodo(id, { content: 'Still first' });
    expect(usage()).toEqual({ home: 1, garden: 1, work: 1 });

    service.deleteTodo(id);
    expect(usage()).toEqual({ work: 1 });
    const third = service.createTodo({ content: 'Third', tags: 'work' });
    service.batchDeleteTodos([third.id, third.id, id, 999]);
    expect(usage()).toEqual({ work: 1 });
    expect(contents(service.getAllTodos())).toEqual([second.content]);
  });

  it('never fail a todo', async () => {
    manager.getDatabase().exec('DROP TABLE tags');
    const { id } = service.createTodo({ content: 'Call', tags: 'home' });
    expect(service.updateTodo(id, { tags: 'work' }).tags).toBe('work');
    expect(service.deleteTodo(id)).toBe(true);
    // A rejection that nobody meets would show up now and fail the run.
    await new Promise((resolve) => setTimeout(resolve));
    expect(console.error).toHaveBeenCalledWith('更新标签使用次数失败:', expect.anything());
  });
});

describe('toggleTodoComplete', () => {
  it.each([
    ['a todo that does not repeat', { due_date: '2026-06-01' }],
    ['a repeating todo without a due date', { repeat_type: 'daily' as const }],
  ])('completes %s for good, and reopens it', (_, fields) => {
    const { id } = add('Once', fields);
    expect(service.toggleTodoComplete(id)).toMatchObject({
      is_completed: 1,
      completed_at: expect.any(String),
    });
    expect(service.toggleTodoComplete(id)).toMatchObject({ is_completed: 0, completed_at: null });
  });

  it('leaves a todo where it is when no next day can be found', () => {
    // The type "hourly" gives no next day. The tick is still recorded under today, and the due
    // date stays as it was.
    const { id } = add('Odd', untyped('{ "due_date": "2026-05-07", "repeat_type": "hourly" }'));
    expect(service.toggleTodoComplete(id)).toMatchObject({
      due_date: '2026-05-07',
      completions: '["2026-05-08"]',
    });
  });
});

describeInTimeZones('A repeating todo', () => {
  // Early and late on a day, its date in UTC is another one.
  describe.each([0, 23])('at %s:30', (hour) => {
    // Runs after the outer beforeEach, which has already faked Date, and changes just the time of
    // day.
    beforeEach(() => void vi.setSystemTime(new Date(2026, 4, 8, hour, 30)));

    it.each<[Partial<NewTodo>, string, string]>([
      [{ due_date: '2026-05-08' }, '2026-05-09', '2026-05-08'],
      [{ due_date: '2026-05-01' }, '2026-05-09', '2026-05-08'],
      [{ due_date: '2026-05-08T01:00' }, '2026-05-09T01:00:00', '2026-05-08T01:00:00'],
      [{ due_date: '2026-05-01T23:00' }, '2026-05-09T23:00:00', '2026-05-08T23:00:00'],
      [{ due_date: '2026-05-08', repeat_type: 'weekly', repeat_days: '1,5' }, '2026-05-11', '2026-05-08'],
      [{ due_date: '2026-05-02', repeat_type: 'monthly', repeat_interval: 2 }, '2026-07-02', '2026-05-02'],
      [
        { due_date: '2026-03-08T23:30', repeat_type: 'monthly' },
        '2026-06-08T23:30:00',
        '2026-05-08T23:30:00',
      ],
      [{ due_date: '2026-05-07', repeat_type: 'yearly' }, '2027-05-07', '2026-05-07'],
    ])('%j moves on to %s, and back to %s', (fields, next, back) => {
      const { id } = service.createTodo({ content: 'Again', repeat_type: 'daily', ...fields });
      // The 7th of February is 90 days before 8 May and is kept; the 6th is 91 days before and is
      // dropped. Undoing takes out today's entry but doesn't bring the dropped one back.
      stored.update(id, { completions: '["2026-02-06","2026-02-07"]' });
      expect(service.toggleTodoComplete(id)).toMatchObject({
        due_date: next,
        completions: '["2026-02-07","2026-05-08"]',
        is_completed: 0,
      });
      expect(service.toggleTodoComplete(id)).toMatchObject({
        due_date: back,
        completions: '["2026-02-07"]',
      });
    });

    it.each([
      ['an earlier day', '5', '2026-05-07', '["2026-05-01"]', '2026-05-15'],
      ['an earlier day, the first time', '5', '2026-05-07', '[]', '2026-05-15'],
      ['an earlier day, and done weeks later', '5', '2026-04-16', '["2026-04-10"]', '2026-05-08'],
      ['an earlier day twice', '5', '2026-05-07', '["2026-04-30"]', '2026-05-15'],
      ['a later day', '5', '2026-05-07', '["2026-04-24"]', '2026-05-08'],
      ['a later day, the first time', '3,5', '2026-05-07', '[]', '2026-05-08'],
    ])('goes on with its weekday after it was moved to %s', (_, repeat_days, due_date, completions, next) => {
      vi.setSystemTime(new Date(2026, 4, 6, hour, 30));
      const { id } = service.createTodo({ content: 'Dance', repeat_type: 'weekly', repeat_days });
      vi.setSystemTime(new Date(2026, 4, 7, hour, 30));
      // The move is written past the service, so the tick has to tell which Friday Thursday 7 May
      // stands for. After one done on 1 May it stands for the 8th, and the 15th is next. After one
      // done on 24 April it is the late turn of 1 May, and the 8th is next.
      stored.update(id, { due_date, completions });
      expect(service.toggleTodoComplete(id)).toMatchObject({ due_date: next });
    });

    it('keeps the week of a todo whose Thursday was done on the Monday after it', () => {
      const { id } = service.createTodo({
        content: 'Dance',
        due_date: '2026-05-04',
        repeat_type: 'weekly',
        repeat_days: '1,4',
        repeat_interval: 2,
      });
      vi.setSystemTime(new Date(2026, 4, 4, hour, 30));
      // Monday 27 April was the late Thursday of the week of 20 April. Taken as a turn of its own
      // week, it would make the week of 4 May one to skip, and Thursday 7 May would be lost.
      stored.update(id, { completions: '["2026-04-20","2026-04-27"]' });
      expect(service.toggleTodoComplete(id)).toMatchObject({ due_date: '2026-05-07' });
    });

    // On Wednesday the 6th it is made for Friday, or for Monday and Thursday. Each time it is moved to the day on which it is done.
    it.each<[string, number, string, string]>([
      ['5', 1, '7 14 21 29', '15 22 29 36'],
      ['5', 1, '9 14 20 29', '15 22 29 36'],
      ['5', 1, '14 21 22', '15 22 29'],
      ['5', 2, '7 21 35', '22 36 50'],
      ['5', 2, '8 20 35', '22 36 50'],
      ['5', 2, '8 25', '22 36'],
      ['1,4', 1, '7 10 13 17 21', '11 14 18 21 25'],
      ['1,4', 2, '7 17 20', '18 21 32'],
    ])(
      'goes on with weekdays %s, every %i weeks, when it is done on %s',
      (repeat_days, repeat_interval, done, next) => {
        // Days run on past the end of May: 36 is 5 June and 50 is 19 June.
        const day = (date: string) => new Date(2026, 4, Number(date), hour, 30);
        vi.setSystemTime(day('6'));
        const { id } = service.createTodo({
          content: 'Dance',
          repeat_type: 'weekly',
          repeat_days,
          repeat_interval,
        });
        const due = done.split(' ').map((date) => {
          vi.setSystemTime(day(date));
          stored.update(id, { due_date: localDay(new Date()) });
          return service.toggleTodoComplete(id)?.due_date;
        });
        expect(due).toEqual(next.split(' ').map((date) => localDay(day(date))));
      },
    );

    it.each([
      [0, 'monthly', ['2027-01-31', '2027-02-28', '2027-03-31', '2027-04-30', '2027-05-31']],
      [3, 'monthly', ['2027-01-31', '2027-02-28', '2027-03-31', '2027-04-30', '2027-05-31']],
      [3, 'monthly', ['2027-01-28', '2027-02-28', '2027-03-28']],
      [70, 'monthly', ['2027-01-31', '2027-04-30', '2027-07-31']],
      [1, 'yearly', ['2028-02-29', '2029-02-28', '2030-02-28', '2031-02-28', '2032-02-29']],
    ] as const)('done %i days late, a %s todo keeps its date: %j', (late, repeat_type, [first, ...days]) => {
      const { id } = service.createTodo({ content: 'Rent', repeat_type, due_date: first });
      for (const day of days) {
        // The day is joined with a local time, as a bare day would be read as UTC and could fall
        // on another local date.
        const due = new Date(`${stored.findById(id)?.due_date}T${String(hour).padStart(2, '0')}:30`);
        vi.setSystemTime(addDays(due, late));
        service.toggleTodoComplete(id);
        // Ticked by mistake, and ticked again.
        service.toggleTodoComplete(id);
        expect(service.toggleTodoComplete(id)?.due_date).toBe(day);
      }
    });

    it('goes back to the 31st when an earlier version has moved it to a shorter month', () => {
      const { id } = service.createTodo({ content: 'Rent', repeat_type: 'monthly', due_date: '2026-04-30' });
      stored.update(id, { completions: '["2026-03-31"]' });
      vi.setSystemTime(new Date(2026, 3, 30, hour, 30));
      expect(service.toggleTodoComplete(id).due_date).toBe('2026-05-31');
    });

    it.each([
      ['2026-05-14', '2026-05-22'],
      ['2026-05-16', '2026-05-22'],
    ])('goes on with its new weekday after it was done day by day, and was moved to %s', (moved, next) => {
      // The completions of 9 to 12 May are no Fridays and must not shift the new rhythm. Thursday
      // the 14th and Saturday the 16th both stand for Friday the 15th, so the 22nd comes next.
      const { id } = service.createTodo({ content: 'Dance', repeat_type: 'daily' });
      for (const day of [8, 9, 10, 11, 12]) {
        vi.setSystemTime(new Date(2026, 4, day, hour, 30));
        service.toggleTodoComplete(id);
      }
      expect(service.updateTodo(id, { repeat_type: 'weekly', repeat_days: '5' }).due_date).toBe('2026-05-15');
      service.updateTodo(id, { due_date: moved });
      vi.setSystemTime(new Date(`${moved}T${String(hour).padStart(2, '0')}:30`));
      expect(service.toggleTodoComplete(id).due_date).toBe(next);
    });

    it('cannot be completed before its day', () => {
      const allDay = add('Tomorrow', { repeat_type: 'daily', due_date: '2026-05-09' });
      const early = add('Tomorrow at 00:10', {
        repeat_type: 'daily',
        due_date: new Date(2026, 4, 9, 0, 10).toISOString(),
      });
      expect(service.toggleTodoComplete(allDay.id)).toEqual(allDay);
      expect(service.toggleTodoComplete(early.id)).toEqual(early);
    });
  });

  // New York and Berlin change their clocks on these days.
  it.each([
    [3, 8],
    [3, 29],
    [10, 25],
    [11, 1],
  ])('keeps its time of day across %s/%s', (month, day) => {
    const at = (days: number, hour: number, minute = 0) =>
      new Date(2026, month - 1, day + days, hour, minute);
    // Noon is far from any clock change, so it names the right day.
    const key = (days: number) => localDay(at(days, 12));

    vi.setSystemTime(at(-1, 12));
    const { id } = service.createTodo({
      content: 'Every night',
      due_date: `${key(-1)}T02:30`,
      repeat_type: 'daily',
    });
    expect(service.toggleTodoComplete(id).due_date).toBe(`${key(0)}T02:30:00`);
    vi.setSystemTime(at(0, 23, 59));
    expect(service.toggleTodoComplete(id).due_date).toBe(`${key(1)}T02:30:00`);
    // This tick undoes the one before, so the day of the change is open again and is missing from
    // the completions below.
    expect(service.toggleTodoComplete(id).due_date).toBe(`${key(0)}T02:30:00`);
    vi.setSystemTime(at(1, 0, 1));
    expect(service.toggleTodoComplete(id)).toMatchObject({
      due_date: `${key(2)}T02:30:00`,
      completions: JSON.stringify([key(-1), key(1)]),
    });
  });
});

describe('addFocusTime', () => {
  it('adds whole seconds', () => {
    const { id } = add('Read', { focus_time_seconds: 100 });
    // The sum of 112.6 is rounded to 113; cutting it off would give 112.
    expect(service.addFocusTime(id, 12.6).focus_time_seconds).toBe(113);
  });

  // Infinity is positive and still refused, and so is a number sent as a string.
  it.each([0, -5, Number.NaN, Number.POSITIVE_INFINITY, untyped('"60"')])('refuses %s seconds', (seconds) => {
    const { id } = add('Read');
    expect(() => service.addFocusTime(id, seconds)).toThrow('专注时长必须为正数');
  });
});

describe('open todos', () => {
  const fields = { is_important: 1, is_urgent: 1 } as const;
  const listOpen = () => {
    const listed = contents(service.getAllTodos({ includeCompleted: false }));
    expect(contents(service.getTodosByQuadrant().urgent_important)).toEqual(listed);
    return listed;
  };

  it('are those with something left to do today', () => {
    add('open', fields);
    add('done', { ...fields, is_completed: 1 });
    // Its is_completed is not set, yet it counts as done because today is among its completions.
    // Just after midnight it is open again, while the undated one stays done by its flag.
    add('daily', { ...fields, repeat_type: 'daily', due_date: '2026-05-09', completions: '["2026-05-08"]' });
    add('daily, done without a due date', { ...fields, repeat_type: 'daily', is_completed: 1 });

    expect(listOpen()).toEqual(['open']);
    expect(service.getAllTodos()).toHaveLength(4);
    expect(service.getTodosByQuadrant(true).urgent_important).toHaveLength(4);
    vi.setSystemTime(new Date(2026, 4, 9, 0, 1));
    expect(listOpen()).toEqual(['daily', 'open']);
  });

  it('are completed in a batch, and no others', () => {
    const plain = add('open', fields);
    const undated = add('daily without a due date', { ...fields, repeat_type: 'daily' });
    const broken = add('broken', fields);
    const daily = add('daily', { ...fields, repeat_type: 'daily', due_date: '2026-05-08' });
    manager.getDatabase().exec(`CREATE TRIGGER refuse BEFORE UPDATE ON todos WHEN old.content = 'broken'
      BEGIN SELECT RAISE(ABORT, 'refused'); END`);

    const ids = [999, plain.id, undated.id, broken.id, daily.id];
    expect(service.batchCompleteTodos(ids)).toBe(3);
    // A second run must not act as a toggle, which would reopen the three it has just completed.
    expect(service.batchCompleteTodos(ids)).toBe(0);
    expect(listOpen()).toEqual(['broken']);
  });
});

it('imports what it can and tells what it refused', () => {
  const announced = vi.fn();
  // The listener has to be in place before the import, which announces the same result that it
  // returns.
  service.once('todos-imported', announced);
  const refused = { content: ' ' };
  const result = service.importTodos([{ content: 'First' }, refused, { content: 'Third' }]);
  expect(result).toEqual({
    success: 2,
    failure: 1,
    total: 3,
    errors: [{ index: 1, error: '待办事项内容不能为空', data: refused }],
  });
  expect(announced).toHaveBeenCalledWith(result);
  expect(contents(service.getAllTodos({ sortBy: 'created_at' })).sort()).toEqual(['First', 'Third']);
});

it('exports todos without what only this database knows', () => {
  const done = add('Done', { is_completed: 1, completed_at: '2026-05-07 08:00:00', is_urgent: 1 });
  add('Open');
  expect(service.exportTodos()).toEqual({
    version: '2.0',
    exportTime: new Date().toISOString(),
    data: {
      todos: [
        {
          content: 'Done',
          is_completed: true,
          is_important: false,
          is_urgent: true,
          due_date: null,
          created_at: done.created_at,
          completed_at: '2026-05-07 08:00:00',
        },
        expect.objectContaining({ content: 'Open', is_completed: false, completed_at: null }),
      ],
    },
  });
  expect(service.exportTodos({ includeCompleted: false }).data.todos).toHaveLength(1);
});

it('completes only what is still open', () => {
  const { id } = service.createTodo({ content: '交报告' });
  expect(service.completeTodo(id)?.is_completed).toBeTruthy();
  expect(service.completeTodo(id)).toBeUndefined();
  expect(stored.findById(id)?.is_completed).toBeTruthy();
});
