import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { withTimeout } from '../../../common/withTimeout';
import { isScheduled } from '../todos/completion';
import { adoptEvent, eventIdOf, isOwnEvent, nameTodo } from './adopt';
import { GoogleError, hasStatus } from './askGoogle';
import { convertTodoToEvent, createPatch, EVENT_FIELDS, type ListedEvent, shouldUpdateLocal } from './events';
import type { GoogleRun } from './GoogleRun';

const INSERT_TIME_OUT = '创建事件超时';
const UPDATE_TIME_OUT = '更新事件超时';

/** Writes what has changed in the open todos to their events, all at once. Answers how many were written. */
export async function syncLocalToRemote(run: GoogleRun): Promise<number> {
  // An event lies on some day. A todo without one would stay on the day of its first run for good.
  const todos = run.todos
    .findAll({ includeCompleted: false })
    .filter(({ id, due_date }) => due_date || run.mappings.itemOf(id) !== undefined);
  console.log(`[GoogleCalendar] 准备上传 ${todos.length} 个未完成待办`);
  for (const { id, content } of todos) console.log(`[GoogleCalendar] - ${id}: ${content}`);

  const outcomes = await Promise.all(todos.map((todo) => uploadTodo(run, todo)));
  // At once: if the run failed later and the program ended, the new events would come back as todos of their own.
  run.mappings.save();
  run.records.save();
  const count = outcomes.filter(Boolean).length;
  console.log(`[GoogleCalendar] 上传完成: ${count}/${todos.length}`);
  return count;
}

/** Asks no server. */
export function hasUnsent(run: GoogleRun): boolean {
  const isUnsent = (todo: TodoRecord) => {
    const eventId = run.mappings.itemOf(todo.id);
    if (!eventId) return Boolean(todo.due_date);
    return run.records.changedHere(eventId, todo).some((field) => todo.due_date || field !== 'times');
  };
  return run.todos.findAll({ includeCompleted: false }).some(isUnsent) || findLeftEvents(run).length > 0;
}

/** Removes the events that were made for todos which are gone or have lost their day. Answers how many. */
export async function syncDeletedTodos(run: GoogleRun): Promise<number> {
  const { api, calendarId, limits, mappings, records } = run;
  let count = 0;
  for (const [todoId, eventId] of findLeftEvents(run)) {
    try {
      await withTimeout(api.deleteEvent(calendarId, eventId), limits.writeMs, '删除事件超时');
    } catch (error) {
      // 410 is the answer for an event that the user has deleted at Google.
      if (!hasStatus(error, 404, 410)) {
        console.error(`[GoogleCalendar] 删除远程事件 ${eventId} 失败:`, errorMessage(error));
        run.errors.push(`已删除待办的事件仍在日历中：${errorMessage(error)}`);
        continue;
      }
    }
    mappings.remove(todoId);
    records.remove(eventId);
    count += 1;
  }
  if (count > 0) mappings.save();
  return count;
}

/** The mapping of any other event stays, so that a meeting whose todo was cleared away doesn't come back as a new one. */
function findLeftEvents(run: GoogleRun): (readonly [todoId: number, eventId: string])[] {
  const { todos, mappings, records } = run;
  const live = new Map(todos.findAll({ includeCompleted: true }).map((todo) => [todo.id, todo]));
  return mappings.entries().filter(([todoId, eventId]) => {
    const todo = live.get(todoId);
    const isLeft = !todo || (!todo.due_date && records.changedHere(eventId, todo).includes('times'));
    return isLeft && records.hasEvent(eventId) && isOwnEvent(run, todoId, eventId);
  });
}

/** False when nothing was written. */
async function uploadTodo(run: GoogleRun, todo: TodoRecord): Promise<boolean> {
  try {
    const eventId = run.mappings.itemOf(todo.id);
    if (eventId) return await patchEvent(run, todo, eventId);
    await insertOnce(run, todo);
    return true;
  } catch (error) {
    logUploadError(todo, error);
    run.errors.push(`待办“${todo.content}”未写入日历：${errorMessage(error)}`);
    return false;
  }
}

/**
 * Sends what was changed here since the two last agreed, unless it was changed there later. An event that was deleted at Google
 * leaves its todo, and stays deleted. One that was never in this calendar was made in another, which was chosen before.
 */
