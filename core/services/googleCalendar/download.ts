import { setImmediate } from 'node:timers/promises';
import { dueDay } from '../../../common/dueDay';
import { DAY_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { withTimeout } from '../../../common/withTimeout';
import { getInstance } from '../../dao/DatabaseManager';
import { createTodo } from '../calendars/createTodo';
import { isMarked } from '../calendars/DescriptionFormat';
import { storeTogether } from '../calendars/storeTogether';
import { parseTimestamp } from '../sync/storage/times';
import { adoptEvent, syncIdOf } from './adopt';
import { findHtml } from './description';
import {
  convertEventToTodo,
  type EventField,
  type ListedEvent,
  shouldUpdateLocal,
  TODO_COLUMNS,
} from './events';
import type { GoogleRun } from './GoogleRun';
import { MESSAGES } from './messages';

/**
 * In days from today, the nearest first: Google lists each only from its beginning on, and nobody can miss the meetings
 * of this week.
 */
const WINDOWS = [
  [0, 30],
  [-30, 0],
  [30, 365],
  [-90, -30],
] as const;
const PAGE_SIZE = 500;
/** A dozen meetings a day fill a quarter of them. */
const MAX_PAGES = 40;
const EVENTS_AT_ONCE = 100;

/** `present` is the todo that follows the event. */
type ReadEvent = (event: ListedEvent, present?: TodoRecord) => ReturnType<typeof convertEventToTodo>;

/** Brings the calendar's events into the todos. Answers how many todos were made or changed. */
export async function syncRemoteToLocal(run: GoogleRun): Promise<number> {
  const events = await listEvents(run);
  const { htmlToMarkdown } = await import('../htmlToMarkdown'); // Most people never need it.
  const read: ReadEvent = (event, present) =>
    convertEventToTodo(event, (text) => {
      if (isMarked(text, event.extendedProperties?.private?.zezarMarkdown)) return text;
      const plain = run.descriptions.read(text, present?.description);
      const html = plain === present?.description ? undefined : findHtml(text);
      return html === undefined ? plain : htmlToMarkdown(html);
    });
  let count = 0;
  try {
    for (let start = 0; start < events.length; start += EVENTS_AT_ONCE) {
      const next = events.slice(start, start + EVENTS_AT_ONCE);
      count += await getInstance().whenWritable(() =>
        storeTogether(run, () => next.filter((event) => tryToTake(run, event, read)).length),
      );
      await setImmediate(); // Thousands in a row would hold up everybody else.
    }
  } finally {
    // What came before a failure stays.
    if (count > 0) run.onTodosChanged();
  }
  console.log(`[GoogleCalendar] 下载完成: ${count}/${events.length}`);
  return count;
}

export async function listEvents(run: GoogleRun): Promise<ListedEvent[]> {
  // An event that reaches over the border of two windows is in both.
  const events = new Map<string, ListedEvent>();
  let pageCount = 0;
  try {
    for await (const page of listPages(run)) {
      pageCount += 1;
      if (pageCount > MAX_PAGES) {
        run.errors.push('日历中的事件太多，离今天较远的一部分没有读入');
        break;
      }
      for (const event of page) events.set(event.id, event);
    }
    return [...events.values()];
  } catch (error) {
    console.error('[GoogleCalendar] 下载事件失败:', errorMessage(error));
    throw error;
  }
}

async function* listPages({ api, calendarId, limits }: GoogleRun): AsyncGenerator<ListedEvent[]> {
  const now = Date.now();
  for (const [from, until] of WINDOWS) {
    const pages = api.listEvents(calendarId, {
      timeMin: new Date(now + from * DAY_MS).toISOString(),
      timeMax: new Date(now + until * DAY_MS).toISOString(),
      maxResults: String(PAGE_SIZE),
      singleEvents: 'true',
      orderBy: 'startTime',
    });
    const next = () => withTimeout(pages.next(), limits.listMs, MESSAGES.listTimeOut);
    for (let page = await next(); !page.done; page = await next()) yield page.value;
  }
}

function tryToTake(run: GoogleRun, event: ListedEvent, read: ReadEvent): boolean {
  try {
    return takeEvent(run, event, read);
  } catch (error) {
    console.error('[GoogleCalendar] 下载事件失败:', errorMessage(error));
    run.errors.push(`事件“${event.summary ?? ''}”未读入：${errorMessage(error)}`);
    return false;
  }
}

function takeEvent(run: GoogleRun, event: ListedEvent, read: ReadEvent): boolean {
  const { todos, mappings, records, atStart, openInserts } = run;
  const todoId = mappings.todoOf(event.id) ?? adoptEvent(run, event)?.id;
  if (todoId === undefined) {
    // It may be our own, listed before its id has reached us. If it isn't, a later run takes it.
    if ([...openInserts.values()].some((title) => title === event.summary)) return false;
    const created = createTodo(todos, read(event), {
      itemId: event.id,
      syncId: syncIdOf(event),
      createdAt: parseTimestamp(event.created),
      changedAt: parseTimestamp(event.updated),
    });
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
  const taken = read(event, todo);
  const columns = fields.flatMap((field) => TODO_COLUMNS[field].map((column) => [column, taken[column]]));
  // It was ticked where it repeats. Here it would stay done for good.
  const isNextRound =
    Boolean(event.extendedProperties?.private?.zezarRepeats) &&
    fields.includes('times') &&
    (dueDay(taken.due_date) ?? '') > (dueDay(todo.due_date) ?? '');
  const changes = { ...Object.fromEntries(columns), ...(isNextRound && { is_completed: 0 }) };
  const updated = todos.update(todo.id, changes);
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
