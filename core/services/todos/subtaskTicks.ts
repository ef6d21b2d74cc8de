import { parseISO } from 'date-fns';
import { localDay } from '../../../common/dueDay';
import type { LocalDay } from '../../../common/types/stored';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { RepeatUtils } from '../../utils/repeatUtils';
import { markStoredTime } from '../../utils/time/storedTime';
import { isAhead, isScheduled } from './completion';

/**
 * Answers what shows a todo as it stands today: the subtasks of a repeating one begin anew on each day on which that is
 * due. What is stored stays as it is, or two devices that clear old ticks could take each other's new ones away.
 */
export function subtaskRenewer(todos: Pick<TodoDAO, 'findBySyncId'>): (todo: TodoRecord) => TodoRecord {
  const begun = new Map<unknown, LocalDay | undefined>();
  return (todo) => {
    const { parent_todo_id: parentId, is_completed, completed_at } = todo;
    if (!parentId || !is_completed) return todo;
    if (!begun.has(parentId)) begun.set(parentId, findLastDueDay(todos.findBySyncId(String(parentId))));
    const day = begun.get(parentId);
    const tickedOn = completed_at ? localDay(parseISO(markStoredTime(completed_at))) : '';
    return day && tickedOn < day ? { ...todo, is_completed: 0, completed_at: null } : todo;
  };
}

/** The last day, up to today, on which it was due. While its day lies ahead, the subtasks still show the one before. */
function findLastDueDay(todo: TodoRecord | null): LocalDay | undefined {
  if (!todo || !isScheduled(todo) || isAhead(todo)) return undefined;
  const { repeat_type, repeat_interval, repeat_days } = todo;
  const today = RepeatUtils.todayKey();
  let day = RepeatUtils.toLocalNaive(todo.due_date).slice(0, 10);
  for (;;) {
    const next = RepeatUtils.calculateNextDueDate(day, repeat_type, repeat_interval, repeat_days);
    const nextDay = next?.slice(0, 10) ?? '';
    if (nextDay <= day || nextDay > today) return day;
    day = nextDay;
  }
}
