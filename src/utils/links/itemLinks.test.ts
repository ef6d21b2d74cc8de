import { expect, it } from 'vitest';
import { appLink, appLinkMarkdown, extractAppLinkIds } from './itemLinks';
import { dropNestedSubtasks, linkedTodosOfNote } from './linkedTodos';

it.each([
  ['[a](app://todo/1) [b](<app://todo/x%20y>) [n](app://note/9)', ['1', 'x y']],
  ['```\n[a](app://todo/1)\n``` ~~~[a](app://todo/2)~~~ `[a](app://todo/3)` [a](app://todo/4)', ['4']],
  // The fence is code as a whole, whatever stands in it.
  ['``` ~~~ ``` [a](app://todo/1) ~~~', ['1']],
  ['[a](app://todo/%E0%A4) [b\\]c](app://todo/2)', ['2']],
  ['app://todo/1 [a](https://app://todo/2)', []],
  [undefined, []],
])('finds the linked todos in %j', (markdown, ids) => {
  // Spreading the set into an array checks the order of appearance as well.
  expect([...extractAppLinkIds(markdown, 'todo')]).toEqual(ids);
});

it('writes links that can be read back', () => {
  const scope = 'tag/工作 (旧)';
  const list = appLinkMarkdown('todo-list', { sync_id: scope, content: '[旧]\n清单\\' });
  // Brackets, line break and backslash each become a blank: `]` and the break give the two in the
  // middle, the backslash the last one.
  expect(list).toMatch(/^\[ 旧 {2}清单 \]\(/);
  expect([...extractAppLinkIds(list, 'todo-list')]).toEqual([scope]);
});

it('names an item by what all devices know it by', () => {
  expect(appLinkMarkdown('todo', { id: 7, sync_id: 'abc', content: '买 2*3*4 米' })).toBe(
    '[买 2\\*3\\*4 米](app://todo/abc)',
  );
  expect(appLinkMarkdown('todo', { id: 7 })).toBe(`[未命名](${appLink('todo', 7)})`);
});

it('does not put the whole text of an untitled note into the link', () => {
  const content = '# 今天讨论了很多很多事情\n还有更多';
  expect(appLinkMarkdown('note', { id: 1, title: '', content })).toBe(
    '[今天讨论了很多很多...](app://note/1)',
  );
  // The content of a whiteboard is JSON, so a fixed name stands in the label instead of its
  // beginning.
  expect(
    appLinkMarkdown('note', { id: 2, title: '', content: '{"elements":[]}', note_type: 'whiteboard' }),
  ).toBe('[画布笔记](app://note/2)');
});

it('collects the todos of a note from both sides', () => {
  const todos = [
    { id: 1, sync_id: 'linked' },
    { id: 2, sync_id: 'links', description: '[n](app://note/the-note)' },
    { id: 3, sync_id: 'sub', parent_todo_id: 'linked', description: '[n](app://note/the-note)' },
    { id: 4, sync_id: 'lone-sub', parent_todo_id: 'elsewhere', description: '[n](app://note/the-note)' },
    { id: 5, sync_id: 'stranger', description: '[n](app://note/other)' },
  ];
  const note = { id: 9, sync_id: 'the-note', content: '- [ ] [x](app://todo/linked)' };
  // The note links 1, while 2 and 4 link the note. So does 3, but its parent `linked` is in the
  // list; the parent of 4 is not.
  expect(linkedTodosOfNote(note, todos).map(({ id }) => id)).toEqual([1, 2, 4]);
  expect(linkedTodosOfNote(null, todos)).toEqual([]);
});

it('keeps a todo that names itself as its parent', () => {
  const odd = { id: 1, sync_id: 'a', parent_todo_id: 'a' };
  // Its own reference is in the set of listed ones, so without the check for itself it would
  // vanish.
  expect(dropNestedSubtasks([odd])).toEqual([odd]);
});
