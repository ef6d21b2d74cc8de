import { errorMessage } from '../../../../common/errorMessage';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import { abortError } from '../../llm/errors';
import type { ToolCallBlock } from '../../llm/types';
import type { ChatRequest } from './types';

const MALFORMED =
  '工具参数不是完整的 JSON 对象（可能在输出上限处被截断），本次调用没有执行。请重新调用；内容很长时请分成几次提交。';

/** Answers the tool's JSON text, and a failure in that form whatever goes wrong. */
export async function runToolCall(call: ToolCallBlock, request: ChatRequest): Promise<string> {
  if (call.malformed) return toolFailure(MALFORMED);

  const { executeTool, abortSignal } = request;
  // A tool that is still at work after a stop must not write into a reply that has ended.
  const onChunk = (chunk: ChatChunk) => {
    if (!abortSignal?.aborted) request.onChunk?.(chunk);
  };
  try {
    return await untilStopped(
      () => executeTool(call.name, call.arguments, { onChunk, abortSignal }),
      abortSignal,
    );
  } catch (error) {
    return toolFailure(errorMessage(error) || '工具执行失败');
  }
}

export function toolFailure(error: string): string {
  return JSON.stringify({ success: false, error });
}

/** A trial in a page can take a minute and can't be interrupted; the user who stops does not wait for it. */
async function untilStopped(
  work: () => string | Promise<string>,
  signal: AbortSignal | undefined,
): Promise<string> {
  let stop = () => {};
  try {
    return await new Promise<string>((resolve, reject) => {
      stop = () => reject(abortError());
      signal?.addEventListener('abort', stop);
      Promise.resolve(work()).then(resolve, reject);
    });
  } finally {
    signal?.removeEventListener('abort', stop);
  }
}
