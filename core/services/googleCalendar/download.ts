import { DAY_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { withTimeout } from '../../../common/withTimeout';
import {
  convertEventToTodo,
  type EventField,
  type ListedEvent,
  shouldUpdateLocal,
  TODO_COLUMNS,
} from './events';
import type { GoogleRun } from './GoogleRun';
import { MESSAGES } from './messages';

const WINDOW = { daysBack: 90, daysAhead: 365, maxEvents: 500 } as const;

/** Brings the calendar's events into the todos. Answers how many todos were made or changed. */
export async function syncRemoteToLocal(run: GoogleRun): Promise<number> {
  const events = await listEvents(run);
  let count = 0;
  for (const event of events) {
    try {
      if (takeEvent(run, event)) count += 1;
    } catch (error) {
      console.error('[GoogleCalendar] 下载事件失败:', errorMessage(error));
      run.errors.push(`事件“${event.summary ?? ''}”未读入：${errorMessage(error)}`);
    }
  }
  console.log(`[GoogleCalendar] 下载完成: ${count}/${events.length}`);
  return count;
}

async function listEvents({ api, calendarId, limits }: GoogleRun): Promise<ListedEvent[]> {
  const now = Date.now();
  const query = {
    timeMin: new Date(now - WINDOW.daysBack * DAY_MS).toISOString(),
    timeMax: new Date(now + WINDOW.daysAhead * DAY_MS).toISOString(),
    maxResults: String(WINDOW.maxEvents),
    singleEvents: 'true',
    orderBy: 'startTime',
  };
  try {
    return await withTimeout(api.listEvents(calendarId, query), limits.listMs, MESSAGES.listTimeOut);
  } catch (error) {
    console.error('[GoogleCalendar] 下载事件失败:', errorMessage(error));
    throw error;
  }
}

function takeEvent(run: GoogleRun, event: ListedEvent): boolean {
  const { todos, mappings, records, atStart, openInserts } = run;
  const todoId = mappings.todoOf(event.id);
  if (todoId === undefined) {
    // It may be our own, listed before its id has reached us. If it isn't, a later run takes it.
    if ([...openInserts.values()].some((title) => title === event.summary)) return false;
    const created = todos.create(convertEventToTodo(event));
    mappings.add(created.id, event.id);
    records.setTodo(event.id, created);
    records.setEvent(event);
    return true;
  }
  const todo = todos.findById(todoId);
  // What the user has deleted doesn't come back.
  if (!todo || !atStart.mayOverwrite(todo)) return false;
  const fields = fieldsToTake(run, todo, event);
  records.setEvent(event);
  if (fields.length === 0) return false;
  const taken = convertEventToTodo(event);
  const columns = fields.flatMap((field) => TODO_COLUMNS[field].map((column) => [column, taken[column]]));
  const updated = todos.update(todo.id, Object.fromEntries(columns));
  if (updated) records.setTodo(event.id, updated, fields);
  return true;
}

/** What has changed at Google since the two last agreed. Where the todo has changed as well, the later one counts. */
function fieldsToTake({ records }: GoogleRun, todo: TodoRecord, event: ListedEvent): EventField[] {
  const changed = records.changedThere(event);
  const contested = new Set(records.changedHere(event.id, todo));
  const isLater = changed.some((field) => contested.has(field)) && shouldUpdateLocal(todo, event);
  return changed.filter((field) => isLater || !contested.has(field));
}
