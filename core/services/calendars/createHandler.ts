import type { ResultEnvelope } from '../../../common/types/result';
import type { Sender } from '../../shell';
import { attemptData } from '../attempt';

/** Answers a request with the operation's result in an envelope. `action` names it in the log when it throws. */
export function createHandler<Args extends unknown[], Data>(
  action: string,
  operation: (...args: Args) => Promise<Data>,
): (sender: Sender, ...args: Args) => Promise<ResultEnvelope<Data>> {
  return (_sender, ...args) => attemptData(action, () => operation(...args));
}
