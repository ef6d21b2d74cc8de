/*
 * Runs the whole insert dialog against a fake core with three widgets and one instance, and works
 * it by keyboard and mouse as a user would. The tests share the widgets below and the `open`
 * helper, which starts a new core and a new onClose spy for each test. They cover the order and
 * search of the widget list, the hint about sizes, the lock while a choice is handed over, and the
 * retry after a refusal.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { instanceOf, listedWidget, success } from '../testWidgets';
import { InsertWidgetDialog, type InsertWidgetDialogProps } from './InsertWidgetDialog';

/**
 * The three differ where the dialog looks: this one is pinned, ledger has no instances, and cards
 * offers only the compact size.
 */
const habits = listedWidget('h', '习惯', { pinned: true });
const ledger = listedWidget('l', '记账', { instanceCount: 0 });
const cards = listedWidget('c', '闪卡', { manifest: { ...habits.manifest, sizes: ['compact'] } });
const morning = instanceOf(habits, '早晨');

/**
 * The core answers in an order unlike the expected one, so a passing order test shows that the
 * dialog sorts. The async act lets those answers arrive before the test goes on.
 */
async function open(props: Partial<InsertWidgetDialogProps>) {
  const core = startFakeCore({
    'widget:list': () => success([cards, ledger, habits]),
    'widget:instances': (id) => success(id === habits.id ? [morning] : []),
    'widget:instance-create': (_id, name) => success(instanceOf(ledger, name ?? '')),
  });
  const onClose = vi.fn();
  await act(async () =>
    renderInPage(<InsertWidgetDialog open onClose={onClose} onSelect={() => {}} {...props} />),
  );
  return { core, onClose };
}

const rows = () => [...document.querySelectorAll('.MuiListItemText-primary')].map((row) => row.textContent);

afterEach(() => {
  vi.unstubAllGlobals();
});

it('lists the todo list, then pinned widgets, then the others by their sound', async () => {
  await open({ onSelectTodo: () => {} });
  expect(rows()).toEqual(['待办', '习惯', '记账', '闪卡']);
  // No click is needed first, as the search field takes the focus by itself. The capital T also
  // shows that case is ignored.
  await userEvent.keyboard('Task');
  expect(rows()).toEqual(['待办']);
  await userEvent.keyboard('x');
  expect(screen.queryByText('没有找到匹配的组件')).not.toBeNull();
});

it('marks the one widget that was not made for notes', async () => {
  await open({});
  // getByText throws when several elements match, so this line also proves that the other two
  // widgets carry no such hint.
  expect(screen.getByText(/不支持嵌入尺寸/).parentElement?.textContent).toBe('闪卡1 个实例 · 不支持嵌入尺寸');
});

it('cannot be closed while the choice is being used', async () => {
  // Replaced once onSelect runs. Until the test calls it the promise stays open, and with it the
  // busy state.
  let finish = () => {};
  const onSelect = vi.fn(
    () =>
      new Promise<void>((resolve) => {
        finish = resolve;
      }),
  );
  const { onClose } = await open({ initialWidgetId: habits.id, onSelect });
  // With a widget given from outside there is no first step to go back to.
  expect(screen.queryByLabelText('返回')).toBeNull();

  await userEvent.dblClick(screen.getByText('早晨'));
  await userEvent.keyboard('{Escape}');
  // A double click is also two single clicks, which only select the row. The choice must be handed
  // over once.
  expect(onSelect.mock.calls).toEqual([[{ widget: habits, instance: morning }]]);
  expect(onClose).not.toHaveBeenCalled();
  await act(async () => finish());
  expect(onClose).toHaveBeenCalledOnce();
});

it('shows a refusal, and makes no second instance for the second try', async () => {
  const onSelect = vi.fn().mockRejectedValueOnce(new Error('没有位置'));
  const { core, onClose } = await open({ initialWidgetId: ledger.id, onSelect });
  await userEvent.type(screen.getByLabelText('新实例名称'), '旅行{Enter}');
  expect(screen.getByRole('alert').textContent).toBe('没有位置');
  expect(onClose).not.toHaveBeenCalled();

  await userEvent.click(screen.getByText('新建并插入'));
  // Enter made the instance before onSelect refused it. The click on the button repeats the same
  // name, so the core must have been asked once in all.
  expect(core.asked('widget:instance-create')).toEqual([[ledger.id, '旅行']]);
  expect(onClose).toHaveBeenCalledOnce();
});
