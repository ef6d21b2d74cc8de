import { hash } from 'node:crypto';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { syncIdFor } from '../calendars/createTodo';
import { fingerprint } from '../calendars/fingerprint';
import { convertTodoToEvent, EVENT_FIELDS, type EventNotes, type ListedEvent, readField } from './events';
import type { GoogleRun } from './GoogleRun';

// The database can be an older copy, which doesn't know the events of its todos. Written anew they would come twice, and
// then come back as todos of their own.

/** Always the same for a todo. Google takes digits and the letters up to "v". */
export function eventIdOf({ sync_id }: Pick<TodoRecord, 'sync_id'>): string {
  return hash('sha256', sync_id).slice(0, 32);
}

/** One that was copied at Google has an id of its own, and so has each occurrence of a series. */
function isMadeFor(eventId: string, syncId: string): boolean {
  return eventId.startsWith(eventIdOf({ sync_id: syncId })) && !eventId.includes('_');
}

/** The same on every computer. */
export function syncIdOf({ id, extendedProperties }: ListedEvent): string {
  const { zezarSyncId = '' } = extendedProperties?.private ?? {};
  return isMadeFor(id, zezarSyncId) ? zezarSyncId : syncIdFor(id);
}

/** Goes into each event that is written anyway, as those of earlier editions lack it. */
export function nameTodo(eventId: string, { sync_id }: TodoRecord): EventNotes {
  return isMadeFor(eventId, sync_id) ? { zezarSyncId: sync_id } : {};
}

/**
 * Whatever else lies in the calendar is the user's: an event too many does less harm than a meeting too few. Records of
 * earlier versions don't tell, but the name does.
 */
export function isOwnEvent({ todos, records }: GoogleRun, todoId: number, eventId: string): boolean {
  const todo = todos.findByIdIncludeDeleted(todoId);
  return records.isOwn(eventId) || (todo !== null && isMadeFor(eventId, todo.sync_id));
}

/**
 * The todo for which an event was made that the database doesn't know. It belongs to it from now on. One that lies in the trash
 * stays there.
 */
export function adoptEvent(run: GoogleRun, event: ListedEvent): TodoRecord | undefined {
  const { mappings, records, todos, withoutEvent } = run;
  const todo = withoutEvent.get(event.id) ?? todos.findBySyncIdIncludeDeleted(syncIdOf(event));
  const former = todo && mappings.itemOf(todo.id);
  if (!todo || (former && !isSuccessor(event.id, former, todo))) return undefined;
  if (former) {
    const changed = records.changedHere(former, todo);
    mappings.remove(todo.id);
    const unchanged = EVENT_FIELDS.filter((field) => !changed.includes(field));
    records.setTodo(event.id, todo, unchanged);
  }
  mappings.add(todo.id, event.id);
  if (isUndated(todo, event)) {
    records.setTodo(event.id, todo, ['times']);
    records.setEvent(event, ['times']);
  }
  return todo;
}

/** A todo gets another event, with a later name, only once the first one is deleted. */
function isSuccessor(eventId: string, former: string, { sync_id }: TodoRecord): boolean {
  return [eventId, former].every((id) => isMadeFor(id, sync_id)) && eventId > former;
}

/** Earlier editions let Google name the events. There, title and time must tell. */
export function adoptEarlierEvents(run: GoogleRun, events: readonly ListedEvent[]): void {
  const { mappings, records, withoutEvent } = run;
  const left = new Set(events.filter(({ id }) => !withoutEvent.has(id)));
  for (const todo of withoutEvent.values()) {
    const event = [...left].find((candidate) => isAlike(todo, candidate));
    if (!event) continue;
    left.delete(event);
    mappings.add(todo.id, event.id);
    records.setTodo(event.id, todo);
    records.setEvent(event);
  }
}

function isAlike(todo: TodoRecord, event: ListedEvent): boolean {
  if (todo.content !== event.summary) return false;
  if (!todo.due_date) return isUndated(todo, event);
  const both = [{ id: '', ...convertTodoToEvent(todo) }, event];
  const [ours, theirs] = both.map((one) => fingerprint(readField(one, 'times')));
  return ours === theirs;
}

/** The event of an undated todo lies on the day on which it was made. */
function isUndated(todo: TodoRecord, { start, created = '' }: ListedEvent): boolean {
  return !todo.due_date && start?.date !== undefined && created.startsWith(start.date);
}
