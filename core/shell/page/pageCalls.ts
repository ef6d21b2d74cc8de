/*
 * Answers a request of the core from the page's own global scope. The reply carries the id of the
 * request, and a failed call becomes a message instead of a rejection.
 */
import { type CoreMessage, getErrorMessage } from '../../../common/bridgeMessages';
import type { CoreConnection } from './CoreConnection';

type Call = Extract<CoreMessage, { readonly type: 'call' }>;
type Reading = Extract<CoreMessage, { readonly type: 'read' }>;

/** Does what the core asks of the page's global names, and tells it how that went. */
export async function answerCore(asked: Call | Reading, connection: CoreConnection): Promise<void> {
  const { id, name } = asked;
  const value: unknown = Reflect.get(window, name);
  try {
    // A read sends the value without calling it, even a function; a call awaits its result, so a
    // rejected promise ends in the catch too.
    if (asked.type === 'read') connection.send({ type: 'called', id, answer: value });
    else if (typeof value !== 'function') connection.send({ type: 'no-function', id });
    else connection.send({ type: 'called', id, answer: await value(asked.argument) });
  } catch (error) {
    connection.send({ type: 'call-failed', id, message: getErrorMessage(error) });
  }
}
