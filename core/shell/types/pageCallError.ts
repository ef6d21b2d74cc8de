/** `failed` carries the message of the page's own error. */
type PageCallFailure = 'no-function' | 'failed' | 'timed-out' | 'closed';

/** Why a call into a page brought no answer. */
export class PageCallError extends Error {
  constructor(
    readonly reason: PageCallFailure,
    message: string,
  ) {
    super(message);
    this.name = 'PageCallError';
  }
}
