import { DAY_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import { withTimeout } from '../../../common/withTimeout';
import { convertEventToTodo, type ListedEvent, shouldUpdateLocal } from './events';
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

function takeEvent({ todos, mappings, atStart, openInserts }: GoogleRun, event: ListedEvent): boolean {
  const todoId = mappings.todoOf(event.id);
  if (todoId === undefined) {
    // It may be our own, listed before its id has reached us. If it isn't, a later run takes it.
    if ([...openInserts.values()].some((title) => title === event.summary)) return false;
    mappings.add(todos.create(convertEventToTodo(event)).id, event.id);
    return true;
  }
  const todo = todos.findById(todoId);
  // What the user has deleted doesn't come back.
  if (!todo || !atStart.mayOverwrite(todo) || !shouldUpdateLocal(todo, event)) return false;
  todos.update(todo.id, convertEventToTodo(event));
  return true;
}
