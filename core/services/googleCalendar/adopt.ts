import { hash } from 'node:crypto';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { fingerprint } from '../calendars/fingerprint';
import { convertTodoToEvent, type ListedEvent, readField } from './events';
import type { GoogleRun } from './GoogleRun';

// The database can be an older copy, which doesn't know the events of its todos. Written anew they would come twice, and
// then come back as todos of their own.

/** Always the same for a todo. Google takes digits and the letters up to "v". */
export function eventIdOf({ sync_id }: TodoRecord): string {
  return hash('sha256', sync_id).slice(0, 32);
}

/**
 * Whatever else lies in the calendar is the user's: an event too many does less harm than a meeting too few. Records of
 * earlier versions don't tell, but the name does.
 */
export function isOwnEvent({ todos, records }: GoogleRun, todoId: number, eventId: string): boolean {
  const todo = todos.findByIdIncludeDeleted(todoId);
  return records.isOwn(eventId) || (todo !== null && eventId.startsWith(eventIdOf(todo)));
}

/** The todo for which an event was made that the database doesn't know. It belongs to it from now on. */
export function adoptEvent(run: GoogleRun, event: ListedEvent): TodoRecord | undefined {
  const { mappings, records, withoutEvent } = run;
  const todo = withoutEvent.get(event.id);
  if (!todo || mappings.itemOf(todo.id) !== undefined) return undefined;
  mappings.add(todo.id, event.id);
  if (isUndated(todo, event)) {
    records.setTodo(event.id, todo, ['times']);
    records.setEvent(event, ['times']);
  }
  return todo;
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
