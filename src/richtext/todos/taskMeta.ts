import type { TodoRecord } from '../../../common/types/todos/todo';
import { makeElement } from '../../markdown/preview/makeElement';
import { isTodoCompleted, isTodoOverdue, todoDueDayLabel } from '../../utils/todos/todoDates';
import { getPriorityFromFlags, PRIORITY_COLORS } from '../../utils/todos/todoPriority';

export function makePromoteButton(): HTMLElement {
  const button = makeButton('zezar-task-promote', '加入待办');
  button.title = '建成待办，之后勾选和改名两边同步';
  return button;
}

export function makeMissingBadge(): HTMLElement {
  return makeButton('zezar-task-badge is-missing', '待办已删除');
}

/** Tells of a task's todo: its quadrant and when it is due. */
export function makeBadge(todo: TodoRecord): HTMLElement {
  const due = isTodoCompleted(todo) ? '' : todoDueDayLabel(todo);
  const badge = makeButton('zezar-task-badge');
  badge.title = '已同步到待办 · 点击查看';
  badge.setAttribute('aria-label', `待办「${todo.content}」${due && `，${due}到期`}`);

  const priority = getPriorityFromFlags(todo.is_important, todo.is_urgent);
  // The lowest priority gets no dot, so a badge without one is no error.
  if (priority !== 'low') {
    badge.appendChild(makeElement('span', { className: 'zezar-task-dot' })).style.backgroundColor =
      PRIORITY_COLORS[priority];
  }
  if (due) badge.append(makeElement('span', { className: isTodoOverdue(todo) ? 'is-overdue' : '' }, due));
  badge.append(makeElement('span', { className: 'zezar-task-link-icon', ariaHidden: 'true' }));
  return badge;
}

function makeButton(className: string, text = ''): HTMLElement {
  return makeElement('button', { type: 'button', className }, text);
}
