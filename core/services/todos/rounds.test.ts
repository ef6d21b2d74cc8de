import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import type { NewTodo, TodoRecord } from '../../../common/types/todos/todo';
import { ChangeLogDAO } from '../../dao/ChangeLogDAO';
import { TagDAO } from '../../dao/TagDAO';
import { TodoDAO } from '../../dao/TodoDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { TagService } from '../tags/TagService';
import { TodoService } from './TodoService';

const manager = useTestDatabase();
const stored = new TodoDAO(manager, new ChangeLogDAO(manager, { getDeviceId: () => 'this-device' }));
const service = new TodoService(stored, new TagService(new TagDAO(manager)));

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
});

/** The 8th, 15th, 22nd and 29th of May 2026 are Fridays. */
const go = (day: number, hour = 10) => vi.setSystemTime(new Date(2026, 4, day, hour));

describeInTimeZones('The subtasks of a repeating todo', () => {
  let todo: TodoRecord;
  const begin = (fields: Partial<NewTodo>) => {
    todo = service.createTodo({ content: 'Tidy up', ...fields });
    for (const content of ['kitchen', 'bath']) {
      service.createTodo({ content, parent_todo_id: todo.sync_id });
    }
  };
  const subtasks = () => service.getSubtasks(todo.sync_id);
  // A toggle, so naming a subtask that is ticked already takes its tick back.
  const tick = (...names: readonly string[]) => {
    for (const { id, content } of subtasks()) if (names.includes(content)) service.toggleTodoComplete(id);
  };
  const ticked = () => {
    expect(service.getSubtasksForParents([todo.sync_id])).toEqual(subtasks());
    return subtasks()
      .filter(({ is_completed }) => is_completed)
      .map(({ content }) => content);
  };
  const complete = () => service.toggleTodoComplete(todo.id);

  it('keep what was ticked ahead of the day, and begin anew with the completion', () => {
    go(6, 23);
    begin({ due_date: '2026-05-08', repeat_type: 'weekly' });
    tick('kitchen');
    go(8, 0);
    expect(ticked()).toEqual(['kitchen']);
    expect(complete).toThrow('请先完成全部子任务：bath');
    tick('bath');
    expect(service.getPriorityStats().low).toBe(1);
    complete();
    expect(ticked()).toEqual([]);
    expect(service.getPriorityStats().low).toBe(3);

    // Ready for the next time on the same evening.
    go(8, 23);
    tick('bath');
    expect(ticked()).toEqual(['bath']);
    tick('bath');
    expect(ticked()).toEqual([]);
    tick('bath');
    // The 9th brings the first midnight after the tick, and the 15th is the next due day. The tick
    // belongs to that round and outlasts both.
    for (const day of [9, 15]) {
      go(day, 0);
      expect(ticked()).toEqual(['bath']);
    }
  });

  it('come back as they were when the completion is taken back', () => {
    go(8);
    begin({ due_date: '2026-05-08', repeat_type: 'daily' });
    tick('kitchen', 'bath');
    complete();
    expect(ticked()).toEqual([]);
    // Today is among the completions by now, so the same call takes it out and moves the due date
    // back from the 9th to the 8th.
    complete();
    expect(ticked()).toEqual(['kitchen', 'bath']);
  });

  it.each([
    ['weekly', '', 8],
    ['weekly', '2,5', 8],
    ['daily', '', 8],
  ] as const)('stay ticked when a %s todo (%s) is put off', (repeat_type, repeat_days, day) => {
    go(day);
    begin({ due_date: `2026-05-0${day}`, repeat_type, repeat_days });
    tick('kitchen');
    // The 11th is a Monday, none of the weekdays in '2,5', and a daily rule would have passed two
    // more days by then. The tick holds because the round itself was moved.
    service.updateTodo(todo.id, { due_date: '2026-05-11', has_time: 0 });
    go(11);
    expect(ticked()).toEqual(['kitchen']);
  });

  it('can be done late, and begin anew on the next day of a todo that nobody completed', () => {
    go(8);
    begin({ due_date: '2026-05-08', repeat_type: 'weekly' });
    tick('kitchen');
    go(14);
    expect(ticked()).toEqual(['kitchen']);
    // Friday the 15th starts the next round although the due date still says the 8th; up to the
    // 14th the old one could be finished.
    go(15, 0);
    expect(ticked()).toEqual([]);
    tick('bath');
    service.updateTodo(todo.id, { due_date: '2026-05-17' });
    expect(ticked()).toEqual(['bath']);
    go(17);
    expect(ticked()).toEqual(['bath']);
  });

  it('begin anew when a todo that was done is to repeat from now on', () => {
    go(6);
    begin({});
    tick('kitchen', 'bath');
    complete();
    go(8);
    // Done for good on the 6th, it now counts as done on that day only, so the ticks belong to a
    // round that is over.
    service.updateTodo(todo.id, { repeat_type: 'weekly' });
    expect(ticked()).toEqual([]);
  });
});

