import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { asFolder, RefusedError } from './CalDAVClient';
import type { CalDAVRun } from './CalDAVRun';
import { createUid, fileNameOf } from './itemNames';

/** These come from a gateway, behind which the server may well have done the work. */
const UNCERTAIN_STATUSES: readonly number[] = [502, 504];

/** Writes the todos to the calendar, one after the other. Answers how many were written. */
export async function syncLocalToRemote(run: CalDAVRun): Promise<number> {
  const todos = run.todos.findAll({ includeCompleted: true });
  const newIds = nameNewItems(run, todos);
  let count = 0;
  for (const todo of todos) {
    const uid = run.mappings.itemOf(todo.id) ?? '';
    const write = newIds.has(todo.id) ? createCalendarEvent : updateCalendarEvent;
    try {
      if (await write(run, todo, uid)) count += 1;
    } catch (error) {
      console.error(`[CalDAV] 上传待办 ${todo.id} 失败:`, errorMessage(error));
      run.atStart.protect(todo.id);
    }
  }
  run.mappings.save();
  run.foreignItems.save();
  console.log(`[CalDAV] 上传完成: ${count}/${todos.length}`);
  return count;
}

/** Stored before anything is sent: after a lost reply or the program's end, no todo gets a second item. */
function nameNewItems({ mappings }: CalDAVRun, todos: readonly TodoRecord[]): ReadonlySet<number> {
  const newIds = new Set(todos.map(({ id }) => id).filter((id) => mappings.itemOf(id) === undefined));
  for (const id of newIds) mappings.add(id, createUid(id));
  if (newIds.size > 0) mappings.save();
  return newIds;
}

async function createCalendarEvent(run: CalDAVRun, todo: TodoRecord, uid: string): Promise<boolean> {
  try {
    await run.client.create(run.calendarUrl, fileNameOf(uid), run.format.write(todo, uid));
  } catch (error) {
    if (error instanceof RefusedError && !UNCERTAIN_STATUSES.includes(error.status)) {
      run.mappings.remove(todo.id);
    }
    throw error;
  }
  console.log('[CalDAV] 创建事件成功:', uid);
  return true;
}

/** Our own items are replaced whole. Any other gets only what was changed here; false when that is nothing. */
async function updateCalendarEvent(run: CalDAVRun, todo: TodoRecord, uid: string): Promise<boolean> {
  const { client, calendarUrl, format, foreignItems } = run;
  const address = foreignItems.addressOf(uid, calendarUrl);
  const changed = address ? foreignItems.changedFields(uid, todo) : undefined;
  if (changed?.length === 0) return false;

  const current = address ? await client.read(address) : undefined;
  await client.update(
    current && changed
      ? { ...current, text: format.amend(current.text, todo, changed) }
      : { url: address ?? asFolder(calendarUrl) + fileNameOf(uid), text: format.write(todo, uid) },
  );
  foreignItems.setAgreed(uid, todo);
  console.log('[CalDAV] 更新事件成功:', uid);
  return true;
}
