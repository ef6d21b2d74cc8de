import { fireEvent, screen } from '@testing-library/react';
import { describe, expect, it } from 'vitest';
import { pass, showScreen, todo } from './testScreen';

/**
 * The first `pass` lets the click take effect before `wait` begins to count.
 */
const click = async (label: string | RegExp, wait = 0) => {
  fireEvent.click(screen.getByLabelText(label));
  await pass();
  await pass(wait);
};
const CIRCLE = '切换完成状态';

describe('completing a card', () => {
  it('takes two clicks within three seconds, and one reopens it', async () => {
    const { core, onTodoSelect } = await showScreen([todo(1, 'Write')]);
    const toggles = () => core.asked('todo:toggleComplete').length;
    // The first click has expired after 3000 ms, so the second one counts as a first again. The
    // third comes 2999 ms later, just in time, and its request leaves after 150 ms: none at 149,
    // one at 150.
    await click(CIRCLE, 3000);
    await click(CIRCLE, 2999);
    await click(CIRCLE, 149);
    expect(toggles()).toBe(0);
    await pass(1);
    expect(toggles()).toBe(1);
    expect(document.querySelector('[data-done="true"][data-celebrating="true"]')).not.toBeNull();
    await pass(1000);
    expect(document.querySelector('[data-celebrating="true"]')).toBeNull();
    await click(CIRCLE);
    expect(toggles()).toBe(2);
    expect(onTodoSelect).not.toHaveBeenCalled();
  });

  it('is not undone by further clicks before the answer', async () => {
    const { core } = await showScreen([todo(1, 'Write')]);
    for (let count = 0; count < 4; count++) await click(CIRCLE, 20);
    await pass(1000);
    expect(core.asked('todo:toggleComplete')).toEqual([[1]]);
  });
});

describe('subtasks', () => {
  async function openFamily() {
    const child = { parent_todo_id: 'todo-1' };
    const shown = await showScreen([
      todo(1, 'Move'),
      todo(2, 'Pack', { ...child, is_completed: 1 }),
      todo(3, 'Go', child),
    ]);
    await click('展开子任务（1/2）');
    // A request is recorded as its list of arguments, here a single id, so `flat` gives the ids in
    // the order they were sent.
    return { ...shown, toggled: () => shown.core.asked('todo:toggleComplete').flat() };
  }

  it('complete and reopen their parent, which has no button of its own', async () => {
    const { toggled, onTodoSelect } = await openFamily();
    expect(screen.queryByLabelText(CIRCLE)).toBeNull();
    // The last open subtask is ticked at once, but its parent follows 360 ms later: at 359 the
    // list still holds 3 alone.
    await click('完成子任务：Go', 359);
    expect(toggled()).toEqual([3]);
    await pass(1);
    expect(screen.getByText('2/2 · 100%')).toBeTruthy();
    await click('取消完成子任务：Pack');
    // Ticking 3 completed the parent 1. Reopening 2 then reopened the parent without a delay.
    expect(toggled()).toEqual([3, 1, 2, 1]);
    expect(onTodoSelect).not.toHaveBeenCalled();
  });

  it('leave a parent to its own button when they were ticked ahead of its day', async () => {
    // Both subtasks are done while the parent is open, so nothing is left to tick that could
    // complete it. The card then shows the round button instead of the progress.
    const children = [2, 3].map((id) => todo(id, 'Step', { parent_todo_id: 'todo-1', is_completed: 1 }));
    const { core } = await showScreen([todo(1, 'Move'), ...children]);
    await click(CIRCLE, 20);
    await click(CIRCLE, 1000);
    expect(core.asked('todo:toggleComplete')).toEqual([[1]]);
  });

  it('leave the parent open when another one is reopened during the delay', async () => {
    const { toggled } = await openFamily();
    // Pack is reopened 100 ms after the tick, well within the 360 ms, so the parent is never
    // toggled.
    await click('完成子任务：Go', 100);
    await click('取消完成子任务：Pack', 1000);
    expect(toggled()).toEqual([3, 2]);
  });

  it('take back a tick that is refused', async () => {
    const { refusedIds, toggled } = await openFamily();
    refusedIds.add(3);
    await click('完成子任务：Go', 1000);
    expect(screen.getByLabelText<HTMLButtonElement>('完成子任务：Go').disabled).toBe(false);
    expect(screen.getByText('更新子任务失败：磁盘已满')).toBeTruthy();
    expect(toggled()).toEqual([3]);
  });
});

it('completes the open ones of a selection, and keeps the selection after a failure', async () => {
  const waiting = todo(3, 'Run', { repeat_type: 'daily', due_date: '2026-03-11' });
  const todos = [todo(1, 'Write'), todo(2, 'Read', { is_completed: 1 }), waiting, todo(4, 'Call')];
  const { core, refusedIds } = await showScreen(todos);
  const choose = async (text: string) => {
    fireEvent.click(screen.getByText(text));
    await pass(500);
  };
  fireEvent.contextMenu(screen.getByText('Write'));
  await choose('Enter Multi-Select Mode');
  await choose('全选');
  refusedIds.add(4);
  await choose('设为完成');
  expect(screen.getByText('批量完成失败：“Call”磁盘已满')).toBeTruthy();

  refusedIds.clear();
  await choose('设为完成');
  // The first round sends 1 and 4, and 4 is refused. The second skips 1, which is done by now, and
  // sends 4 again.
  expect(core.asked('todo:toggleComplete').flat()).toEqual([1, 4, 4]);
  expect(screen.queryByLabelText('多选')).toBeNull();
});

it('shows a card where it was dropped while that is stored, and takes it back when the core refuses', async () => {
  const { refusedIds } = await showScreen([todo(1, 'Write')]);
  refusedIds.add(1);
  const place = () => screen.getByText('Write').closest('section')?.dataset.todoQuadrant;
  const dataTransfer = { setData: () => {} };
  const target = document.querySelector('[data-todo-quadrant="urgent_important"]') ?? document.body;
  fireEvent.dragStart(screen.getByText('Write'), { dataTransfer });
  fireEvent.drop(target, { dataTransfer });
  // Checked before any time has passed, so the card must have moved without waiting for the core.
  expect(place()).toBe('urgent_important');
  await pass();
  expect(place()).toBe('not_urgent_not_important');
});

it('draws only the cards in sight', async () => {
  await showScreen(Array.from({ length: 2000 }, (_, id) => todo(id, `Todo ${id}`)));
  expect(screen.getByLabelText('2000 项待办')).toBeTruthy();
  expect(screen.getAllByText(/^Todo /).length).toBeLessThan(20);
});
