import { expect, it } from 'vitest';
import type { TodoItem } from '../records';
import { settle } from './joinTodos';
import { uniteTodos } from './uniteTodos';

const TIME = Date.UTC(2026, 4, 1, 12);
const write = (fields: Partial<TodoItem>) =>
  settle({ id: 't', content: 't', created_at: TIME, updated_at: TIME, ...fields });

it('keeps the words of both sides that have changed a todo in the same second', () => {
  const [own, other] = [write({ description: 'a' }), write({ description: 'a\nb' })];
  // A later time, or the one that is there would stay.
  expect(uniteTodos(own, other)).toMatchObject({ description: 'a\nb', updated_at: TIME + 1000 });
  expect(uniteTodos(own, own)).toBe(own);
});

// The last copy also lacks the final line, which must survive while the added backslashes must
// not.
it.each([
  ['开会 *下午*', '开会 \\*下午\\*'],
  ['*下午* 2\\*3', '\\*下午\\* 2\\\\\\*3'],
  ['A\\<B', 'A&lt;B'],
  ['写信 a@b.cn', '写信 [a@b.cn](mailto:a@b.cn)'],
  ['*甲*\n1\\. 乙\n后来', '\\*甲\\*\n1\\\\. 乙'],
])('keeps the description %j once beside %j, which a calendar has made of it', (description, copy) => {
  for (const times of [0, 5000, -5000]) {
    const [first, second] = [write({ description }), write({ description: copy, updated_at: TIME + times })];
    for (const [own, other] of [
      [first, second],
      [second, first],
    ] as const) {
      const united = settle(uniteTodos(own, other));
      expect((united.updated_at > own.updated_at ? united : own).description).toBe(description);
    }
  }
});

const DAILY = { repeat_type: 'daily', due_date: '2026-05-01', parent_todo_id: 'p' } as const;
const MEETING = { due_date: '2026-05-01T10:00:00.000Z', end_date: '2026-05-01T11:00:00.000Z' };

it.each<[string, Partial<TodoItem>, Partial<TodoItem>, Partial<TodoItem>]>([
  ['was changed', DAILY, { due_date: '2026-05-01', is_urgent: 1 }, { ...DAILY, is_urgent: 1 }],
  [
    'was ticked',
    DAILY,
    { due_date: '2026-05-01', done: true, completed_at: TIME },
    { ...DAILY, done: false, due_date: '2026-05-02', completions: '["2026-05-01"]' },
  ],
  [
    'was moved',
    MEETING,
    { due_date: '2026-05-02T10:00:00.000Z' },
    { due_date: '2026-05-02T10:00:00.000Z', end_date: '2026-05-02T11:00:00.000Z' },
  ],
  ['lacks its day', MEETING, { due_date: null }, { due_date: null, end_date: null }],
  ['was done', { done: true, completed_at: TIME }, { done: true }, { done: true, completed_at: TIME }],
])('keeps what a copy that came through a calendar and %s has no place for', (_, whole, copy, expected) => {
  // The copy is five seconds newer, so a plain choice of the later version would lose what it
  // lacks.
  const [first, second] = [write(whole), write({ ...copy, updated_at: TIME + 5000 })];
  for (const [own, other] of [
    [first, second],
    [second, first],
  ] as const) {
    const united = settle(uniteTodos(own, other));
    expect(united.updated_at > own.updated_at ? united : own).toMatchObject(expected);
  }
});
