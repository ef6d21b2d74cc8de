/** Speaks the debugging protocol to one page, or to the browser itself. */
export interface ProtocolSession {
  send<Answer = unknown>(method: string, params?: object): Promise<Answer>;
  /** Answers the function that ends the subscription. */
  on<Params>(event: string, listener: (params: Params) => void): () => void;
}

/** The page, or the whole browser, went away before it answered. */
export class SessionEndedError extends Error {
  override readonly name = 'SessionEndedError';
}

/** For work that nobody waits for. Whatever goes away meanwhile needs nothing any more. */
export function letRun(what: string, work: Promise<unknown>): void {
  work.catch((error: unknown) => {
    if (!(error instanceof SessionEndedError)) console.warn(`[Browser] ${what} failed:`, error);
  });
}

/** Sends without waiting for the answer. */
export function tell(session: ProtocolSession, method: string, params?: object): void {
  letRun(method, session.send(method, params));
}
