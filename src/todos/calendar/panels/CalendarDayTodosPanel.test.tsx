import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { todoRecord } from '../../../../common/testRecords';
import { describeInTimeZones } from '../../../../common/testTimeZones';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { renderInPage } from '../../../theme/renderInPage';
import { DragAnimationProvider } from '../../../ui/dragAndDrop/DragAnimationProvider';
import { startTodoCore } from '../../testTodoCore';
import { CalendarDayTodosPanel } from './CalendarDayTodosPanel';

beforeEach(() => {
  // jsdom lays nothing out, and without a height no row is in sight.
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(600);
});
afterEach(() => void vi.useRealTimers());

/**
 * The days go into the date text as they are, so they need two digits. The content serves as
 * sync_id too, which lets a subtask name its parent by a readable word.
 */
const daily = (id: number, content: string, due: number, ...done: readonly number[]): TodoRecord =>
  todoRecord({
    id,
    content,
    sync_id: content,
    repeat_type: 'daily',
    due_date: `2026-03-${due}`,
    completions: JSON.stringify(done.map((day) => `2026-03-${day}`)),
  });
const TODOS = [
  daily(1, 'pill', 20, 18, 19),
  daily(2, 'walk', 21, 19, 20),
  daily(3, 'tidy', 20, 19),
  todoRecord({ id: 4, content: 'kitchen', parent_todo_id: 'tidy' }),
  todoRecord({ id: 5, content: 'letter', due_date: '2026-03-19' }),
];

/**
 * Moves the fake clock inside act, so that the promises and state updates this sets off are
 * finished before the next check.
 */
const pass = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
/**
 * Takes the first button of the row that holds the text, and throws when there is none, so a
 * missing row fails with its name.
 */
const lead = (content: string) => {
  const [button] = screen.getByText(content).closest('.todo-row')?.getElementsByTagName('button') ?? [];
  if (!button) throw new Error(`"${content}" has no button`);
  return button;
};

describeInTimeZones('on the 20th, the list', () => {
  // Half past midnight and half past eleven at night lie close to the change of day, where a day
  // taken from UTC would differ from the local one in many zones.
  it.each([0, 23])(
    'of the 19th shows what was done then, and ticks nothing of today (at %i:30)',
    async (hour) => {
      vi.useFakeTimers({ now: new Date(2026, 2, 20, hour, 30) });
      const core = startTodoCore(TODOS);
      const list = (day: number) => (
        <DragAnimationProvider>
          <CalendarDayTodosPanel selectedDate={new Date(2026, 2, day)} showCompleted />
        </DragAnimationProvider>
      );
      const { rerender } = renderInPage(list(19));
      await pass(100);
      for (const content of ['pill', 'walk', 'tidy']) {
        expect([content, lead(content).dataset.mark]).toEqual([content, 'done']);
        // Clicks twice, since a single click might only prepare a change that the second one
        // carries out.
        for (const _click of [1, 2]) fireEvent.click(lead(content));
        await pass(2000);
      }
      // Seven seconds and six clicks later, no toggle may have been asked for.
      expect([lead('letter').dataset.mark, core.asked('todo:toggleComplete')]).toEqual(['open', []]);

      rerender(list(20));
      await pass(100);
      // Two quick clicks on pill may lead to one request only, as the final check expects its id
      // once.
      for (const _click of [1, 2]) fireEvent.click(lead('pill'));
      await pass(2000);
      fireEvent.click(lead('walk'));
      await pass(2000);
      expect(core.asked('todo:toggleComplete')).toEqual([[1], [2]]);
    },
  );
});
