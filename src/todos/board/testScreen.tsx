import { act } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, vi } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { TodoView } from '../TodoView';

beforeEach(() => {
  // Months count from 0, so this is noon on 10 March 2026, local time. It has to come before the
  // view is mounted, or the view's timers would run on the real clock, where pass can't move them.
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 12) });
  vi.spyOn(console, 'error').mockReturnValue();
  // Rows are drawn only where there is room for them.
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(300);
  // With 300 of height and 46 for a row, six whole rows fit (276) and part of a seventh.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(46);
});
afterEach(() => void vi.useRealTimers());

/**
 * The async form also lets promises settle between timers, and act applies the React updates that
 * follow. With 0, just what is already due runs.
 */
export const pass = (milliseconds = 0) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

/**
 * The given fields come last, so they can replace even the sync_id made from the id.
 */
export const todo = (id: number, content: string, fields: Partial<TodoRecord> = {}) =>
  todoRecord({ id, content, sync_id: `todo-${id}`, ...fields });

/** For tests: the todo screen on a fake clock, over a core that holds these todos and lists all in the last quadrant. */
export async function showScreen(todos: TodoRecord[], firstMode = 'quadrant') {
  /** The core refuses changes of these. */
  const refusedIds = new Set<number>();
  // Unknown and refused ids throw, which stands for a failed request. The new record is a copy in
  // the same place, so the order stays and a record taken earlier keeps its old values.
  const change = (id: number, fields: (stored: TodoRecord) => Partial<TodoRecord>) => {
    const stored = todos.find((candidate) => candidate.id === id);
    if (!stored || refusedIds.has(id)) throw new Error('磁盘已满');
    const data = { ...stored, ...fields(stored) };
    todos[todos.indexOf(stored)] = data;
    return { success: true, data } as const;
  };
  const done = () => ({ success: true }) as const;
  const core = startFakeCore({
    'todo:getByQuadrant': () => ({
      success: true,
      data: {
        urgent_important: [],
        not_urgent_important: [],
        urgent_not_important: [],
        not_urgent_not_important: todos.filter((stored) => !stored.parent_todo_id),
      },
    }),
    'todo:getSubtasksForParents': () => ({
      success: true,
      data: todos.filter((stored) => stored.parent_todo_id),
    }),
    'todo:toggleComplete': (id) => change(id, ({ is_completed }) => ({ is_completed: is_completed ? 0 : 1 })),
    'todo:update': (id) => change(id, () => ({})),
    'todo:addFocusTime': (id, seconds) =>
      change(id, (stored) => ({ focus_time_seconds: stored.focus_time_seconds + seconds })),
    'window:focus-session-start': done,
    'window:focus-session-update': done,
    'window:focus-session-end': done,
  });
  const onTodoSelect = vi.fn();

  function Host() {
    const [viewMode, setViewMode] = useState(firstMode);
    const [count, setCount] = useState(0);
    return (
      <TodoView
        viewMode={viewMode}
        onViewModeChange={setViewMode}
        showCompleted
        onShowCompletedChange={() => {}}
        refreshTrigger={count}
        onRefresh={() => setCount((last) => last + 1)}
        onTodoSelect={onTodoSelect}
      />
    );
  }
  const { unmount } = renderInPage(
    <ErrorProvider>
      <Host />
    </ErrorProvider>,
  );
  // Work that starts from the render after the first pass needs a second one.
  await pass();
  await pass();
  return { core, refusedIds, onTodoSelect, unmount };
}
