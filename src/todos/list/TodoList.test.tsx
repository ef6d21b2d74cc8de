import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import { setLanguage } from '../../i18n/translate';
import { renderInPage } from '../../theme/renderInPage';
import { DragAnimationProvider } from '../../ui/dragAndDrop/DragAnimationProvider';
import { type NotifyEvent, subscribeNotify } from '../../ui/notify/notify';
import { startTodoCore } from '../testTodoCore';
import { dropTodo } from './dropTodo';
import { TodoList, type TodoListProps } from './TodoList';

const apples = todoRecord({
  id: 1,
  sync_id: 'a',
  content: 'buy apples',
  due_date: '2020-03-05',
  tags: 'x,y',
});
/**
 * Subtasks name their parent by `sync_id`, so 5 and 6 belong to "buy apples". They are not rows of
 * their own, and 3 is completed, which leaves three rows in the plain list.
 */
const todos = [
  apples,
  todoRecord({ id: 2, sync_id: 'b', content: 'buy bread', is_important: 1, is_urgent: 1 }),
  todoRecord({ id: 3, sync_id: 'c', content: 'buy cheese', is_completed: 1 }),
  todoRecord({ id: 4, sync_id: 'd', content: 'call', is_urgent: 1 }),
  todoRecord({ id: 5, content: 'red', parent_todo_id: 'a', is_completed: 1 }),
  todoRecord({ id: 6, content: 'green 2*3*4', description: 'two bags', parent_todo_id: 'a' }),
];

