import { errorMessage } from '../../../../common/errorMessage';
import type { Failure } from '../../../../common/types/result';
import { notifyError, notifyWithAction, type Severity } from '../../../ui/notify/notify';

/** Throws the failure that the store answers. */
export function ensureOk<Good extends { readonly success: true }>(
  result: Good | Failure,
  fallback: string,
): Good {
  if (!result.success) throw new Error(result.error || fallback);
  return result;
}

export function errorText(error: unknown): string {
  return (error ? errorMessage(error) : '') || '未知原因';
}

/** Answers what the work answers. A failure is shown after the given words, and answers nothing. */
export async function attempt<Result>(
  words: string,
  work: () => Promise<Result>,
): Promise<Result | undefined> {
  try {
    return await work();
  } catch (error) {
    notifyError(`${words}：${errorText(error)}`);
    return undefined;
  }
}

export function offerUndo(
  message: string,
  undo: () => Promise<unknown>,
  severity: Severity = 'success',
): void {
  notifyWithAction(message, { label: '撤销', onClick: () => void attempt('撤销失败', undo) }, severity);
}
