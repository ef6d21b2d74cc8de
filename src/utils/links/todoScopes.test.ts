import { expect, it } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { collectNoteTodoRefs, resolveTodoListScope } from './todoScopes';

const todos = [
  todoRecord({ id: 1, sync_id: 'a', tags: 'work/q1，home', is_completed: 1 }),
  todoRecord({ id: 2, sync_id: 'b', description: '[n](app://note/note-1)' }),
  todoRecord({ id: 3, sync_id: 'c', tags: '["home"]', parent_todo_id: 'a' }),
  todoRecord({ id: 4, sync_id: 'd', tags: 'home', parent_todo_id: 'b' }),
  todoRecord({ id: 5, sync_id: 'e', description: '[n](app://note/gone)', parent_todo_id: 7 }),
];
const stored = noteRecord({ id: 1, content: '- [x] [A](app://todo/a) `[E](app://todo/e)`' });

it.each([
  ['all', [1, 2, 5]],
  ['tag/home', [1, 4]],
  ['tag/work/q1', [1]],
  ['tag/', []],
  ['tag', []],
  ['note/note-1', [1, 2]],
  ['note/gone', [5]],
  ['note/', []],
  ['folder/home', []],
])('resolves the scope %s', (scope, ids) => {
  expect(resolveTodoListScope(todos, scope, [stored]).map(({ id }) => id)).toEqual(ids);
});

it('collects from the text as it is typed, links before lists, each todo once', () => {
  const content = '[E](app://todo/e) [?](app://todo/lost)\n\n[L](app://todo-list/note%2Fnote-1)';
  const typed = collectNoteTodoRefs({ ...stored, content }, todos, [stored]);
  // The list finds the typed note before the stored one, whose link to `a` would bring in 1.
  expect(typed.tasks.map(({ id }) => id)).toEqual([2, 5]);
  expect(typed.missingCount).toBe(1);

  const listing = { ...stored, content: '[L](app://todo-list/all)' };
  // 2 links the note and so comes first; `all` then gives 1, 2 and 5, and the repeated 2 keeps its
  // earlier place.
  expect(collectNoteTodoRefs(listing, todos).tasks.map(({ id }) => id)).toEqual([2, 1, 5]);
});

it('tells a note whose only todo is missing from a note without any', () => {
  const note = noteRecord({ id: 2, content: '[?](app://todo/lost)' });
  expect(collectNoteTodoRefs(note, todos)).toEqual({ tasks: [], hasReferences: true, missingCount: 1 });
  expect(collectNoteTodoRefs({ ...note, content: '' }, todos).hasReferences).toBe(false);
});
