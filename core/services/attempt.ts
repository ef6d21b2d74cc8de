import { errorMessage } from '../../common/errorMessage';
import type { Failure } from '../../common/types/result';

/** What the work throws is logged and answered as a failure. */
export async function attempt<Answer>(
  action: string,
  work: () => Answer | Promise<Answer>,
  toLogEntry = (error: unknown) => error,
): Promise<Answer | Failure> {
  try {
    return await work();
  } catch (error) {
    console.error(`${action}失败:`, toLogEntry(error));
    return { success: false, error: errorMessage(error) };
  }
}

/** Being offline is no fault of the program, so the log gets the sentence and no stack. */
export function attemptDownload<Answer>(
  action: string,
  work: () => Promise<Answer>,
): Promise<Answer | Failure> {
  return attempt(action, work, errorMessage);
}
