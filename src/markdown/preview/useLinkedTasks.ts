import { type RefObject, useEffect, useLayoutEffect, useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { findTodoByRef, useTodoCacheStore } from '../../store/todos/todoCache';
import { toggleLinkedTodo } from '../../store/todos/toggleLinkedTodo';
import { useTodoCache } from '../../store/todos/useTodoCache';
import { notifyError } from '../../ui/notify/notify';
import { findLinkedTasks, showTodoState } from './linkedTasks';
import type { Drawing } from './useDrawnPage';

/** Tasks that are linked to a todo show its state and change it. The todos are loaded only for a page with such tasks. */
export function useLinkedTasks(pageRef: RefObject<HTMLElement | null>, drawing: Drawing): void {
  const [isNeeded, setNeeded] = useState(false);
  const { todos } = useTodoCache({ enabled: isNeeded });

  useLayoutEffect(() => {
    const tasks = pageRef.current ? findLinkedTasks(pageRef.current) : [];
    setNeeded(tasks.length > 0);
    for (const task of tasks) showTodoState(task, todos);
  }, [pageRef, drawing, todos]);

  useEffect(() => {
    const page = pageRef.current;
    if (!page || !isNeeded) return;
    // React hears changes only of the fields that it has drawn itself.
    page.addEventListener('change', answerChange);
    // This removes the listener only because answerChange stands outside the hook and is the same
    // function in each run.
    return () => page.removeEventListener('change', answerChange);
  }, [pageRef, isNeeded]);
}

function answerChange({ target }: Event): void {
  if (!(target instanceof HTMLInputElement) || !target.closest('.task-list-checkbox')) return;
  const reference = target.closest<HTMLElement>('.task-list-item')?.dataset.todoRef;
  if (reference) void toggleTodo(target, reference);
}

async function toggleTodo(checkbox: HTMLInputElement, reference: string): Promise<void> {
  // The browser has already switched the box when the change event arrives, so this is the wanted
  // state and its opposite the former one.
  const isDone = checkbox.checked;
  const putBack = () => {
    checkbox.checked = !isDone;
  };
  const todo = findTodoByRef(useTodoCacheStore.getState().todos, reference);
  if (!todo) return putBack();
  try {
    await toggleLinkedTodo(todo, isDone);
  } catch (error) {
    putBack();
    notifyError(errorMessage(error) || '操作失败');
  }
}
