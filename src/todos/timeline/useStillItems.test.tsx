import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { startFakeCore } from '../../api/fakeCore';
import { tickTodo } from '../../store/todos/ticks';
import { buildTimelineItems } from './model/buildTimelineItems';
import { useStillItems } from './useStillItems';

it('keeps a ticked todo in its place, and shows what else is changed there', async () => {
  const open = todoRecord({ id: 1, due_date: '2026-05-01' });
  const next = todoRecord({ id: 2, due_date: '2026-05-02' });
  const done: TodoRecord = { ...open, is_completed: 1, completed_at: '2026-05-03 08:00:00' };
  startFakeCore({ 'todo:toggleComplete': () => ({ success: true, data: done }) });
  const { result, rerender } = renderHook(
    (todos: readonly TodoRecord[]) => useStillItems(buildTimelineItems([], todos)),
    { initialProps: [open, next] },
  );
  await act(() => tickTodo(1));
  // A further change arrives with the record, and must show without moving the item.
  rerender([{ ...done, is_important: 1 }, next]);
  expect(result.current).toMatchObject([{ rawId: 1, done: true, important: true }, { rawId: 2 }]);
  rerender([next]); // The filter leaves out what is done.
  expect(result.current).toMatchObject([{ rawId: 1, done: true }, { rawId: 2 }]);
});
