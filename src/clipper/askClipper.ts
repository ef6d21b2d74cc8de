/*
 * Waits for a request to the clipper's core and shows the user any failure, whether answered or
 * thrown.
 */
import type { AppBridge } from '../../common/bridge';
import { errorMessage } from '../../common/errorMessage';
import type { ResultEnvelope } from '../../common/types/result';
import { notifyError } from '../ui/notify/notify';

export type ClipperBridge = AppBridge['clipper'];

/** Answers the core's data, or null after showing why there is none. */
export async function askClipper<Data>(
  request: Promise<ResultEnvelope<Data>>,
  failure: string,
): Promise<Data | null> {
  try {
    const answer = await request;
    // A success without data is null as well, but shows nothing, so null alone doesn't prove a
    // failure.
    if (answer.success) return answer.data ?? null;
    notifyError(answer.error || failure);
  } catch (error) {
    notifyError(errorMessage(error) || failure);
  }
  return null;
}
