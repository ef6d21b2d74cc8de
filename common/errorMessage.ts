/** As SQLite and the file system say it. */
const FULL_DISK = /^(database or disk is full|ENOSPC|EDQUOT)/;

/** What an answer says about something that was thrown. */
export function errorMessage(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  return FULL_DISK.test(message) ? '磁盘已满，请先腾出空间' : message;
}

/** A failed request tells its reason only in its cause. */
export function messageWithCause(error: unknown): string {
  const cause = error instanceof Error && error.cause ? ` (${errorMessage(error.cause)})` : '';
  return errorMessage(error) + cause;
}
