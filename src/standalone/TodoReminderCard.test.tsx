/*
 * Tests how the reminder card guards its answers and keeps its date right, with a fake core that
 * records each action asked of it. Reminders are pushed as the core would push them, and the
 * recorded actions show which clicks got through. Time is faked where a test depends on it, and
 * real timers return when that test ends.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { todoRecord } from '../../common/testRecords';
import type { TodoReminder } from '../../common/types/todos/todoReminder';
import { startFakeCore } from '../api/fakeCore';
import { renderInPage } from '../theme/renderInPage';
import { TodoReminderCard } from './TodoReminderCard';

/**
 * The shown reminder counts too, so the total is one more than what remains.
 */
const remind = (content: string, remainingCount: number): TodoReminder => ({
  todo: todoRecord({ id: 1, content }),
  remainingCount,
  totalCount: remainingCount + 1,
});

const complete = () => fireEvent.click(screen.getByRole('button', { name: 'Complete' }));

test('answers each reminder once, and completes the next one only when it can have been read', async () => {
  // Just performance is faked: its clock stands still until it is moved on, while promises settle
  // as usual.
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const core = startFakeCore({ 'window:todo-reminder-action': () => ({ success: true }) });
  renderInPage(<TodoReminderCard initialData={remind('Call the dentist', 1)} />);
  screen.getByText('1 more');

  complete();
  // Comes while the first answer is still under way, so it must not reach the core.
  complete();
  await act(async () => {});
  complete(); // The core has answered, but the next reminder isn't there yet.
  expect(core.asked('window:todo-reminder-action')).toEqual([[{ type: 'complete' }]]);

  act(() => core.push('todo-reminder:update', remind('Buy milk', 0)));
  screen.getByText('Buy milk');
  expect(screen.queryByText(/more/)).toBeNull();
  // The next reminder is there, but the faked clock hasn't moved since the answer: 0 ms have
  // passed, which is below the limit. After 1000 ms the same click goes through.
  complete();
  expect(core.asked('window:todo-reminder-action')).toHaveLength(1);
  vi.advanceTimersByTime(1000);
  complete();
  expect(core.asked('window:todo-reminder-action')).toHaveLength(2);
});

test('leaves the next reminder alone when a button is clicked twice', () => {
  const core = startFakeCore({ 'window:todo-reminder-action': () => ({ success: true }) });
  renderInPage(<TodoReminderCard initialData={remind('Call the dentist', 1)} />);
  const button = screen.getByRole('button', { name: 'Complete' });

  // The detail of a click is its count within a series. Nothing is awaited here, so the time of
  // completion isn't recorded yet, and it is the count of 2 that has to stop the second click.
  fireEvent.click(button, { detail: 1 });
  act(() => core.push('todo-reminder:update', remind('Buy milk', 0)));
  fireEvent.click(button, { detail: 2 });
  fireEvent.doubleClick(button);
  expect(core.asked('window:todo-reminder-action')).toEqual([[{ type: 'complete' }]]);

  fireEvent.doubleClick(screen.getByText('Buy milk'));
  expect(core.asked('window:todo-reminder-action').at(-1)).toEqual([{ type: 'open' }]);
});

test('lets the user try again when the core could not be asked', async () => {
  // No handler is given for the action, so the request fails. That must free the buttons at once,
  // without the wait that follows a completion.
  const core = startFakeCore();
  renderInPage(<TodoReminderCard initialData={remind('Call the dentist', 0)} />);
  complete();
  await act(async () => {});
  complete();
  expect(core.asked('window:todo-reminder-action')).toHaveLength(2);
});

test('tells the right day after a night asleep', () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 4, 18) });
  onTestFinished(() => void vi.useRealTimers());
  startFakeCore();
  const todo = todoRecord({ id: 1, content: 'Call the dentist', due_date: '2026-05-04' });
  renderInPage(<TodoReminderCard initialData={{ todo, remainingCount: 0, totalCount: 1 }} />);
  screen.getByText(/今天/);
  // The clock has gone on, and the timers have not.
  vi.setSystemTime(new Date(2026, 4, 5, 8));
  // Five seconds are enough for the card to notice the new day; it needn't wait out a full minute.
  act(() => void vi.advanceTimersByTime(5000));
  screen.getByText(/昨天/);
});
