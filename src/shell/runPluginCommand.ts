/*
 * Runs one plugin command and brings a rejected call and an unsuccessful answer into one shape,
 * which is then logged and reported.
 */
import { errorMessage } from '../../common/errorMessage';
import { executePluginCommand } from '../api/plugins';
import type { OfferedCommand } from '../store/main/pluginStore';
import { reportResult } from '../ui/notify/notify';

/** Answers whether it worked. A failure is shown, and none is thrown. */
export async function runPluginCommand({ pluginId, commandId, title }: OfferedCommand): Promise<boolean> {
  // The rejection becomes an ordinary answer here, so the caller needs no catch.
  const answer = await executePluginCommand(pluginId, commandId).catch((error) => ({
    success: false,
    error: errorMessage(error),
  }));
  if (!answer.success) console.error('执行插件命令失败:', answer.error);
  return reportResult(answer, title || commandId);
}
