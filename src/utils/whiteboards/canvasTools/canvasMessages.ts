/*
 * Words the outcome of drawing on a canvas for the user: errors on one side, the success message
 * with its warnings on the other.
 */
import { errorMessage } from '../../../../common/errorMessage';
import { CANVAS_ACTIONS } from '../canvasActions';
import type { GeneratedCanvas } from '../whiteboardAiRequests';

const NETWORK_TROUBLE =
  /fetch failed|network|网络|ECONN|ENOTFOUND|ETIMEDOUT|EAI_AGAIN|socket|timeout|超时|abort/i;

/** Trouble with the network gets words that the user can act on. A stop stays a stop. */
export function toCanvasError(error: unknown): Error {
  // Has to come before the pattern, which also matches "abort" and would report a stop as network
  // trouble.
  if (error instanceof Error && error.name === 'AbortError') return error;
  const message = error ? errorMessage(error) : '';
  if (NETWORK_TROUBLE.test(message)) {
    return new Error('画布生成失败：网络请求失败，请检查网络或 AI 配置后重试', { cause: error });
  }
  // Other errors pass through unchanged. A thrown value that is no error is wrapped, with a
  // general text if it yields no message.
  return error instanceof Error ? error : new Error(message || '画布生成失败');
}

type Outcome = Partial<Pick<GeneratedCanvas, 'action' | 'addedCount' | 'warnings'>>;

export function canvasResultMessage({ action, addedCount = 0, warnings = [] }: Outcome): string {
  // Three warnings or more are cut to the first two and "...".
  const hint = warningHint(warnings.length > 2 ? [...warnings.slice(0, 2), '...'] : warnings);
  if (action === CANVAS_ACTIONS.REPLACE) return `已重新生成画布，共 ${addedCount} 个元素。${hint}`;
  if (action === CANVAS_ACTIONS.EDIT) return `已基于当前画布完成修改，生成 ${addedCount} 个元素。${hint}`;
  return `已在当前画布插入 ${addedCount} 个元素。${hint}`;
}

export function warningHint(warnings: readonly string[] = []): string {
  return warnings.length > 0 ? ` 提示：${warnings.join('；')}` : '';
}
