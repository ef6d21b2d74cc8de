import { errorMessage } from '../../../common/errorMessage';
import type { Failure } from '../../../common/types/result';

/** Actions never throw: what their work throws is logged under the name of the failure, and answered. */
export async function attempt<Answer>(
  failure: string,
  work: () => Promise<Answer>,
): Promise<Answer | Failure> {
  try {
    return await work();
  } catch (error) {
    console.error(`${failure}:`, error);
    return { success: false, error: errorMessage(error) };
  }
}
