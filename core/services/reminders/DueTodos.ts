import { dueDay, localDay } from '../../../common/dueDay';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { TodoDAO } from '../../dao/TodoDAO';
import { TimeZoneUtils } from '../../utils/time/timeZoneUtils';
import { isAhead, isOpen, isScheduled } from '../todos/completion';
import { listDueDates } from '../todos/schedule';
import { dueMoment } from './dueMoment';

/** How long before its time a todo is reminded of. */
const MINUTES_AHEAD = 60;

/** Finds the todos whose time has come. */
export class DueTodos {
  constructor(private readonly todos: TodoDAO) {}

  /** The user wants to hear of a todo when its time is near, not in the morning of its day. */
  findToRemind(): TodoRecord[] {
    return this.findDue().filter(isAwaited).map(atLatestDay);
  }

  /**
   * A todo that was reminded of, as it is now. Nothing once it is done, deleted or put off. `findToRemind` can't tell: it
   * leaves out subtasks whose time has passed.
   */
  findReminded(id: number): TodoRecord | undefined {
    const todo = this.todos.findById(id);
    return todo && isAwaited(todo) ? atLatestDay(todo) : undefined;
  }

  /** What is due at any time of today, overdue or due soon. */
  findDue(): TodoRecord[] {
    const due = [...this.todos.findDueToday(), ...this.todos.findOverdue(), ...this.findSoon()];
    return [...new Map(due.map((todo) => [todo.id, todo])).values()];
  }

  /** Only todos with a time of day, but subtasks too. */
  findSoon(minutes = MINUTES_AHEAD): TodoRecord[] {
    const now = TimeZoneUtils.nowUTC();
    const until = TimeZoneUtils.addMinutesUTC(minutes);
    console.log(`[TodoService] 查询即将到期的待办事项 (${minutes}分钟内):`);
    console.log('  - 当前时间 (UTC):', now);
    console.log('  - 截止时间 (UTC):', until);
    try {
      const soon = this.todos.findDueBetween(now, until);
      console.log(`  - 找到 ${soon.length} 个待办事项`);
      return soon;
    } catch (error) {
      console.error('获取即将到期的待办事项时出错:', error);
      return [];
    }
  }
}

/** One that was done today may be due again right after midnight. */
function isAwaited(todo: TodoRecord): boolean {
  return (isOpen(todo) || isAhead(todo)) && isNear(todo);
}

function isNear(todo: TodoRecord): boolean {
  return dueMoment(todo) <= Date.now() + MINUTES_AHEAD * 60_000;
}

/** A repeating todo that nobody has completed comes again on each of its days, and is reminded of then. */
function atLatestDay(todo: TodoRecord): TodoRecord {
  if (!isScheduled(todo)) return todo;
  const today = localDay(new Date());
  let latest: TodoRecord = todo;
  for (const due_date of listDueDates(todo)) {
    const next = { ...todo, due_date };
    if ((dueDay(due_date) ?? '') > today || !isNear(next)) break;
    latest = next;
  }
  return latest;
}
