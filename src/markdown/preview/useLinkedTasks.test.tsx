import { fireEvent, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import { todoRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { useTodoCacheStore } from '../../store/todos/todoCache';
import { renderPreview, shownToasts } from './renderPreview';

beforeEach(() => useTodoCacheStore.setState(useTodoCacheStore.getInitialState(), true));
afterEach(() => vi.unstubAllGlobals());

function startCore() {
  const done = new Set([1]);
  const parent = todoRecord({ id: 3, sync_id: 'parent' });
  return startFakeCore({
    'todo:getAll': () => ({
      success: true,
      data: [
        ...[1, 2].map((id) => todoRecord({ id, sync_id: `t${id}`, is_completed: done.has(id) ? 1 : 0 })),
        parent,
        ...[4, 5].map((id) => ({
          ...todoRecord({ id, sync_id: id === 4 ? 'later' : 'today' }),
          repeat_type: 'daily' as const,
          due_date: '2999-01-01' as const,
          completions: JSON.stringify(id === 4 ? [] : [localDay(new Date())]),
        })),
      ],
    }),
    'todo:getSubtasks': (id) => ({ success: true, data: id === 'parent' ? [todoRecord({ id: 9 })] : [] }),
    'todo:toggleComplete': (id) => {
      // Set.delete returns false for an id that is not in the set, so this flips the state: 2 is
      // added by the first call and removed by a second.
      if (!done.delete(id)) done.add(id);
      return { success: true, data: todoRecord({ id }) };
    },
  });
}

const task = (ref: string) => `- [ ] [x](app://todo/${ref})\n`;

// Without a blank line the items form a tight list, with one a loose list, whose content Markdown
// wraps in paragraphs. The boxes have to work in both.
it.each(['', '\n'])('shows and changes the state of linked todos', async (blankLine) => {
  const core = startCore();
  const { find } = renderPreview(['t1', 't2', 'later', 'today'].map(task).join(blankLine));
  const box = (ref: string) => find<HTMLInputElement>(`[data-todo-ref="${ref}"] input`);
  await waitFor(() => expect(box('t1').checked).toBe(true));
  expect(find('[data-todo-ref="t1"]').dataset.checked).toBe('true');
  expect([box('t2').checked, box('t2').disabled, box('later').disabled]).toEqual([false, false, true]);
  // Today's tick can be taken back.
  expect([box('today').checked, box('today').disabled]).toEqual([true, false]);

  fireEvent.click(box('t2'));
  await waitFor(() => expect(find('[data-todo-ref="t2"]').dataset.checked).toBe('true'));
  expect(core.asked('todo:toggleComplete')).toEqual([[2]]);
});

it('puts the box back when the todo has open subtasks or is gone', async () => {
  const core = startCore();
  const { find } = renderPreview(task('parent') + task('gone'));
  const box = (ref: string) => find<HTMLInputElement>(`[data-todo-ref="${ref}"] input`);
  await waitFor(() => expect(useTodoCacheStore.getState().todos).not.toEqual([]));
  fireEvent.click(box('parent'));
  await waitFor(() => expect(shownToasts()).toEqual(['这条待办还有没完成的子任务，先在待办里处理']));
  fireEvent.click(box('gone'));
  expect([box('parent').checked, box('gone').checked]).toEqual([false, false]);
  expect(core.asked('todo:toggleComplete')).toEqual([]);
});

it('loads no todos for a text without linked tasks', () => {
  const core = startCore();
  renderPreview('- [ ] plain [x](https://example.com)');
  expect(core.requests).toEqual([]);
});
