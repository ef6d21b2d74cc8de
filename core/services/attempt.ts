import { errorMessage } from '../../common/errorMessage';
import type { Failure } from '../../common/types/result';

/** What the work throws is logged and answered as a failure. */
export async function attempt<Answer>(
  action: string,
  work: () => Answer | Promise<Answer>,
): Promise<Answer | Failure> {
  try {
    return await work();
  } catch (error) {
    console.error(`${action}失败:`, error);
    return { success: false, error: errorMessage(error) };
  }
}
