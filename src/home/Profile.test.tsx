/*
 * Tests the home page and its data hook against a fake core: which of two overlapping loads wins,
 * what remains after a failed one, how today's card fills its rows, where clicks lead, and when a
 * widget's card is removed. startCore gives default answers that a test can replace. showHome puts
 * the cards into the store, renders the page and returns a reader for the targets opened so far.
 * The stores are shared by the tests, so each test that renders the page sets its own cards.
 */
import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../common/testRecords';
import type { TodoStats } from '../../common/types/todos/todo';
import { startFakeCore } from '../api/fakeCore';
import { useHomeStore } from '../store/home';
import { toPageNote } from '../store/main/notes/noteList';
import { useStore } from '../store/useStore';
import { renderInPage } from '../theme/renderInPage';
import { EMPTY_STATS_RECORD, useHomeCardData } from './data/useHomeCardData';
import { Profile } from './Profile';

/**
 * Figures that a test doesn't name come from EMPTY_STATS_RECORD, with deleted added as 0.
 */
const stats = (fields: Partial<TodoStats>) =>
  ({ success: true, data: { ...EMPTY_STATS_RECORD, deleted: 0, ...fields } }) as const;

function startCore(answers: Parameters<typeof startFakeCore>[0]) {
  // The stub accepts the calls and never reports a size.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  );
  // Replaces the store's own loader, so that the trash is empty without a request to the core.
  useStore.setState({ loadTrash: async () => [] });
  // The test's answers are spread last and so win over defaults of the same name.
  return startFakeCore({
    'todo:getStats': () => stats({}),
    'plugin-store:list-installed': () => [],
    'note:get-activity-heatmap': () => ({ success: true, data: {} }),
    ...answers,
  });
}

/**
 * Answers a function, because the clicks come later. Each call of the handler has one argument, so
 * the flattened list holds one target per call.
 */
function showHome(cards: readonly string[]) {
  useHomeStore.setState({ cards });
  const onOpenTarget = vi.fn();
  renderInPage(<Profile onOpenTarget={onOpenTarget} onEditProfile={() => {}} />);
  return () => onOpenTarget.mock.calls.flat();
}

afterEach(() => vi.restoreAllMocks());

it('lets no older load write over a newer one', async () => {
  // Each request leaves its resolver here in the order of asking, which lets the test answer the
  // second one first.
  const answers: ((answer: ReturnType<typeof stats>) => void)[] = [];
  startCore({ 'todo:getStats': () => new Promise((resolve) => answers.push(resolve)) });
  const { result, rerender } = renderHook(useHomeCardData, { initialProps: { refreshKey: 0 } });
  rerender({ refreshKey: 1 });
  // The newer load answers 2, and the older one comes afterwards with 9. The 2 must remain.
  await act(async () => answers[1]?.(stats({ overdue: 2 })));
  await act(async () => answers[0]?.(stats({ overdue: 9 })));
  expect([result.current.loading, result.current.todoStatsDisplay.overdue]).toEqual([false, 2]);
});

it('tells of a failed load and shows the cards all the same', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(window, 'alert').mockImplementation(() => {});
  startCore({ 'todo:getStats': () => ({ success: false, error: '磁盘已满' }) });
  showHome(['todo-overdue']);
  await screen.findByText('加载统计数据失败: 磁盘已满');
  screen.getByText('没有逾期');
});

it('fills today’s six rows with overdue todos, and takes no inner click for one on the card', async () => {
  const todos = (...ids: number[]) =>
    ({ success: true, data: ids.map((id) => todoRecord({ id, content: `事${id}` })) }) as const;
  startCore({
    'todo:getDueToday': () => todos(1, 2, 3, 4, 5),
    'todo:getOverdue': () => todos(5, 6, 7, 8, 9),
  });
  useStore.setState({ notes: [toPageNote(noteRecord({ id: 7, title: '周记', tags: '生活' }))] });
  const opened = showHome(['todo-today', 'recent-notes', 'tags']);
  await screen.findByText('已逾期 5');
  expect(
    screen
      .getAllByText(/^事\d/)
      .map((row) => row.textContent)
      .join(''),
  ).toBe('事1事2事3事4事5事6');

  for (const text of ['事1', '还有 3 项', '周记', '#生活', '最近笔记'])
    fireEvent.click(screen.getByText(text));
  // Seven clicks in all must give five targets: the first two share one, and the add button opens
  // none. An inner click that reached the card would add a target to the list.
  for (const label of ['添加今天的待办', '专注「事2」']) fireEvent.click(screen.getByLabelText(label));
  expect(opened()).toEqual([
    { view: 'todo', filterBy: 'today' },
    { view: 'notes', noteId: 7 },
    { view: 'notes', search: '生活' },
    { view: 'notes' },
    { view: 'todo', focusTodoId: 2 },
  ]);
});

it('removes the card of a widget only when its instance is not found', async () => {
  startCore({
    'widget:instance-get': (id) => ({
      success: false,
      error: '',
      code: id === 'gone' ? 'NOT_FOUND' : 'ERROR',
    }),
  });
  // Both lookups fail, and only the code tells them apart. A failure that may pass must not cost
  // the user a card.
  showHome(['widget:unlucky', 'widget:gone']);
  await waitFor(() => expect(useHomeStore.getState().cards).toEqual(['widget:unlucky']));
});
