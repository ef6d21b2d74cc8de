import { errorMessage } from '../../../common/errorMessage';
import type { Failure } from '../../../common/types/result';
import type { DatabaseManager } from '../../dao/DatabaseManager';

const OUTDATED_INDEX = '全文搜索索引结构异常，请重启应用触发启动修复或运行数据库修复';

/** What to tell the user about a write that failed. */
export function explainWriteError(database: DatabaseManager, error: unknown): string {
  return database.isNotesFtsSchemaError(error) ? OUTDATED_INDEX : errorMessage(error);
}

/** Changes a note. When that fails on a damaged file, the file is repaired and the change tried once more. */
export async function updateWithRepair<Answer>(
  database: DatabaseManager,
  update: () => Answer,
): Promise<Answer | Failure> {
  try {
    return update();
  } catch (error) {
    console.error('更新笔记失败:', error);
    const repair = database.isNotesFtsSchemaError(error)
      ? null
      : await database.tryRepairOnCorruption(error, 'NoteService.updateNote');
    if (!repair || repair.skipped) return { success: false, error: explainWriteError(database, error) };
    if (repair.success) return updateAgain(database, update);
    return { success: false, error: repair.error ?? database.getCorruptionGuidanceMessage() };
  }
}

function updateAgain<Answer>(database: DatabaseManager, update: () => Answer): Answer | Failure {
  try {
    return update();
  } catch (error) {
    console.error('数据库修复后重试更新仍失败:', error);
    return { success: false, error: database.getCorruptionGuidanceMessage() };
  }
}
