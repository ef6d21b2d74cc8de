import { dueDay, localDay } from '../../../../../../common/dueDay';
import { plainBlanks } from '../../../../../../common/searchWords';
import type { LocalDay } from '../../../../../../common/types/stored';
import type { TodoRecord } from '../../../../../../common/types/todos/todo';
import type { TodoDAO } from '../../../../../dao/TodoDAO';
import { textOf, wholeNumber } from '../../../../../utils/givenValues';
import { RepeatUtils } from '../../../../../utils/repeatUtils';
import { isOpen, isScheduled } from '../../../../todos/completion';
import { subtaskRenewer } from '../../../../todos/subtaskTicks';
import { changeOnUsersClock, onUsersClock } from '../../../utils/onUsersClock';
import { getTodoTemporalStatus } from '../../../utils/todoStatus';
import type { Tool } from '../../types';

const MAX_TODAY = 50;
const MOST_DAYS = 10;

export const searchTodos: Tool = ({ query, status, limit }, { todoDAO }) => {
  // Without a query this is empty, which every text includes, so nothing is filtered out by words.
  const wanted = lowerAscii(textOf(query));
  const holdsQuery = (text: string | null) => lowerAscii(text ?? '').includes(wanted);
  const found = todoDAO
    .findAll({ includeCompleted: status !== 'pending' })
    .filter((todo) => status !== 'pending' || isOpen(todo))
    .filter((todo) => holdsQuery(todo.content) || holdsQuery(todo.description));
  const done = found.map((todo) => [lastDoneAt(todo), todo] as const).filter(([moment]) => moment !== '');
  const latestFirst = done.sort(([one], [other]) => other.localeCompare(one)).map(([, todo]) => todo);
  // A status other than "pending" and "completed" gives open and done ones together, in the order
  // of findAll.
  return answerWith(
    status === 'completed' ? latestFirst : found,
    wholeNumber(limit, { fallback: 10 }),
    todoDAO,
  );
};

/** What is still to be done today, the overdue included. */
export const getTodayTodos: Tool = (_args, { todoDAO }) => {
  const today = localDay(new Date());
  const isDue = (todo: TodoRecord) => {
    const day = dueDay(todo.due_date);
    return day !== null && day <= today;
  };
  const found = todoDAO.findAll({ includeCompleted: false }).filter((todo) => isDue(todo) && isOpen(todo));
  return answerWith(found, MAX_TODAY, todoDAO);
};

/** In the user's time. Empty for a todo that was never done. */
function lastDoneAt(todo: TodoRecord): string {
  if (todo.is_completed) return changeOnUsersClock(todo.completed_at) || '0';
  return daysDone(todo).at(-1) ?? '';
}

/** Of one that repeats. */
function daysDone(todo: TodoRecord): readonly LocalDay[] {
  // Sorted oldest first, so the slice keeps the newest days and lastDoneAt finds the latest at the
  // end.
  return isScheduled(todo) ? RepeatUtils.parseCompletions(todo.completions).sort().slice(-MOST_DAYS) : [];
}

/** With the number of all of them, or the model would count those that it sees. */
function answerWith(found: readonly TodoRecord[], most: number, todoDAO: TodoDAO) {
  return { total: found.length, todos: found.slice(0, most).map((todo) => serializeTodo(todo, todoDAO)) };
}

function serializeTodo(todo: TodoRecord, todoDAO: TodoDAO) {
  const { id, sync_id, content, description, is_completed, is_important, is_urgent, tags } = todo;
  const { label, isOverdue, isDueToday, isUpcoming } = getTodoTemporalStatus(todo);
  // Spreading a 0 or false adds nothing, so completed_at and completed_on appear only where they
  // apply. Subtasks are found by the sync id; without one the list is empty.
  return {
    ...{ id, sync_id, content, description, is_completed, is_important, is_urgent, tags },
    due_date: onUsersClock(todo.due_date),
    ...(is_completed && { completed_at: changeOnUsersClock(todo.completed_at) }),
    ...(isScheduled(todo) && { completed_on: daysDone(todo) }),
    repeat_type: todo.repeat_type || 'none',
    repeat_interval: todo.repeat_interval || 1,
    repeat_days: todo.repeat_days || '',
    subtasks: sync_id ? todoDAO.getSubtasks(sync_id).map(subtaskRenewer(todoDAO)).map(serializeSubtask) : [],
    timeLabel: label,
    isOverdue,
    isDueToday,
    isUpcoming,
  };
}

function serializeSubtask({ id, content, description, is_completed, due_date }: TodoRecord) {
  return { id, content, description, is_completed, due_date: onUsersClock(due_date) };
}

/** As the database compares in the user's own search. */
function lowerAscii(text: string): string {
  // Folds A to Z alone: "e-MAIL" is found by "mail", while "Ä" and "ä" stay different.
  return plainBlanks(text).replace(/[A-Z]+/g, (letters) => letters.toLowerCase());
}
