/*
 * Draws the selection bar with a selection put straight into the stores, then checks which actions
 * it offers, what a failed deletion does, and how the second click for a final deletion is
 * guarded. A fake core answers the requests and records them, and the controller's spies show
 * whether the selection was ended.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { collectToasts, resetWindow } from '../testWindow';
import { SelectionBar } from './SelectionBar';
import { useWindowStore } from './useWindowStore';

const controller = { exitMultiSelectMode: vi.fn(), selectAll: vi.fn(), selectNone: vi.fn() };

// The bar is loaded when it is first drawn, and a busy computer takes its time.
beforeAll(() => import('../multiSelect/ListSelectionBar'));
beforeEach(() => {
  resetWindow();
  vi.clearAllMocks();
});
// A test that fails between the two switches of the clock would otherwise leave the fake one to
// the next test.
afterEach(() => vi.useRealTimers());

async function select(itemType: MultiSelectReport['itemType'], noteTrashOpen = false) {
  useStore.setState({ noteTrashOpen });
  useWindowStore.setState({
    multiSelection: { isActive: true, selectedIds: [1, 2], selectedCount: 2, totalCount: 3, itemType },
    multiSelectController: controller,
  });
  renderInPage(<SelectionBar />);
  // The bar is a lazy component, so it isn't there right after the first drawing.
  await screen.findByRole('group');
}

/**
 * A button with only an icon has no text and is listed by its label.
 */
const buttons = () => screen.getAllByRole('button').map((button) => button.textContent || button.ariaLabel);
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

it.each([
  ['笔记', false, ['删除', '设置标签', '导出 ZIP']],
  ['笔记', true, ['导出 ZIP', '批量恢复', '永久删除']],
  // The trash holds notes only, and stays open while another view is shown.
  ['待办事项', true, ['删除', '设为完成']],
  ['AI对话', false, ['删除']],
] as const)('offers for %s (trash: %s) %o', async (itemType, isTrash, actions) => {
  await select(itemType, isTrash);
  expect(buttons()).toEqual(['关闭多选', '全选', ...actions]);
});

it('says what went wrong, and ends the selection in any case', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const toasts = collectToasts();
  startFakeCore({ 'note:batch-delete': () => ({ success: false, error: '磁盘已满' }) });
  await select('笔记');
  press('删除');
  await waitFor(() => expect(toasts).toMatchObject([{ text: '批量删除笔记失败：磁盘已满' }]));
  expect(controller.exitMultiSelectMode).toHaveBeenCalledOnce();
});

// The first click lapses after 3000 ms, so the second only arms again. New ids make a new
// selection object, which disarms that one, too. The third click arms for the ids 1, 2, 3, and
// 2900 ms later it still holds, so the fourth deletes.
it('deletes for good at a second click within three seconds, on the same selection', async () => {
  const core = startFakeCore({ 'note:batch-permanent-delete': () => ({ success: true }) });
  const deleted = () => core.asked('note:batch-permanent-delete');
  await select('笔记', true);
  // Only now, since select waits for the bar with real timers. They return before waitFor for the
  // same reason.
  vi.useFakeTimers();
  press('永久删除');
  act(() => vi.advanceTimersByTime(3000));
  press('永久删除');
  act(() =>
    useWindowStore.setState(({ multiSelection }) => ({
      multiSelection: { ...multiSelection, selectedIds: [1, 2, 3] },
    })),
  );
  press('永久删除');
  expect([deleted(), controller.exitMultiSelectMode.mock.calls]).toEqual([[], []]);
  act(() => vi.advanceTimersByTime(2900));
  press('确认删除');
  vi.useRealTimers();
  // One request, with one argument, the list of three ids.
  await waitFor(() => expect(deleted()).toEqual([[[1, 2, 3]]]));
  expect(controller.exitMultiSelectMode).toHaveBeenCalledOnce();
});
