import type { TodoRecord } from '../../../common/types/todos/todo';
import { findTodoByRef } from '../../store/todos/todoCache';
import { isRepeatNotStarted, isTodoDoneOnDay } from '../../utils/todos/todoDates';

/** The item's own, not one of a task inside it. In lists with blank lines it stands in the paragraph. */
const OWN_CHECKBOX =
  ':scope > .task-list-checkbox > input, :scope > p:first-child > .task-list-checkbox > input';

export function findLinkedTasks(page: ParentNode): HTMLElement[] {
  return [...page.querySelectorAll<HTMLElement>('.task-list-item[data-todo-ref]')];
}

/** The tick in the text is the one of the note's last save; the todo may have been changed since. */
export function showTodoState(task: HTMLElement, todos: readonly TodoRecord[]): void {
  const todo = findTodoByRef(todos, task.dataset.todoRef ?? '');
  const checkbox = task.querySelector<HTMLInputElement>(OWN_CHECKBOX);
  if (!todo || !checkbox) return;
  const isDone = isTodoDoneOnDay(todo, new Date());
  checkbox.checked = isDone;
  // Only the attribute gets into an exported file.
  checkbox.defaultChecked = isDone;
  checkbox.ariaLabel = isDone ? '已完成' : '未完成';
  checkbox.disabled = !isDone && isRepeatNotStarted(todo);
  task.dataset.checked = String(isDone);
}
