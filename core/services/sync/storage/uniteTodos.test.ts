import { expect, it } from 'vitest';
import { settle } from './joinTodos';
import { uniteTodos } from './uniteTodos';

it('keeps the words of both sides that have changed a todo in the same second', () => {
  const time = Date.UTC(2026, 4, 1);
  const write = (description: string) =>
    settle({ id: 't', content: 't', description, created_at: time, updated_at: time });
  const [own, other] = [write('a'), write('a\nb')];
  // A later time, or the one that is there would stay.
  expect(uniteTodos(own, other)).toMatchObject({ description: 'a\nb', updated_at: time + 1000 });
  expect(uniteTodos(own, own)).toBe(own);
});
