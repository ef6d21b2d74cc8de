import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { startTodoCore } from '../testTodoCore';
import { InsertTodoDialog } from './InsertTodoDialog';
import { TodoListContent } from './TodoListContent';

const note = noteRecord({ id: 1, title: 'Plan' });
const NOTE_LINK = '[Plan](app://note/note-1)';
const start = () => startTodoCore([], { 'todo:getAll': () => ({ success: true, data: [] }) });

it('inserts the todo that it has made at the second try, and makes no other', async () => {
  const core = start();
  // The first `onSelect` is refused, and later calls resolve to undefined, which counts as
  // success.
  const host = {
    onClose: vi.fn(),
    onSelect: vi.fn().mockRejectedValueOnce(new Error('当前位置无法插入待办')),
  };
  renderInPage(<InsertTodoDialog open sourceNote={note} initialText=" milk " {...host} />);
  await userEvent.click(screen.getByRole('button', { name: '新建并插入' }));
  await screen.findByText('当前位置无法插入待办');
  expect(host.onClose).not.toHaveBeenCalled();
  await userEvent.click(screen.getByRole('button', { name: '新建并插入' }));
  // Two clicks, one request: `useTodoChoice` keeps the created record in a ref, so the second
  // click hands over that same record.
  expect(core.asked('todo:create')).toEqual([[{ content: 'milk', description: NOTE_LINK }]]);
  expect(host.onSelect).toHaveBeenLastCalledWith(core.todos.get(1));
  expect(host.onClose).toHaveBeenCalledOnce();
});

// `membership` cuts just the `tag/` prefix, so `tag/a/b` gives the tag `a/b`. For `note/gone` it
// throws before `createTodo` is reached, hence no request, and the words stay in the field.
it.each([
  ['all', [[{ content: 'milk', tags: '', description: '' }]]],
  ['tag/a/b', [[{ content: 'milk', tags: 'a/b', description: '' }]]],
  ['note/note-1', [[{ content: 'milk', tags: '', description: NOTE_LINK }]]],
  ['note/gone', []],
])('adds to the list %s what belongs in it', async (reference, created) => {
  const core = start();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  useStore.setState({ notes: [toPageNote(note)] });
  renderInPage(<TodoListContent reference={reference} />);
  const field = screen.getByPlaceholderText<HTMLInputElement>('添加一条待办…');
  await userEvent.type(field, 'milk{Enter}');
  expect(core.asked('todo:create')).toEqual(created);
  expect(field.value).toBe(created.length > 0 ? '' : 'milk');
  if (created.length === 0) screen.getByText('关联笔记不存在或尚未同步，暂时无法新增');
});

it('adds each of two todos that are typed in one go, while the first is still being stored', async () => {
  const created: string[] = [];
  let store = () => {};
  const canStore = new Promise<void>((resolve) => {
    store = resolve;
  });
  startTodoCore([], {
    'todo:getAll': () => ({ success: true, data: [] }),
    'todo:create': async ({ content }) => {
      created.push(content ?? '');
      await canStore;
      return { success: true, data: todoRecord({ id: created.length }) };
    },
  });
  renderInPage(<TodoListContent reference="all" />);
  const field = screen.getByPlaceholderText<HTMLInputElement>('添加一条待办…');
  // The field isn't cleared between the Enters, so `entered` holds `milk` and `milkeggs`, and the
  // field ends as `milkeggsbr`. Once `milk` is stored it is cut from the front of both, leaving
  // `eggs` to store and then `br` in the field.
  await userEvent.type(field, 'milk{Enter}eggs{Enter}br');
  store();
  await expect.poll(() => field.value).toBe('br');
  expect(created).toEqual(['milk', 'eggs']);
});
