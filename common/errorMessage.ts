/** What may succeed later: how SQLite and the file system say it, and what the user reads. */
const PASSING = [
  [/^(database or disk is full|ENOSPC|EDQUOT)/, '磁盘已满，请先腾出空间'],
  // Another program writes into the database, or has it open for writing.
  [/^database (table |schema )?is locked/, '另一个程序正占用着笔记数据库，请稍后再试'],
] as const;

export const NOTE_NOT_FOUND = '笔记不存在';

/** The user has closed the dialog that asks for a wallpaper, or for a backup's file. */
export const NO_WALLPAPER_CHOSEN = '用户取消选择';
export const NO_BACKUP_CHOSEN = '用户取消';

/** What an answer says about something that was thrown. */
export function errorMessage(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error);
  return PASSING.find(([cause]) => cause.test(message))?.[1] ?? message;
}

/** Whether the same may succeed later. By the message, which is all that a page is told. */
export function isPassing(message: unknown): boolean {
  return PASSING.some(([, told]) => told === message);
}

/** A failed request tells its reason only in its cause. */
export function messageWithCause(error: unknown): string {
  const cause = error instanceof Error && error.cause ? ` (${errorMessage(error.cause)})` : '';
  return errorMessage(error) + cause;
}
