/** As SQLite and the file system say it. */
const FULL_DISK = /^(database or disk is full|ENOSPC|EDQUOT)/;
const FULL_DISK_MESSAGE = '磁盘已满，请先腾出空间';

/** Another program writes into the database, or has it open for writing. */
const HELD_DATABASE = /^database (table |schema )?is locked/;
const HELD_DATABASE_MESSAGE = '另一个程序正占用着笔记数据库，请稍后再试';

/** What an answer says about something that was thrown. */
export function errorMessage(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  if (FULL_DISK.test(message)) return FULL_DISK_MESSAGE;
  return HELD_DATABASE.test(message) ? HELD_DATABASE_MESSAGE : message;
}

/** Whether the same may succeed later. By the message, which is all that a page is told. */
export function isPassing(message: unknown): boolean {
  return message === FULL_DISK_MESSAGE || message === HELD_DATABASE_MESSAGE;
}

/** A failed request tells its reason only in its cause. */
export function messageWithCause(error: unknown): string {
  const cause = error instanceof Error && error.cause ? ` (${errorMessage(error.cause)})` : '';
  return errorMessage(error) + cause;
}
