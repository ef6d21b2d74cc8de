import { dueDay, localDay } from '../../../common/dueDay';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import { takeTurns } from '../../utils/time/takeTurns';
import { createTodo, toStoredTime } from '../calendars/createTodo';
import { toItemText } from '../calendars/itemText';
import { storeTogether } from '../calendars/storeTogether';
import { completeOn, isScheduled, keepDoneDayByDay } from '../todos/completion';
import { adoptItem } from './adopt';
import type { CalendarObject } from './CalDAVClient';
import type { CalDAVRun } from './CalDAVRun';
import { followDue } from './dueDates';
import type { TodoItem } from './ItemFormat';

/** What a todo takes from an item that changes. The rest is read only once, when the todo is made. */
const FOLLOWED_FIELDS = ['content', 'description', 'due_date', 'is_completed'] as const;

type Outcome = 'written' | 'agreed' | 'skipped';

/** Brings the calendar's items into the todos. Answers how many of them the todos follow now. */
export async function syncRemoteToLocal(run: CalDAVRun): Promise<number> {
  const outcomes: Outcome[] = [];
  try {
    for await (const objects of run.client.listTodoObjects(run.calendarUrl)) {
      const items = await readItems(run, objects);
      outcomes.push(
        ...storeTogether(run, () =>
          items.map(([url, item]) => tryWith(run, url, () => takeItem(run, url, item)) ?? 'skipped'),
        ),
      );
    }
  } finally {
    // What came before a failure stays.
    if (outcomes.includes('written')) run.onTodosChanged();
  }

  const count = outcomes.filter((outcome) => outcome !== 'skipped').length;
  console.log(`[CalDAV] 下载完成: ${count}/${outcomes.length}`);
  return count;
}

/** Before anything is written: to read what a stranger has made can take long, and nobody else could save meanwhile. */
async function readItems(run: CalDAVRun, objects: readonly CalendarObject[]) {
  const letOthersIn = takeTurns();
  const items: [url: string, item: TodoItem][] = [];
  for (const { url, text } of objects) {
    const item = tryWith(run, url, () => run.format.read(text));
    if (item) items.push([url, item]);
    await letOthersIn();
  }
  return items;
}

/** Nothing for an object that can't be taken, of which the user is told. */
function tryWith<Result>(run: CalDAVRun, url: string, work: () => Result): Result | undefined {
  try {
    return work();
  } catch (error) {
    console.error('[CalDAV] 下载事件失败:', errorMessage(error));
    run.errors.push(`日历条目 ${url} 未读入：${errorMessage(error)}`);
    return undefined;
  }
}

function takeItem(run: CalDAVRun, url: string, item: TodoItem): Outcome {
  const { todos, mappings, records, calendarUrl } = run;
  const { uid } = item;
  records.setAddress(uid, calendarUrl, url);
  const todoId = mappings.todoOf(uid) ?? adoptItem(run, item)?.id;
  if (todoId === undefined) return makeTodo(run, item);

  const todo = todos.findById(todoId);
  // What the user has deleted doesn't come back.
  if (!todo || !run.atStart.mayOverwrite(todo)) return 'skipped';
  const taken = withTick(todo, item, differences(run, todo, item));
  // Somebody else may have taken a tick back.
  const changes = taken.due_date === undefined ? taken : keepDoneDayByDay(todo, taken);
  const updated = Object.keys(changes).length > 0 ? todos.update(todo.id, changes) : null;
  if (isDayTicked(todo, item)) run.tickedElsewhere.push(updated ?? todo);
  records.setRead(item, updated ?? todo, FOLLOWED_FIELDS);
  return updated ? 'written' : 'agreed';
}

function makeTodo({ format, todos, mappings, records }: CalDAVRun, item: TodoItem): Outcome {
  const fields = {
    content: item.summary,
    description: format.descriptions.read(item.description, '', item.markdown),
    due_date: followDue(null, item.due),
    ...toStatus(item),
    is_important: item.isImportant ? 1 : 0,
    is_urgent: item.isUrgent ? 1 : 0,
  } as const;
  const todo = createTodo(todos, fields, { ...item, itemId: item.uid });
  mappings.add(todo.id, item.uid);
  records.setRead(item, todo);
  return 'written';
}

/** Writing the same again would make every todo look changed, and every done one done just now. */
function differences({ format, records }: CalDAVRun, todo: TodoRecord, item: TodoItem): TodoColumns {
  const hasOwnDue = records.changedFields(item.uid, todo).includes('due_date');
  const hasSameDue = hasOwnDue ? undefined : records.hasSameDue(item);
  // On a computer that travels, both can name another day than before without a change.
  // A series has its start even after the todo's date was taken away here.
  const isCleared = !todo.due_date && hasSameDue === undefined && item.dueText.startsWith('DTSTART');
  const dueDate =
    hasSameDue || isCleared
      ? todo.due_date
      : followDue(todo.due_date, item.due, { withTime: hasSameDue === false, isMoment: item.dueZone !== '' });
  const isOther = (own: string, theirs: string) => toItemText(own) !== toItemText(theirs);
  const description = format.descriptions.read(item.description, todo.description, item.markdown);
  const isOtherStatus = Boolean(todo.is_completed) !== item.isCompleted && !isDayTicked(todo, item);
  return {
    ...(isOther(todo.content, item.summary) && { content: item.summary }),
    ...(isOther(todo.description, description) && { description }),
    ...(isOtherStatus && toStatus(item)),
    ...(dueDate !== todo.due_date && { due_date: dueDate }),
  };
}

/** A tick counts from when it was made, and not from when it comes here. */
function toStatus({ isCompleted, completedAt }: TodoItem) {
  return isCompleted
    ? ({ is_completed: 1, completed_at: toStoredTime(completedAt) } as const)
    : ({ is_completed: 0 } as const);
}

/** A tick is for one day of a repeating todo, as in this program: for the item's own one where that was yet to come. */
function withTick(todo: TodoRecord, item: TodoItem, changes: TodoColumns): TodoColumns {
  if (!isDayTicked(todo, item)) return changes;
  const tickedOn = localDay(new Date(item.completedAt || Date.now()));
  const dueOn = dueDay(followDue(null, item.due)) ?? '';
  const isAhead = dueOn > tickedOn;
  return { ...changes, ...completeOn({ ...todo, ...changes }, isAhead ? dueOn : tickedOn) };
}

function isDayTicked(todo: TodoRecord, item: TodoItem): boolean {
  return item.isCompleted && isScheduled(todo);
}
