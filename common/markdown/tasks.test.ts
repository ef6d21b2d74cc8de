import MarkdownIt from 'markdown-it';
import { expect, it } from 'vitest';
import { countUnlinkedTasks, linkTasksToTodos, parseTaskLines, unlinkTasks } from './tasks';
import { parseTodoReferenceHref, todoReferenceMarkdown } from './todoReferences';

/**
 * The tildes don't close the fence that backticks opened. A box needs a blank behind it, so "]no
 * task" is no task.
 */
const LIST = [
  '- [ ] buy milk',
  '  1) [X] done',
  '```',
  '- [ ] code',
  '~~~',
  '```',
  '* [ ] [call \\[me\\]](<app://todo/a%20b>)',
  '- [ ] ',
  '- [ ]no task',
  '+ [ ]  pay $& now',
].join('\n');

it('reads task lines outside fenced code', () => {
  expect(parseTaskLines(LIST).tasks).toEqual([
    { index: 0, prefix: '- [', checked: false, suffix: '] ', text: 'buy milk', reference: '' },
    { index: 1, prefix: '  1) [', checked: true, suffix: '] ', text: 'done', reference: '' },
    { index: 6, prefix: '* [', checked: false, suffix: '] ', text: 'call [me]', reference: 'a b' },
    { index: 7, prefix: '- [', checked: false, suffix: '] ', text: '', reference: '' },
    { index: 9, prefix: '+ [', checked: false, suffix: ']  ', text: 'pay $& now', reference: '' },
  ]);
  // Of the five tasks one is done, one is linked and one is empty, which leaves two.
  expect(countUnlinkedTasks(LIST)).toBe(2);
});

it('links open tasks to new todos and touches nothing else', async () => {
  const todos = new Map([
    ['buy milk', { sync_id: 'abc', id: 1 }],
    ['pay $& now', { id: 7 }],
  ]);
  const { markdown, created } = await linkTasksToTodos(LIST, async (text) => todos.get(text));
  expect(created).toBe(2);
  // Functions give the replacements, since "$&" in a plain string would insert the matched text.
  expect(markdown).toBe(
    LIST.replace('buy milk', () => '[buy milk](app://todo/abc)').replace(
      'pay $& now',
      () => '[pay \\$& now](app://todo/7)',
    ),
  );
});

// A link becomes a task where it is alone between blank lines. The one behind "see" and the one in
// the fence stay links.
it('makes plain tasks of those in a copy', () => {
  const milk = '[oat \\*milk\\*](app://todo/a)';
  const copied = `${LIST}\n> - [x] ${milk}\n\n${milk}\n\nsee ${milk}\n\`\`\`\n- [ ] ${milk}`;
  expect(unlinkTasks(copied)).toBe(
    copied
      .replace('[call \\[me\\]](<app://todo/a%20b>)', 'call \\[me\\]')
      .replace(`[x] ${milk}`, '[x] oat \\*milk\\*')
      .replace(`\n\n${milk}`, '\n\n- [ ] oat \\*milk\\*'),
  );
  // Only the double brackets are freed of their backslashes; those around "b" stay escaped.
  const linking = `- [ ] ${todoReferenceMarkdown('see [[2*3]] [b]', 'c')}`;
  expect(unlinkTasks(linking)).toBe('- [ ] see [[2*3]] \\[b\\]');
});

it.each([
  ['2*3*4 `a` **b** ~~c~~ $d$ ==e== <b> &amp; {f} \\* [g]', undefined],
  ['买 牛奶 2*3', '**买** ==*牛奶*== 2\\*3'],
  ['用C++写，比C++快 急 __init__', '用C++写，比C++快 @red{急} __init__'],
  ['2 * 3 * 4 **', '2 * 3 * 4 **'],
])('reads the name of a linked task as it is shown: %s', (name, label) => {
  const link = label ? `[${label}](app://todo/t)` : todoReferenceMarkdown(name, 't');
  expect(parseTaskLines(`- [ ] ${link}`).tasks[0]).toMatchObject({ text: name, reference: 't' });
});

it('writes and reads references to todos', () => {
  expect(todoReferenceMarkdown(' a [b]\nc ', 'x y')).toBe('[a \\[b\\] c](app://todo/x%20y)');
  expect(todoReferenceMarkdown(' ', 1)).toBe('[待办](app://todo/1)');
  expect(parseTodoReferenceHref(' APP://todo/x%20y ')).toBe('x y');
  // A percent sign that starts no valid escape leaves the reference as it is.
  expect(parseTodoReferenceHref('app://todo/100%')).toBe('100%');
  expect(parseTodoReferenceHref('app://todo-list/all')).toBe('');
});

it('binds a todo whose name holds signs by a link that reads the same', () => {
  const name = '李雷 <a@b.cn> 2*3*4 __init__ `a` &lt; [x](y)';
  const link = todoReferenceMarkdown(name, 1);
  const { children } = new MarkdownIt().parseInline(link, {})[0] ?? {};
  // A sign taken for markup would be missing from the joined contents.
  expect(children?.map(({ content }) => content).join('')).toBe(name);
  expect(parseTaskLines(`- [ ] ${link}`).tasks).toMatchObject([{ text: name, reference: '1' }]);
});
