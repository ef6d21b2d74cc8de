import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { withTimeout } from '../../../common/withTimeout';
import { GoogleError, hasStatus } from './askGoogle';
import { convertTodoToEvent, type EventToWrite } from './events';
import type { GoogleRun } from './GoogleRun';

const INSERT_TIME_OUT = '创建事件超时';

/** Writes the open todos as events, all at once. Answers how many were written. */
export async function syncLocalToRemote(run: GoogleRun): Promise<number> {
  const todos = run.todos.findAll({ includeCompleted: false });
  console.log(`[GoogleCalendar] 准备上传 ${todos.length} 个未完成待办`);
  for (const { id, content } of todos) console.log(`[GoogleCalendar] - ${id}: ${content}`);

  const knownBefore = run.mappings.size;
  const outcomes = await Promise.all(todos.map((todo) => uploadTodo(run, todo)));
  // At once: if the run failed later and the program ended, the new events would come back as todos of their own.
  if (run.mappings.size > knownBefore) run.mappings.save();
  const count = outcomes.filter(Boolean).length;
  console.log(`[GoogleCalendar] 上传完成: ${count}/${todos.length}`);
  return count;
}

/** Removes the events whose todos are gone. Answers how many. */
export async function syncDeletedTodos({
  api,
  calendarId,
  limits,
  todos,
  mappings,
}: GoogleRun): Promise<number> {
  const live = new Set(todos.findAll({ includeCompleted: true }).map(({ id }) => id));
  let count = 0;
  for (const [todoId, eventId] of mappings.entries().filter(([id]) => !live.has(id))) {
    try {
      await withTimeout(api.deleteEvent(calendarId, eventId), limits.writeMs, '删除事件超时');
    } catch (error) {
      // 410 is the answer for an event that the user has deleted at Google.
      if (!hasStatus(error, 404, 410)) {
        console.error(`[GoogleCalendar] 删除远程事件 ${eventId} 失败:`, errorMessage(error));
        continue;
      }
    }
    mappings.remove(todoId);
    count += 1;
  }
  if (count > 0) mappings.save();
  return count;
}

async function uploadTodo(run: GoogleRun, todo: TodoRecord): Promise<boolean> {
  const { api, calendarId, limits } = run;
  try {
    const event = convertTodoToEvent(todo);
    const eventId = run.mappings.itemOf(todo.id);
    if (eventId)
      await withTimeout(api.updateEvent(calendarId, eventId, event), limits.writeMs, '更新事件超时');
    else await insertOnce(run, todo.id, event);
    return true;
  } catch (error) {
    logUploadError(todo, error);
    return false;
  }
}

/** The request outlives the wait for it. Its id is recorded whenever it comes, and until then no second one is sent. */
async function insertOnce(run: GoogleRun, todoId: number, event: EventToWrite): Promise<void> {
  const { mappings, openInserts } = run;
  if (openInserts.has(todoId)) throw new Error(INSERT_TIME_OUT);
  openInserts.set(todoId, event.summary);
  const insert = run.api
    .insertEvent(run.calendarId, event)
    .then((eventId) => mappings.add(todoId, eventId))
    .finally(() => openInserts.delete(todoId));
  try {
    await withTimeout(insert, run.limits.writeMs, INSERT_TIME_OUT);
  } catch (error) {
    insert.then(
      () => mappings.save(),
      () => {}, // The todo is logged as failed already.
    );
    throw error;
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
