import { errorMessage } from '../../common/errorMessage';
import type { Failure, ResultEnvelope } from '../../common/types/result';

/** What the work throws is logged and answered as a failure. */
export function attempt<Answer>(
  action: string,
  work: () => Answer | Promise<Answer>,
): Promise<Answer | Failure> {
  return orFailure(`${action}失败:`, work);
}

/** The same for work that gives only the `data` of the answer, or nothing. */
export function attemptData(action: string, work: () => Promise<void>): Promise<ResultEnvelope>;
export function attemptData<Data>(
  action: string,
  work: () => Data | Promise<Data>,
): Promise<ResultEnvelope<Data>>;
export function attemptData(action: string, work: () => unknown): Promise<ResultEnvelope<unknown>> {
  return attempt(action, async () => ({ success: true, data: await work() }));
}

/** Being offline is no fault of the program, so the log gets the sentence and no stack. */
export function attemptDownload<Answer>(
  action: string,
  work: () => Promise<Answer>,
): Promise<Answer | Failure> {
  return orFailure(`${action}失败:`, work, errorMessage);
}

export async function orFailure<Answer>(
  logLine: string,
  work: () => Answer | Promise<Answer>,
  toLogEntry = (error: unknown) => error,
): Promise<Answer | Failure> {
  try {
    return await work();
  } catch (error) {
    console.error(logLine, toLogEntry(error));
    return { success: false, error: errorMessage(error) };
  }
}

/** For a failure that is the caller's to answer: it is logged, and thrown on. */
export async function logged<Result>(action: string, work: () => Promise<Result>): Promise<Result> {
  try {
    return await work();
  } catch (error) {
    console.error(`${action}失败:`, error);
    throw error;
  }
}
