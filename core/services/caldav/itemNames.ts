import { PROJECT } from '../../../common/projectAddresses';

export function createUid(todoId: number): string {
  return `Zezar-todo-${todoId}-${Date.now()}@${PROJECT.calendarUidSuffix}`;
}

/** As it stands in an address. The UID may be another program's, and must not lead out of the calendar. */
export function fileNameOf(uid: string): string {
  return `${encodeURIComponent(uid).replaceAll('%40', '@')}.ics`;
}