describeInTimeZones('A repeating todo', () => {
  it.each<[Partial<NewTodo>, string]>([
    [{ repeat_type: 'daily' }, '2026-05-11'],
    [{ repeat_type: 'weekly', repeat_days: '2,4' }, '2026-05-12'],
    [{ repeat_type: 'weekly', repeat_days: '2,4', due_date: '2026-05-11' }, '2026-05-12'],
    [{ repeat_type: 'weekly', repeat_days: '2,4', due_date: '2026-05-14' }, '2026-05-14'],
    [{ repeat_type: 'weekly', repeat_days: '1', due_date: '2026-05-05' }, '2026-05-11'],
    [
      { repeat_type: 'weekly', repeat_days: '7', repeat_interval: 2, due_date: '2026-05-11T23:30' },
      new Date(2026, 4, 17, 23, 30).toISOString(),
    ],
  ])('%j begins on %s', (fields, day) => {
    // The 11th is a Monday, and weekdays run from 1 for Monday to 7 for Sunday. So '2,4' begins on
    // Tuesday the 12th, and an interval of 2 doesn't delay the first Sunday, the 17th.
    go(11, 0);
    expect(service.createTodo({ content: 'New', ...fields }).due_date).toBe(day);
    const { id } = service.createTodo({ content: 'Old' });
    expect(service.updateTodo(id, fields).due_date).toBe(day);
    // Put off, it isn't drawn back to its weekdays.
    expect(service.updateTodo(id, { due_date: '2026-05-15' }).due_date).toBe('2026-05-15');
  });

  it.each<[Partial<NewTodo>, string]>([
    [{ repeat_type: 'weekly', repeat_days: '4' }, '2026-05-14'],
    [{ repeat_type: 'daily' }, '2026-05-09'],
    [{ repeat_type: 'monthly' }, '2026-05-15'],
  ])('that was done today goes on by its new rule %j on %s', (rule, day) => {
    go(8);
    const { id } = service.createTodo({
      content: 'Report',
      due_date: '2026-05-08',
      repeat_type: 'weekly',
      repeat_days: '5',
    });
    expect(service.toggleTodoComplete(id).due_date).toBe('2026-05-15');
    expect(service.updateTodo(id, { ...rule, due_date: '2026-05-15' }).due_date).toBe(day);
  });

  it('stays done when a program sends back what it had read before the completion', () => {
    go(8);
    const { id } = service.createTodo({ content: 'Report', due_date: '2026-05-08', repeat_type: 'weekly' });
    service.toggleTodoComplete(id);
    go(9);
    const copy = { content: 'Report', description: 'status', due_date: '2026-05-08' };
    // The content equals the stored one, which marks a copy of the whole record, and the 8th is
    // among the completions. So the old due date is dropped while the new description is kept.
    expect(service.updateTodo(id, copy)).toMatchObject({ description: 'status', due_date: '2026-05-15' });
    expect(service.getOverdueTodos()).toEqual([]);
  });

  it('is to be done again when it is brought back from its next day, but not by an older copy of it', () => {
    go(8);
    const { id } = service.createTodo({ content: 'Pill', repeat_type: 'daily' });
    service.toggleTodoComplete(id);
    expect(service.updateTodo(id, { due_date: '2026-05-08', content: 'Pill' }).completions).toBe(
      '["2026-05-08"]',
    );
    expect(service.getTodosDueToday()).toEqual([]);

    service.updateTodo(id, { due_date: '2026-05-09' });
    // With no text beside it the date is taken as a wish to do it once more, so the 8th leaves the
    // completions.
    service.updateTodo(id, { due_date: '2026-05-08' });
    expect(service.getTodosDueToday()).toMatchObject([{ id, completions: '[]' }]);
    expect(service.toggleTodoComplete(id)).toMatchObject({
      due_date: '2026-05-09',
      completions: '["2026-05-08"]',
    });
  });
});
