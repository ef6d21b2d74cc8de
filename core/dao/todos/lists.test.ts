import { describe, expect, it } from 'vitest';
import { TodoDAO } from '../TodoDAO';
import { useTestDatabase } from '../testDatabase';
import type { NewTodoColumns } from './todoColumns';

const manager = useTestDatabase();
const todos = new TodoDAO(manager);
const add = (content: string, fields: Partial<NewTodoColumns> = {}) =>
  todos.create({ ...fields, content }, { skipChangeLog: true });
const contents = (list: readonly { readonly content: string }[]) => list.map(({ content }) => content);
/**
 * The day is padded to two digits so that the times sort correctly as texts.
 */
const onDay = (day: number) => `2026-04-${String(day).padStart(2, '0')} 08:00:00`;

function addOneOfEachPriority(): void {
  add('low', { created_at: onDay(1) });
  add('normal', { is_urgent: 1, created_at: onDay(2) });
  add('important', { is_important: 1, created_at: onDay(3) });
  add('urgent', { is_important: 1, is_urgent: 1, created_at: onDay(4) });
}

describe('findAll', () => {
  // With no due dates, the default order rests on the weights 3, 2, 1 and 0. An unknown `sortBy`
  // falls back to it and ignores DESC, and a `sortOrder` other than "desc" in upper or lower case
  // counts as ascending.
  it.each<[string, object, string[]]>([
    ['the heaviest first', {}, ['urgent', 'important', 'normal', 'low']],
    [
      'the same for an unknown order',
      { sortBy: 'title', sortOrder: 'DESC' },
      ['urgent', 'important', 'normal', 'low'],
    ],
    ['the oldest first', { sortBy: 'created_at' }, ['low', 'normal', 'important', 'urgent']],
    [
      'the youngest first',
      { sortBy: 'created_at', sortOrder: 'desc' },
      ['urgent', 'important', 'normal', 'low'],
    ],
    [
      'no SQL of a caller',
      { sortBy: 'created_at', sortOrder: '; DROP' },
      ['low', 'normal', 'important', 'urgent'],
    ],
  ])('lists %s', (_, options, expected) => {
    addOneOfEachPriority();
    expect(contents(todos.findAll(options))).toEqual(expected);
  });

  it('leaves out subtasks always, completed and deleted todos on request', () => {
    add('open');
    add('of an old series', { parent_todo_id: 12 });
    add('completed', { is_completed: 1 });
    add('deleted', { is_deleted: 1 });
    add('subtask', { parent_todo_id: '0b0e7a52-6c1f-4d0e-9d0c-5a4f6a1d2c3b' });
    expect(contents(todos.findAll())).toEqual(['open', 'of an old series', 'completed']);
    expect(contents(todos.findAll({ includeCompleted: false, includeDeleted: true }))).toEqual([
      'open',
      'of an old series',
      'deleted',
    ]);
  });
});

it('sorts todos into quadrants', () => {
  addOneOfEachPriority();
  add('done', { is_completed: 1 });
  const groupsOf = (quadrants: object) =>
    Object.entries(quadrants).map(([quadrant, list]) => [quadrant, ...contents(list)]);
  expect(groupsOf(todos.findByQuadrant())).toEqual([
    ['urgent_important', 'urgent'],
    ['not_urgent_important', 'important'],
    ['urgent_not_important', 'normal'],
    ['not_urgent_not_important', 'low'],
  ]);
  expect(contents(todos.findByQuadrant(true).not_urgent_not_important)).toEqual(['low', 'done']);
});

it('names the priority of each todo', () => {
  addOneOfEachPriority();
  // The second "low" is the younger one, so it must come before the first among equals, at index
  // 3.
  add('low', { created_at: onDay(5) });
  const listed = todos.findByPriority();
  expect(listed.map(({ priority, title }) => [priority, title])).toEqual(
    ['urgent', 'important', 'normal', 'low', 'low'].map((priority) => [priority, priority]),
  );
  expect(listed.at(3)?.created_at).toBe(onDay(5));
  expect(contents(todos.findByCreatedAt())).toEqual(['low', 'urgent', 'important', 'normal', 'low']);
});

it('searches content and description', () => {
  add('Plan_A', { created_at: onDay(1) });
  add('other', { description: 'see plan-a', created_at: onDay(2) });
  add('third', { created_at: onDay(3) });
  // LIKE ignores the case of ASCII letters, and "_" stands for any one character, so "plan-a"
  // matches too.
  expect(contents(todos.search('PLAN_a'))).toEqual(['other', 'Plan_A']);
  expect(contents(todos.search(''))).toEqual(['third', 'other', 'Plan_A']);
  expect(contents(todos.search("' OR 1=1 --"))).toEqual([]);
  // The marks stand between 天 and 内, yet a search for the words without them must succeed.
  add('pay', { description: '在**三十天**内付清' });
  expect(contents(todos.search('三十天内'))).toEqual(['pay']);
  add('report', { tags: '工作,x' });
  // The tag is found with "#" in front, while the bare word must not match it.
  expect([contents(todos.search('#工作 report')), contents(todos.search('工作'))]).toEqual([['report'], []]);
  // A subtask is found by its todo.
  add('ring the florist', { parent_todo_id: add('wedding').sync_id });
  // Its parent is in the trash, so this subtask must bring up neither itself nor the parent.
  add('florist', { parent_todo_id: add('gone', { is_deleted: 1 }).sync_id });
  expect(contents(todos.search('florist'))).toEqual(['wedding']);
  expect(contents(todos.search('wedding ring'))).toEqual(['wedding']);
});

it('pages through the trash, the last deleted first', () => {
  for (let day = 1; day <= 5; day++) add(`deleted on ${day}`, { is_deleted: 1, deleted_at: onDay(day) });
  add('live');
  expect(todos.findDeleted().todos).toHaveLength(5);
  // Page 3 skips four of the five rows and holds the one deleted first. Five rows at two a page
  // make three pages.
  const { todos: page, pagination } = todos.findDeleted({ page: 3, limit: 2 });
  expect(contents(page)).toEqual(['deleted on 1']);
  expect(pagination).toEqual({ page: 3, limit: 2, total: 5, totalPages: 3 });
});

it('lists the open todos of old series', () => {
  add('later', { is_recurring: 1, next_due_date: '2026-05-02' });
  add('sooner', { is_recurring: 1, next_due_date: '2026-05-01' });
  add('done', { is_recurring: 1, is_completed: 1 });
  // Repeats by `repeat_type` but lacks `is_recurring`, so it doesn't belong to the old series.
  add('repeats in place', { repeat_type: 'daily' });
  expect(contents(todos.findRecurringTodos())).toEqual(['sooner', 'later']);
});
