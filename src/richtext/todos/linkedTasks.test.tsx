import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import { readTasks } from '../../../common/markdown/taskLines';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { beginSteps } from '../../markdown/history/textHistories';
import { refreshTodoCache, useTodoCacheStore } from '../../store/todos/todoCache';
import { startTodoCore } from '../../todos/testTodoCore';
import { subscribeNotify, type ToastEvent } from '../../ui/notify/notify';
import { duplicateBlocks } from '../blocks/chosenBlocks';
import { renderEditor } from '../editor/renderEditor';
import { cutsSelection } from './oneLinePerTodo';

const milk = todoRecord({ id: 1, sync_id: 'a', content: 'milk' });
const MILK = '- [ ] [milk](app://todo/a)';
/**
 * The comma after the type parameter keeps a .tsx parser from reading it as a JSX tag.
 */
const ok = <Data,>(data: Data) => ({ success: true, data }) as const;
/**
 * Even with 0 ms this lets pending promises and due timers run, and act has React apply what they
 * change.
 */
const pass = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * Throws unless there is exactly one checkbox, so it suits only notes with a single task.
 */
const box = () => screen.getByRole<HTMLInputElement>('checkbox');

let toasts: ToastEvent[];
let stopHearing: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(document, 'hasFocus').mockReturnValue(true);
  useTodoCacheStore.setState({ todos: [], loading: true });
  toasts = [];
  stopHearing = subscribeNotify((event) => event.type === 'toast' && toasts.push(event));
});
afterEach(() => {
  stopHearing();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function open(content: string, todos: readonly TodoRecord[] = [milk]) {
  // The type is written out because a handler below refers to core within its own initialiser,
  // which TypeScript could not infer. The handler reads it only when it is called, after the
  // assignment.
  const core: ReturnType<typeof startTodoCore> = startTodoCore(todos, {
    'note:get-by-id': () => ok(noteRecord({ id: 1, title: 'Plan' })),
    'todo:getAll': () => ok([...core.todos.values()].filter((todo) => !todo.parent_todo_id)),
  });
  const shown = renderEditor(content);
  await pass();
  // Acts as a rename made outside the editor: the core gets the new content first, then the open
  // text is told, then the cache reads the core again. The `from` name has to be what the line
  // says by now, so a test that has typed into the line passes its own.
  const renameTodo = (content: string, from = milk.content) => {
    core.todos.set(1, { ...milk, content });
    const state = (name: string) => ({ name, isDone: false });
    act(() => shown.handle.renameLinks({ reference: 'a', from: state(from), to: state(content) }));
    return act(refreshTodoCache);
  };
  // In a note that starts with a list, position 3 is right before the first letter: the list opens
  // at 0, its item at 1, the paragraph at 2. The text thus goes in front of the first task's
  // words.
  const type = (text: string) =>
    act(() => shown.editor.view.dispatch(shown.editor.state.tr.insertText(text, 3)));
  const close = async () => {
    shown.unmount();
    await pass();
  };
  // Remembered for the hook below, so that a test need not unmount its last editor itself.
  closeLast = close;
  return { ...shown, core, renameTodo, type, close };
}

let closeLast = async () => {};
// Closing moves the fake timers on, so it has to happen before the other hook goes back to real
// ones.
afterEach(() => closeLast());

it.each([
  ['the same text', 'milk', 'milk'],
  ['a text longer than a todo', `${'x'.repeat(199)} tail`, 'x'.repeat(199)],
  ['a todo of two lines', 'one two', ' one\ntwo '],
])('leaves note and todo alone with %s', async (_, text, content) => {
  const { onChange, core, editor } = await open(`- [ ] [${text}](app://todo/a)`, [{ ...milk, content }]);
  await pass(10_000);
  expect(editor.state.doc.textContent).toBe(text);
  expect(onChange).not.toHaveBeenCalled();
  expect(core.asked('todo:update')).toEqual([]);
});

it('follows a rename without an echo or a step to undo', async () => {
  const { renameTodo, onChange, core, editor } = await open(MILK);
  await renameTodo('oat milk');
  await pass(2000);
  expect(editor.state.doc.textContent).toBe('oat milk');
  expect(onChange).not.toHaveBeenCalled();
  expect(core.asked('todo:update')).toEqual([]);
  // The rename is kept out of the history, so a user who has typed nothing has nothing to undo.
  expect(editor.can().undo()).toBe(false);
});

it('leads undo past a task that was renamed elsewhere, and brings nothing undone back when the note is opened again', async () => {
  const text = `${MILK}\n\nrest`;
  beginSteps(1, text);
  const { type, renameTodo, editor, handle, close } = await open(text);
  const undo = () => act(() => void editor.commands.undo());
  // One before the end of the document is still inside the last paragraph, behind its last letter.
  const typeAtEnd = (words: string) =>
    act(() => editor.view.dispatch(editor.state.tr.insertText(words, editor.state.doc.content.size - 1)));
  await type('oat ');
  // The pauses put the edits into separate undo steps. Without them the undo below would take back
  // more than the question mark.
  await pass(1000);
  typeAtEnd('!');
  await pass(1000);
  typeAtEnd('?');
  undo();
  await renameTodo('some oat milk', 'oat milk');
  await pass(1000);
  const present = handle.getMarkdown();
  expect(present).toBe('- [ ] [some oat milk](app://todo/a)\n\nrest!');
  await close();

  const again = await open(present, [{ ...milk, content: 'some oat milk' }]);
  expect(again.handle.getMarkdown()).toBe(present);
  // The first undo takes the "!" from "rest!", the second the "oat " from "some oat milk". The
  // "some " came from the rename, which is no step of its own, and so "some milk" and "rest"
  // remain.
  act(() => void again.editor.commands.undo());
  act(() => void again.editor.commands.undo());
  expect(again.editor.state.doc.textContent).toBe('some milkrest');
});

it('keeps what is being written in a line while its todo gets another name', async () => {
  const { type, renameTodo, onChange } = await open(MILK);
  type('oat ');
  // The rename goes from "milk" to "tea", but the line already says "oat milk". It no longer
  // matches the former name, so the user's words win and are reported once.
  await renameTodo('tea');
  await pass(1000);
  expect(onChange.mock.calls).toEqual([['- [ ] [oat milk](app://todo/a)']]);
});

it('offers to delete nothing when the whole text is replaced', async () => {
  const { show, core } = await open(`${MILK}\n- [ ] [tea](app://todo/b)`, [
    milk,
    todoRecord({ id: 2, sync_id: 'b' }),
  ]);
  show({ content: '- [ ] [other](app://todo/a)' });
  await pass(2000);
  expect(core.asked('todo:update')).toEqual([]);
  expect(toasts).toEqual([]);
});

it('offers to delete the todo of a removed task, unless that comes back at once', async () => {
  const { editor, core } = await open(`${MILK}\n\nrest`);
  // The first block is the whole list. With "milk" it measures 4 letters and 2 each for paragraph,
  // item and list, so 0 to 10 is deleted.
  const remove = () =>
    act(() => editor.commands.deleteRange({ from: 0, to: editor.state.doc.child(0).nodeSize }));
  remove();
  // The two waits enclose the delay of the offer: after 200 ms an undo still prevents it, and
  // after 400 ms it has been made.
  await pass(200);
  act(() => editor.commands.undo());
  await pass(1000);
  expect(toasts).toEqual([]);
  remove();
  await pass(400);
  expect(toasts).toMatchObject([{ message: '已从笔记移除「milk」，待办仍保留' }]);
  toasts[0]?.action?.onClick();
  await pass();
  expect(core.todos.size).toBe(0);
});

it('links a todo to one line: a copy is a plain task, and what is cut keeps its link', async () => {
  const { editor, handle } = await open(`${MILK}\n\nrest`);
  const take = (type: 'copy' | 'cut') => {
    const data = new Map<string, string>();
    const clipboardData = {
      clearData: () => {},
      setData: (form: string, text: string) => data.set(form, text),
    };
    const event = new Event(type, { bubbles: true, cancelable: true });
    act(() => void editor.view.dom.dispatchEvent(Object.assign(event, { clipboardData })));
    return [data.get('text/plain'), data.get('text/html')?.includes('data-todo-ref="a"')];
  };
  const blocks = () => [{ from: 0, to: editor.state.doc.child(0).nodeSize }];
  act(() => void duplicateBlocks(editor, blocks()));
  expect(handle.getMarkdown()).toBe(`${MILK}\n\n* [ ] milk\n\nrest`);

  // The linked list ends at 10 and the words of the copy begin at 13, so a selection up to 14
  // takes in the first letter of the copy.
  act(() => editor.commands.setTextSelection({ from: 0, to: editor.state.doc.child(0).nodeSize + 4 }));
  expect(take('copy')).toEqual(['- [ ] milk\n\n* [ ] m', false]);
  expect(take('cut')).toEqual([`${MILK}\n\n* [ ] m`, true]);
  // No time has passed since the duplication, so this takes back both it and the cut. That is why
  // the last text has no second list.
  act(() => editor.commands.undo());
  act(() => editor.commands.setTextSelection({ from: 3, to: 5 }));
  expect(take('cut')).toEqual(['mi', false]);
  act(() => editor.commands.setTextSelection({ from: 3, to: 5 }));
  take('cut');
  expect(handle.getMarkdown()).toBe('- [ ] \n\nrest');
});

it.each([
  ['the first paste of a cut line', [], MILK, '- [ ] milk'],
  ['no paste once the cut is undone', ['undo'], '- [ ] milk', '- [ ] milk'],
] as const)('leaves the todo to %s, in whichever note', async (_, commands, first, second) => {
  const note = await open(`${MILK}\n\nrest`);
  act(() => void note.editor.commands.setNodeSelection(0));
  // The mark lasts only until the next microtask, so the selection has to be serialised without an
  // await in between.
  cutsSelection();
  const { dom } = note.editor.view.serializeForClipboard(note.editor.state.selection.content());
  act(() => void note.editor.chain().deleteSelection().setMeta('uiEvent', 'cut').run());
  for (const command of commands) act(() => void note.editor.commands[command]());
  for (const expected of [first, second]) {
    await note.close();
    const other = await open('');
    const event = Object.assign(new Event('paste'), { clipboardData: null });
    act(() => void other.editor.view.pasteHTML(dom.innerHTML, event));
    expect(other.handle.getMarkdown()).toBe(expected);
    await other.close();
  }
});

it('ticks a todo only when its subtasks are done', async () => {
  // The subtask names its parent by sync_id, not by id.
  const { core, handle } = await open(MILK, [milk, todoRecord({ id: 2, parent_todo_id: 'a' })]);
  fireEvent.click(box());
  await pass();
  expect(toasts).toMatchObject([{ message: '这条待办还有没完成的子任务，先在待办里处理' }]);
  expect(box().checked).toBe(false);
  core.todos.delete(2);
  fireEvent.click(box());
  await pass();
  expect(core.todos.get(1)?.is_completed).toBe(1);
  expect(handle.getMarkdown()).toBe(MILK.replace('[ ]', '[x]'));
});

it('leaves a task open that was opened again elsewhere before its tick was answered', async () => {
  const { core, handle } = await open(MILK);
  vi.spyOn(core.todos, 'set').mockReturnValueOnce(core.todos);
  fireEvent.click(box());
  await pass();
  expect(core.asked('todo:toggleComplete')).toHaveLength(1);
  expect(handle.getMarkdown()).toBe(MILK);
});

it('keeps a tick from elsewhere when the line above the task is undone', async () => {
  const { editor, handle } = await open(MILK);
  // Enter before the first letter splits off an empty item above and moves the linked one down.
  // Undoing that restores the block as it was, with an open box, so the tick made in between has
  // to be applied again.
  act(() => void editor.commands.setTextSelection(3));
  fireEvent.keyDown(editor.view.dom, { key: 'Enter' });
  expect(handle.getMarkdown()).toBe(`- [ ] \n${MILK}`);
  const state = (isDone: boolean) => ({ name: 'milk', isDone });
  act(() => handle.renameLinks({ reference: 'a', from: state(false), to: state(true) }));
  act(() => void editor.commands.undo());
  expect(handle.getMarkdown()).toBe(MILK.replace('[ ]', '[x]'));
});

it.each([
  ['a todo', milk],
  ['one that is done', { ...milk, is_completed: 1 as const }],
  ['a repeating one', { ...milk, repeat_type: 'daily' as const, due_date: localDay(new Date()) }],
])('ticks %s with undo and redo, but only by the step that has ticked it', async (_, todo) => {
  const before = todo.is_completed === 1;
  const { editor, handle, type } = await open(`${before ? MILK.replace('[ ]', '[x]') : MILK}\n\nstep`, [
    todo,
  ]);
  const isDone = () => handle.getMarkdown().startsWith('- [x]');
  const step = async (way: 'undo' | 'redo') => {
    act(() => void editor.commands[way]());
    await pass();
    // Note and checkbox are compared separately, since one could be right while the other lags
    // behind.
    return [isDone(), box().checked];
  };
  fireEvent.click(box());
  await pass();
  expect(isDone()).toBe(!before);
  expect([await step('undo'), await step('redo')]).toEqual([
    [before, before],
    [!before, !before],
  ]);
  // The newest step is now a typed letter. Undoing it must leave the tick alone.
  type('x');
  expect(await step('undo')).toEqual([!before, !before]);
});

it('keeps a list of todos below the words of an item', async () => {
  const { editor, handle } = await open('- item');
  const list = { type: 'todoListEmbed', attrs: { reference: 'all', title: '清单' } };
  // The word "item" ends at 7. Position 8 is behind its paragraph but still inside the list item.
  act(() => void editor.commands.insertContentAt(8, list));
  // Directly below them it would be no more than a link.
  expect(handle.getMarkdown()).toBe('- item\n\n  [清单](app://todo-list/all)');
});

it('makes an ordinary task of one whose todo is gone', async () => {
  const { handle } = await open(MILK, []);
  fireEvent.click(screen.getByRole('button', { name: '待办已删除' }));
  fireEvent.click(screen.getByRole('menuitem', { name: '变回普通任务' }));
  expect(handle.getMarkdown()).toBe('- [ ] milk');
});

it('promotes the open tasks, also inside each other and while the text moves', async () => {
  const { handle, core, type } = await open(`- [x] done\n- [ ] outer\n  - [ ] inner\n${MILK}\n- [ ] `);
  // Only "outer" and "inner" count: the others are done, linked already or empty.
  expect(handle.countPromotableTasks()).toBe(2);
  const promoted = handle.promoteAllTasks();
  await vi.waitUntil(() => core.asked('todo:create').length > 0, { interval: 0 });
  type('all ');
  expect(await act(() => promoted)).toBe(2);
  expect(handle.getMarkdown()).toMatch(
    /^- \[x\] all done\n- \[ \] \[outer\]\(app:.+\n {2}- \[ \] \[inner\]\(app:/,
  );
  // Tasks are promoted from the last to the first, so the inner one is created before the outer.
  expect(core.asked('todo:create')[0]).toEqual([
    { content: 'inner', description: '[Plan](app://note/note-1)' },
  ]);
});

it('keeps the address of a link in a task that becomes a todo, and adds nothing later', async () => {
  const text = 'read [the **paper**](https://a.org/_x_?q=1) on a.org and <https://b.org>';
  const { handle, core, close } = await open(`- [ ] ${text}`, []);
  await act(() => handle.promoteAllTasks());
  // An address is added in brackets only where the link's words differ from it. The one that is
  // its own text appears once.
  const content = 'read the paper (https://a.org/_x_?q=1) on a.org and https://b.org';
  expect(core.asked('todo:create')).toMatchObject([[{ content }]]);
  const stored = handle.getMarkdown();
  await close();

  const again = await open(stored, [...core.todos.values()]);
  again.type('do ');
  expect(again.handle.getMarkdown()).toBe(stored.replace('read', 'do read'));
  await pass(2000);
  expect([...readTasks(again.handle.getMarkdown()).values()].flat()).toEqual([
    { name: `do ${content}`, isDone: false },
  ]);
});

// A list is read only from a link that stands alone in its paragraph and whose reference can be
// decoded; %E0 by itself is no valid UTF-8. An empty title is filled in, and so it is written back
// with one.
it.each([
  ['[a \\*b\\*](app://todo-list/tag%2F%28x%29)', { reference: 'tag/(x)', title: 'a *b*' }],
  ['[](app://todo-list/all)', { reference: 'all', title: '待办' }],
  ['see [list](app://todo-list/all)', undefined],
  ['[one](app://todo-list/all)[two](app://todo-list/all)', undefined],
  ['[list](app://todo-list/%E0)', undefined],
])('reads %s as the list %j, and writes it back', async (text, attrs) => {
  const { editor, handle } = await open(`${text}\n\nend`);
  const { type, attrs: read } = editor.state.doc.child(0);
  expect(type.name === 'todoListEmbed' ? read : undefined).toEqual(attrs);
  act(() => editor.commands.insertContentAt(editor.state.doc.content.size - 1, '!'));
  expect(handle.getMarkdown()).toBe(`${text.replace('[]', '[待办]')}\n\nend!`);
});
