import { hash } from 'node:crypto';
import { unescape as decode } from 'node:querystring';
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
  return `${parseTimestamp(created_at)}${digitsOf(sync_id)}`;
}

/**
 * When the todo was made for which the item was. Nothing where it is another one's: a copy that was made in the calendar has a
 * UID of its own, but says all else that the first one does.
 */
export function readCreation(uid: string, syncId: string): number | undefined {
  const { stamp = '' } = readUid(uid) ?? {};
  const digits = digitsOf(syncId);
  return stamp.endsWith(digits) ? Number(stamp.slice(0, -digits.length)) : undefined;
}

function digitsOf(syncId: string): string {
  const digits = Number.parseInt(hash('sha256', syncId).slice(0, 12), 16);
  return String(digits).padStart(15, '0');
}

/** As it stands in an address. The UID may be another program's, and must not lead out of the calendar. */
export function fileNameOf(uid: string): string {
  return `${encodeURIComponent(uid).replaceAll('%40', '@')}.ics`;
}

/** Nothing for the item of another program, which can have any address. */
export function uidFromAddress(url: string): string | undefined {
  const [, uid = ''] = /([^/]*)\.ics$/.exec(decode(url)) ?? [];
  return readUid(uid) && uid;
}
