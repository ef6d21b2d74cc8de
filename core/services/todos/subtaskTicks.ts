import { addDays, addSeconds, parseISO, setHours } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay, StoredTime } from '../../../common/types/stored';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { RepeatUtils } from '../../utils/repeatUtils';
import { formatStoredTime, markStoredTime } from '../../utils/time/storedTime';
import { isOpen, isScheduled } from './completion';
import { listDueDates } from './schedule';

type Todos = Pick<TodoDAO, 'findBySyncId'>;

/**
 * Answers what shows a todo as it stands today: the subtasks of a repeating one begin anew after each completion, and
 * after each of its days that has passed without one. What is stored stays as it is, or two devices that clear old ticks
 * could take each other's new ones away.
 */
export function subtaskRenewer(todos: Todos): (todo: TodoRecord) => TodoRecord {
  const ends = new Map<unknown, LocalDay>();
  return (todo) => {
    const { parent_todo_id: parentId } = todo;
    if (!parentId || !todo.is_completed) return todo;
    const end = ends.get(parentId) ?? findEndOfLastRound(todos.findBySyncId(String(parentId)));
    ends.set(parentId, end);
    return end && tickDay(todo) <= end ? { ...todo, is_completed: 0, completed_at: null } : todo;
  };
}

/** Refuses to complete a todo before its subtasks, which many places don't show. */
export function expectSubtasksDone(todos: TodoDAO, { sync_id }: TodoRecord): void {
  const open = todos.getSubtasks(sync_id).map(subtaskRenewer(todos)).filter(isOpen);
  if (open.length > 0)
    throw new Error(`请先完成全部子任务：${open.map(({ content }) => content).join('、')}`);
}

/** What completes an open todo. Fails before its subtasks are done. */
export function settleCompletion(todos: TodoDAO, todo: TodoRecord, columns: TodoColumns): TodoColumns {
  expectSubtasksDone(todos, todo);
  return tickForRound(todos, todo, columns);
}

/** After the completion of its todo, a subtask is ticked for the next round. That tick counts from the next day on. */
export function tickForRound(todos: Todos, subtask: TodoRecord, columns: TodoColumns): TodoColumns {
  const { parent_todo_id: parentId } = subtask;
  if (!parentId || !columns.is_completed || columns.completed_at) return columns;
  const end = findEndOfLastRound(todos.findBySyncId(String(parentId)));
  if (RepeatUtils.todayKey() > end) return columns;
  // Noon is on that day for a traveller, too.
  return { ...columns, completed_at: formatStoredTime(setHours(addDays(parseISO(end), 1), 12)) };
}

/**
 * Clears the ticks of days that have passed without a completion, before the todo gets another due date: nothing would
 * tell any more that they are over. Each is cleared as of its own time, so that a later tick on another device stays.
 */
export function clearMissedTicks(todos: TodoDAO, todo: TodoRecord): void {
  const [completed, end] = [findLastCompletion(todo), findEndOfLastRound(todo)];
  if (end === completed) return;
  for (const subtask of todos.getSubtasks(todo.sync_id)) {
    const day = tickDay(subtask);
    if (!subtask.is_completed || day <= completed || day > end) continue;
    const updated_at = formatStoredTime(addSeconds(readStored(subtask.updated_at), 1));
    todos.update(subtask.id, { is_completed: 0, updated_at });
  }
}

/** The last day whose ticks are over. "" while all of them count. */
function findEndOfLastRound(todo: TodoRecord | null): LocalDay {
  if (!todo || !isScheduled(todo)) return '';
  const today = RepeatUtils.todayKey();
  let end = findLastCompletion(todo);
  let former = '';
  for (const due of listDueDates(todo)) {
    const day = RepeatUtils.toLocalNaive(due).slice(0, 10);
    if (day > today) break;
    if (former > end) end = former;
    former = day;
  }
  return end;
}

function findLastCompletion({ completions }: TodoRecord): LocalDay {
  return RepeatUtils.parseCompletions(completions).sort().at(-1) ?? '';
}

function tickDay({ completed_at }: TodoRecord): LocalDay {
  return completed_at ? localDay(readStored(completed_at)) : '';
}

function readStored(time: StoredTime): Date {
  return parseISO(markStoredTime(time));
}
