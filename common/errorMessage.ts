/** As SQLite and the file system say it. */
const FULL_DISK = /^(database or disk is full|ENOSPC|EDQUOT)/;
const FULL_DISK_MESSAGE = '磁盘已满，请先腾出空间';

/** What an answer says about something that was thrown. */
export function errorMessage(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  return FULL_DISK.test(message) ? FULL_DISK_MESSAGE : message;
}

/** By the message, which is all that a page is told. */
export function isFullDisk(message: unknown): boolean {
  return message === FULL_DISK_MESSAGE;
}

/** A failed request tells its reason only in its cause. */
export function messageWithCause(error: unknown): string {
  const cause = error instanceof Error && error.cause ? ` (${errorMessage(error.cause)})` : '';
  return errorMessage(error) + cause;
}
