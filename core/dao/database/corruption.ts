/** Tells the user what to do about a damaged file that could not be repaired. */
export const CORRUPTION_GUIDANCE =
  '数据库文件可能已损坏，已尝试自动修复但未成功。请先备份数据目录，再执行“npm run repair-db”或在设置中运行数据库修复。';

const MARKERS = ['sqlite_corrupt', 'sqlite_notadb', 'malformed'];

/** Whether an error, or the text of one, means that the database file is damaged. */
export function isCorruptionError(error: unknown): boolean {
  const { message = error, code = '' }: { message?: unknown; code?: unknown } = Object(error ?? '');
  const text = `${message} ${code}`.toLowerCase();
  return MARKERS.some((marker) => text.includes(marker));
}