async function patchEvent(run: GoogleRun, todo: TodoRecord, eventId: string): Promise<boolean> {
  const { api, calendarId, limits, records } = run;
  const hasDay = Boolean(todo.due_date);
  const isNewHere = hasDay && !records.hasEvent(eventId) && isOwnEvent(run, todo.id, eventId);
  const changed = (isNewHere ? EVENT_FIELDS : records.changedHere(eventId, todo)).filter(
    (field) => hasDay || field !== 'times',
  );
  const described = describe(run, todo);
  if (Object.keys(createPatch(described, changed)).length === 0) return false;
  try {
    const current = await withTimeout(api.getEvent(calendarId, eventId), limits.writeMs, UPDATE_TIME_OUT);
    const isDeleted = current.status === 'cancelled';
    const theirs = !isDeleted && shouldUpdateLocal(todo, current) ? records.changedThere(current) : [];
    const fields = changed.filter((field) => !theirs.includes(field));
    const patch = createPatch(described, fields);
    if (Object.keys(patch).length === 0) return false;
    if (!isDeleted) {
      const patched = api.patchEvent(calendarId, eventId, {
        ...patch,
        ...noteDown(run, eventId, todo, current),
      });
      records.setEvent(await withTimeout(patched, limits.writeMs, UPDATE_TIME_OUT), fields);
    }
    records.setTodo(eventId, todo, fields);
  } catch (error) {
    if (!hasStatus(error, 404, 410)) throw error;
    if (isNewHere) await insertOnce(run, todo);
    else records.setTodo(eventId, todo, changed);
  }
  return true;
}

function describe({ descriptions }: GoogleRun, todo: TodoRecord): TodoRecord {
  return { ...todo, description: descriptions.write(todo.description) };
}

/** Most events need no mark. An empty one only takes the place of another. */
function noteDown({ descriptions }: GoogleRun, eventId: string, todo: TodoRecord, present?: ListedEvent) {
  const zezarMarkdown = descriptions.mark(todo.description);
  const isNeeded = Boolean(zezarMarkdown || present?.extendedProperties?.private?.zezarMarkdown);
  const notes = {
    ...nameTodo(eventId, todo),
    ...(isNeeded && { zezarMarkdown }),
    ...(isScheduled(todo) && { zezarRepeats: '1' }),
  };
  return { extendedProperties: { private: notes } };
}

/** The request outlives the wait for it. Its id is recorded whenever it comes, and until then no second one is sent. */
async function insertOnce(run: GoogleRun, todo: TodoRecord): Promise<void> {
  const { mappings, records, openInserts } = run;
  if (openInserts.has(todo.id)) throw new Error(INSERT_TIME_OUT);
  openInserts.set(todo.id, todo.content);
  const insert = insertOrAdopt(run, todo)
    .then((event) => {
      if (!event) return;
      mappings.add(todo.id, event.id);
      records.setTodo(event.id, todo);
      records.setEvent(event);
      records.setOwn(event.id);
    })
    .finally(() => openInserts.delete(todo.id));
  try {
    await withTimeout(insert, run.limits.writeMs, INSERT_TIME_OUT);
  } catch (error) {
    insert.then(
      () => {
        mappings.save();
        records.save();
      },
      () => {}, // The todo is logged as failed already.
    );
    throw error;
  }
}

/** Nothing for an event that was there already: it is compared in the next run. */
async function insertOrAdopt(run: GoogleRun, todo: TodoRecord): Promise<ListedEvent | undefined> {
  const { api, calendarId, mappings } = run;
  // The same name in each calendar, so that the todo is found again when the user goes back to an earlier one.
  const id = mappings.itemOf(todo.id) ?? eventIdOf(todo);
  const event = convertTodoToEvent(describe(run, todo));
  try {
    return await api.insertEvent(calendarId, { id, ...event, ...noteDown(run, id, todo) });
  } catch (error) {
    if (!hasStatus(error, 409)) throw error;
    // Its event was deleted together with the todo, which is back from the trash or out of a backup.
    const present = await api.getEvent(calendarId, id);
    if (present.status === 'cancelled') {
      const newId = eventIdOf(todo) + Date.now().toString(32);
      return api.insertEvent(calendarId, { id: newId, ...event, ...noteDown(run, newId, todo) });
    }
    adoptEvent(run, present);
    return undefined;
  }
}

function logUploadError({ id, content, due_date, is_completed }: TodoRecord, error: unknown): void {
  const details = {
    id,
    content,
    due_date,
    is_completed,
    ...(error instanceof GoogleError && { body: error.body }),
  };
  console.error(`[GoogleCalendar] 上传待办 ${id} 失败:`, errorMessage(error), details);
}