beforeEach(() => {
  // The tests find elements by their Chinese texts.
  setLanguage('zh-CN');
  vi.useFakeTimers();
  // jsdom lays nothing out, and without a height no row is in sight.
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(600);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/**
 * Zero milliseconds are useful too: the async advance lets settled promises run on, and `act`
 * applies the state updates that follow.
 */
const pass = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const titles = () => [...document.querySelectorAll('.todo-title')].map((title) => title.textContent);
/**
 * The first render and each `rerender` use the same tree, so the list keeps its state and just
 * receives other props.
 */
const list = (props: TodoListProps) => (
  <DragAnimationProvider>
    <TodoList sortBy="priority" {...props} />
  </DragAnimationProvider>
);

/**
 * The wait lets the first answer of the core arrive before the test goes on.
 */
async function open(props: TodoListProps = {}) {
  const page = renderInPage(list(props));
  await pass();
  return page;
}

async function search(value: string) {
  fireEvent.change(screen.getByLabelText('搜索待办事项...'), { target: { value } });
  await pass(300);
  await pass(300);
}

it('shows what a search finds in place of the list, until that is asked for in another order', async () => {
  const core = startTodoCore(todos);
  const { rerender } = await open();
  expect(titles()).toEqual(['buy bread', 'call', 'buy apples']);
  await search('buy');
  // "call" does not match, and the order is that of the search and no longer that by priority.
  expect(titles()).toEqual(['buy apples', 'buy bread']);
  rerender(list({ showCompleted: true }));
  expect(titles()).toEqual(['buy apples', 'buy bread', 'buy cheese']);
  core.todos.delete(1);
  fireEvent.focus(window);
  rerender(list({ refreshTrigger: 1 }));
  await pass(200);
  expect(titles()).toEqual(['buy bread']);
  core.todos.set(1, apples);
  rerender(list({ sortBy: 'dueDate' }));
  await pass();
  expect(titles()).toEqual(['buy apples', 'buy bread', 'call']);
});

it('drops the answer to a search that was overtaken by a reload', async () => {
  // The promise holds back the search answer until the test calls `answer`, which happens after
  // the new order has asked for a reload. If the late empty result were applied, no rows would
  // remain.
  let answer = () => {};
  const late = new Promise<void>((resolve) => {
    answer = resolve;
  });
  startTodoCore(todos, { 'todo:search': () => late.then(() => ({ success: true, data: [] })) });
  const { rerender } = await open();
  await search('nothing');
  rerender(list({ sortBy: 'dueDate' }));
  answer();
  await pass();
  expect(titles()).toHaveLength(3);
});

it('counts priorities in the badge, and every group in the footer', async () => {
  startTodoCore(todos, {
    'todo:getTodoTagStats': () => ({ success: true, data: [] }),
    'todo:getPriorityStats': () => ({ success: true, data: { urgent: 1, important: 0, normal: 1, low: 2 } }),
  });
  await open();
  fireEvent.click(screen.getByLabelText('显示/隐藏筛选器'));
  await pass();
  screen.getByText('共 3 项');
  // Two of the three rows have no due date. The priority chip then narrows them to "call", yet the
  // badge shows 1 with two filters on, because it counts the chosen priorities alone.
  fireEvent.click(screen.getByText('无截止日'));
  screen.getByText('找到 2 项');
  fireEvent.click(screen.getByText('紧急不重要', { selector: '.chip-label' }));
  expect(titles()).toEqual(['call']);
  expect(document.querySelector('.MuiBadge-badge')?.textContent).toBe('1');
});

it('shows a new todo also when the filter that is on would leave it out', async () => {
  const core = startTodoCore(todos, {
    'todo:getTodoTagStats': () => ({ success: true, data: [] }),
    'todo:getPriorityStats': () => ({ success: true, data: { urgent: 1, important: 0, normal: 1, low: 2 } }),
  });
  await open();
  fireEvent.click(screen.getByLabelText('显示/隐藏筛选器'));
  await pass();
  fireEvent.click(screen.getByText('已逾期'));
  expect(titles()).toEqual(['buy apples']);
  core.todos.set(7, todoRecord({ id: 7, content: 'new' }));
  fireEvent.focus(window);
  await pass(200);
  expect(titles()).toEqual(['buy apples', 'new']);
});

it('asks the core for no list when it is handed one', async () => {
  const core = startTodoCore(todos);
  await open({ isExternalData: true, externalTodos: [] });
  screen.getByText('这天没有待办');
  // Not even a request for other data may be sent.
  expect(core.requests).toEqual([]);
});

it('says that a tick or a deletion was refused', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const notices: string[] = [];
  onTestFinished(subscribeNotify((event) => event.type === 'toast' && notices.push(event.message)));
  const refuse = () => ({ success: false, error: '磁盘已满' }) as const;
  startTodoCore(todos, { 'todo:toggleComplete': refuse, 'todo:batchDelete': refuse });
  await open();
  const [circle] = screen.getAllByLabelText('切换完成状态');
  // Two quick clicks on the same circle lead to one notice of failure below, not two.
  if (circle) for (const _click of [1, 2]) fireEvent.click(circle);
  await pass(500);
  fireEvent.contextMenu(screen.getByText('buy apples'));
  fireEvent.click(screen.getByText('删除'));
  await pass();
  expect(notices).toEqual(['更新待办事项失败：磁盘已满', '删除待办事项失败：磁盘已满']);
});

it('leads back to the todos that were deleted one after the other, the last one first', async () => {
  let undo = () => {};
  let isFull = true;
  const take = (event: NotifyEvent) => {
    // Holds the button of the latest toast that has one, so calling `undo` is like clicking what
    // the user sees at that moment.
    if (event.type === 'toast' && event.action) undo = event.action.onClick;
  };
  onTestFinished(subscribeNotify(take));
  const core = startTodoCore(todos, {
    'todo:restore': (id) =>
      isFull ? { success: false, error: '磁盘已满' } : { success: true, data: todoRecord({ id }) },
  });
  await open();
  for (const name of ['call', 'buy apples']) {
    fireEvent.contextMenu(screen.getByText(name));
    fireEvent.click(screen.getByText('删除'));
    // The time between the deletions makes them two separate steps to take back.
    await pass(500);
  }
  undo();
  await pass();
  isFull = false;
  undo(); // by now the button that tries again
  await pass();
  undo();
  await pass();
  // The restore of 1 is refused, tried again and accepted. Only then does the button lead on to 4,
  // which was deleted earlier.
  expect(core.asked('todo:restore')).toEqual([[1], [1], [4]]);
});

it('makes one note of a todo and its subtasks, and keeps the todo when that fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(window, 'alert').mockImplementation(() => {});
  let isRefused = true;
  const core = startTodoCore(todos, {
    'note:create': () =>
      isRefused ? { success: false, error: 'full' } : { success: true, data: noteRecord({ id: 1 }) },
  });
  await open();
  fireEvent.contextMenu(screen.getByText('buy apples'));
  expect(screen.queryByText('编辑')).toBeNull();
  fireEvent.click(screen.getByText('转换为笔记'));
  await pass();
  expect(core.todos.has(1)).toBe(true);

  isRefused = false;
  // The second click comes before the first is answered and must not create a second note.
  fireEvent.click(screen.getByText('转换为笔记'));
  fireEvent.click(screen.getByText('转换为笔记'));
  await pass();
  // The tick follows the state of the subtask, the asterisks are escaped so that Markdown does not
  // read them as emphasis, and the two spaces keep the description inside its list item.
  const content =
    '# buy apples\n\n---\n原待办事项信息：\n- 不紧急不重要\n- 截止日期：2020年03月05日\n- 标签：x,y\n\n- [x] red\n- [ ] green 2\\*3\\*4\n\n  two bags\n\n';
  // The first request is the refused one from above, so `slice(1)` leaves those of the double
  // click.
  expect(core.asked('note:create').slice(1)).toEqual([
    [{ title: 'buy apples', content, note_type: 'markdown' }],
  ]);
  expect(titles()).toEqual(['buy bread', 'call']);
});

it.each([
  ['2020-03-07', [{ due_date: '2020-03-07', has_time: 0 }]],
  ['2020-03-05', []],
  [null, [{ is_important: false, is_urgent: true, priority: 'normal' }]],
])('takes the day %s under a dropped row before the quadrant', async (calendarDay, changes) => {
  vi.spyOn(window, 'alert').mockImplementation(() => {});
  const core = startTodoCore(todos);
  await dropTodo(apples, { calendarDay, quadrant: 'urgent_not_important' }, async () => {});
  // Each request holds the id and then the changes, and only the changes are compared.
  expect(core.asked('todo:update').map(([, sent]) => sent)).toEqual(changes);
});
