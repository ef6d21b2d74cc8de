import { act, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useStore } from '../../store/useStore';
import { pass, showScreen, todo } from '../board/testScreen';

/**
 * `wait` is in milliseconds and passes after the click, so `click('开始专注', 90_000)` starts a
 * session and lets it run for 90 s.
 */
const click = async (label: string, wait = 0) => {
  fireEvent.click(screen.getByLabelText(label));
  await pass(wait);
};
const heading = () => document.querySelector('h2')?.textContent;

async function showFocus(todos = [todo(1, 'Write'), todo(2, 'Read')], mode = 'focus') {
  const shown = await showScreen(todos, mode);
  // Alters the array behind the core in place and then announces the change, as if another window
  // had made it. The 200 ms give the panel time to load the list again.
  const changeElsewhere = async (change: () => unknown) => {
    change();
    shown.core.push('todo:changed', undefined);
    await pass(200);
  };
  return { ...shown, todos, changeElsewhere, logged: () => shown.core.asked('todo:addFocusTime') };
}

// A session counts for at least one second, so 0 becomes 1. At 60 s the checkpoint has sent
// everything and the end adds nothing; 150 s give checkpoints at 60 and 120 and a rest of 30.
it.each([
  [0, [1]],
  [60, [60]],
  [150, [60, 60, 30]],
])('logs a session of %i s that ends by leaving as %j', async (seconds, portions) => {
  const { logged, unmount, core } = await showFocus();
  await click('开始专注', seconds * 1000);
  unmount();
  // Two more minutes would show a checkpoint interval that had outlived the session.
  await pass(120_000);
  expect(logged()).toEqual(portions.map((portion) => [1, portion]));
  expect(core.asked('window:focus-session-end')).toHaveLength(1);
});

it('is paused and resumed from the companion window, and counts no time between', async () => {
  const { core, logged } = await showFocus([todo(1, 'Write', { focus_time_seconds: 3600 })]);
  await click('开始专注', 90_000);
  act(() => core.push('focus-session:action', { type: 'pause' }));
  await pass(600_000);
  expect(screen.getByText('已暂停，本次 01:30 已保存')).toBeTruthy();
  expect(core.asked('window:focus-session-update').at(-1)).toMatchObject([
    { elapsedSeconds: 90, isPaused: true },
  ]);
  act(() => core.push('focus-session:action', { type: 'resume' }));
  await pass(65_000);
  // The pause at 90 s sends the 30 s since the checkpoint. Resuming starts a new interval, which
  // fires after 60 of the 65 s. The figure is 3600 + 90 + 65 = 3755 s, or 01:02:35, though 5 of
  // those seconds aren't stored yet.
  expect(logged().map(([, seconds]) => seconds)).toEqual([60, 30, 60]);
  expect(screen.getByRole('timer').textContent).toBe('01:02:35');
  expect(core.asked('window:focus-session-start')).toHaveLength(1);
});

// The session runs 50 + 12 s around the jump. After 14 hours the first tick finds a gap above one
// hour and drops it whole, with the second of that tick, so 61 remain. The 45 minutes are below
// the limit and count in full.
it.each([
  ['a night', 14 * 60, 61],
  ['a lunch break', 45, 62 + 45 * 60],
])('counts %s of sleep only when it is short', async (_name, minutes, seconds) => {
  const { todos, unmount } = await showFocus();
  await click('开始专注', 50_000);
  vi.setSystemTime(Date.now() + minutes * 60_000);
  await pass(12_000);
  unmount();
  await pass();
  expect(todos[0]?.focus_time_seconds).toBe(seconds);
});

it('says that a pause could not be saved, and logs those seconds later', async () => {
  const { refusedIds, todos, unmount } = await showFocus();
  // Both the checkpoint at 60 s and the pause at 70 s are refused. A refused request gives its
  // seconds back, so the end sends all 70 at once.
  refusedIds.add(1);
  await click('开始专注', 70_000);
  await click('暂停');
  expect(screen.getByText('保存专注时长失败')).toBeTruthy();
  refusedIds.clear();
  unmount();
  await pass();
  expect(todos[0]?.focus_time_seconds).toBe(70);
});

it('acts on a request once, so that a todo picked since stays current', async () => {
  const { logged } = await showFocus(undefined, 'quadrant');
  act(() => useStore.getState().setTodoNavigationRequest({ todoId: 2, autoStart: true }));
  await pass(5000);
  expect(heading()).toBe('Read');
  // Picking `Write` ends the session on `Read`, which logs its 5 s. If the request were acted on
  // again, `Read` would become current once more.
  await click('任务列表');
  fireEvent.click(screen.getByText('Write'));
  await pass();
  await click('开始专注', 61_000);
  await pass(1000);
  expect(screen.getByText('01:02 本次进行中')).toBeTruthy();
  expect(logged()).toEqual([
    [2, 5],
    [1, 60],
  ]);
});

it('follows its todo through the list, and ends the session when the list empties', async () => {
  const { todos, changeElsewhere, logged } = await showFocus([todo(1, 'Write', { due_date: '2026-03-10' })]);
  act(() => useStore.getState().setTodoNavigationRequest({ filterBy: 'today' }));
  await click('开始专注', 10_000);
  await changeElsewhere(() => todos.unshift(todo(2, 'Read', { due_date: '2026-03-10' })));
  expect(heading()).toBe('Write');
  expect(logged()).toEqual([]);
  await changeElsewhere(() => todos.splice(0, 2));
  expect(heading()).toBe('没有需要专注的任务');
  // The waits of 200 ms bring the session to 10.4 s at most, which rounds to 10.
  expect(logged()).toEqual([[1, 10]]);
});

it('goes on past midnight with a todo of the day before, until the user ends it', async () => {
  const { todos, changeElsewhere } = await showFocus([todo(1, 'Write', { due_date: '2026-03-10' })]);
  act(() => useStore.getState().setTodoNavigationRequest({ filterBy: 'today' }));
  await click('开始专注', 10_000);
  // From here on `Write` is no longer due today, so the filter alone would drop it in favour of
  // `Read`.
  vi.setSystemTime(new Date(2026, 2, 11));
  await changeElsewhere(() => todos.push(todo(2, 'Read', { due_date: '2026-03-11' })));
  expect(heading()).toBe('Write');
  expect(screen.getByLabelText('暂停')).toBeTruthy();
});

it('has what was due earlier today among the overdue todos, as the home page counts it', async () => {
  const due_date = new Date(Date.now() - 60_000).toISOString();
  await showFocus([todo(1, 'Write'), todo(2, 'Call', { due_date })]);
  act(() => useStore.getState().setTodoNavigationRequest({ filterBy: 'overdue' }));
  await pass();
  expect(heading()).toBe('Call');
});

it('completes after a full hold only, and never reopens', async () => {
  const { core, logged } = await showFocus([todo(1, 'Write')]);
  const button = () => screen.getByLabelText<HTMLButtonElement>('长按完成');
  const hold = async (milliseconds: number) => {
    fireEvent.pointerDown(button());
    await pass(milliseconds);
    fireEvent.pointerUp(button());
  };
  await click('开始专注');
  await hold(1100);
  await pass(2000);
  expect(core.asked('todo:toggleComplete')).toEqual([]);
  await hold(1300);
  // 1.1 + 2 + at most 1.3 s round to 4. Completing saves the time of the session first-hand,
  // without a pause before it.
  expect(logged()).toEqual([[1, 4]]);
  expect(screen.getByText('太棒了！任务已完成。')).toBeTruthy();
  expect(button().disabled).toBe(true);
});
