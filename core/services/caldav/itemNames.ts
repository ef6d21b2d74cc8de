import { hash } from 'node:crypto';
import { PROJECT } from '../../../common/projectAddresses';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { parseTimestamp } from '../sync/storage/times';

/** Always the same for a todo, so that an older copy of the database leads to the same item. */
export function createUid(todo: TodoRecord): string {
  return `Zezar-todo-${todo.id}-${stampOf(todo)}@${PROJECT.calendarUidSuffix}`;
}

/** Nothing for the item of another program. Earlier editions named the moment at which the item was made. */
export function readUid(uid: string): { readonly id: number; readonly stamp: string } | undefined {
  const [, id = '', stamp] = /^Zezar-todo-(\d+)-(\d+)@/.exec(uid) ?? [];
  return stamp === undefined ? undefined : { id: Number(id), stamp };
}

/** The moment at which it was made, and enough digits to tell thousands apart that were imported in one second. */
export function stampOf({ sync_id, created_at }: TodoRecord): string {
  const digits = Number.parseInt(hash('sha256', sync_id).slice(0, 12), 16);
  return `${parseTimestamp(created_at)}${String(digits).padStart(15, '0')}`;
}

/** As it stands in an address. The UID may be another program's, and must not lead out of the calendar. */
export function fileNameOf(uid: string): string {
  return `${encodeURIComponent(uid).replaceAll('%40', '@')}.ics`;
}
