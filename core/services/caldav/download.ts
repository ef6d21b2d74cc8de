import { errorMessage } from '../../../common/errorMessage';
import type { TodoColumns, TodoRecord } from '../../../common/types/todos/todo';
import type { CalendarObject } from './CalDAVClient';
import type { CalDAVRun } from './CalDAVRun';
import { followDue } from './dueDates';
import { type TodoItem, toItemText } from './ItemFormat';
import { isNamedAfter } from './itemNames';

type Outcome = 'written' | 'agreed' | 'skipped';

/** Brings the calendar's items into the todos. Answers how many of them the todos follow now. */
export async function syncRemoteToLocal(run: CalDAVRun): Promise<number> {
  const outcomes: Outcome[] = [];
  try {
    for await (const objects of run.client.listTodoObjects(run.calendarUrl)) {
      outcomes.push(...takeTogether(run, objects));
    }
  } finally {
    // What came before a failure stays.
    if (outcomes.includes('written')) run.onTodosChanged();
  }

  const count = outcomes.filter((outcome) => outcome !== 'skipped').length;
  console.log(`[CalDAV] 下载完成: ${count}/${outcomes.length}`);
  return count;
}

/** The new todos are stored with their mapping or not at all: without it they would come a second time. */
function takeTogether(run: CalDAVRun, objects: readonly CalendarObject[]): Outcome[] {
  const takeAll = run.todos.getDB().transaction(() => {
    const outcomes = objects.map((object) => tryToTake(run, object));
    run.mappings.save();
    run.foreignItems.save();
    return outcomes;
  });
  try {
    return takeAll.immediate();
  } catch (error) {
    // The ids of the todos that were rolled back will go to others.
    run.mappings.load();
    run.foreignItems.load();
    throw error;
  }
}

function tryToTake(run: CalDAVRun, object: CalendarObject): Outcome {
  try {
    return takeObject(run, object);
  } catch (error) {
    console.error('[CalDAV] 下载事件失败:', errorMessage(error));
    return 'skipped';
  }
}

function takeObject(run: CalDAVRun, { url, text }: CalendarObject): Outcome {
  const { todos, mappings, foreignItems, calendarUrl } = run;
  const item = run.format.read(text);
  if (!item) return 'skipped';
  const { uid } = item;
  const todoId = mappings.todoOf(uid);
  if (todoId === undefined || foreignItems.addressOf(uid, calendarUrl) || !isNamedAfter(uid, url)) {
    foreignItems.setAddress(uid, calendarUrl, url);
  }
  if (todoId === undefined) return createTodo(run, item);

  const todo = todos.findById(todoId);
  // What the user has deleted doesn't come back.
  if (!todo || !run.atStart.mayOverwrite(todo)) return 'skipped';
  const changes = differences(todo, item);
  const updated = Object.keys(changes).length > 0 ? todos.update(todo.id, changes) : null;
  foreignItems.setAgreed(uid, updated ?? todo);
  return updated ? 'written' : 'agreed';
}

function createTodo({ todos, mappings, foreignItems }: CalDAVRun, item: TodoItem): Outcome {
  const todo = todos.create({
    content: item.summary,
    description: item.description,
    due_date: item.due?.instant.toISOString() ?? null,
    is_completed: item.isCompleted ? 1 : 0,
    is_important: item.isImportant ? 1 : 0,
    is_urgent: item.isUrgent ? 1 : 0,
  });
  mappings.add(todo.id, item.uid);
  foreignItems.setAgreed(item.uid, todo);
  return 'written';
}

/** Writing the same again would make every todo look changed, and every done one done just now. */
function differences(todo: TodoRecord, item: TodoItem): TodoColumns {
  const dueDate = followDue(todo.due_date, item.due);
  const isOther = (own: string, theirs: string) => toItemText(own) !== toItemText(theirs);
  return {
    ...(isOther(todo.content, item.summary) && { content: item.summary }),
    ...(isOther(todo.description, item.description) && { description: item.description }),
    ...(Boolean(todo.is_completed) !== item.isCompleted && { is_completed: item.isCompleted ? 1 : 0 }),
    ...(dueDate !== todo.due_date && { due_date: dueDate }),
  };
}
