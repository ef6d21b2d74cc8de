/** Answers what pages ask over the bridge. */
export interface PageRequests {
  /** Settles with the answer; fails with the error that the page is to see. */
  answer(windowId: number, channel: string, args: readonly unknown[]): Promise<unknown>;
  /** A one-way message. */
  hear(windowId: number, channel: string, message: unknown): void;
}
