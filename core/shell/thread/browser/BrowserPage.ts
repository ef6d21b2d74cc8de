import type { ProtocolSession } from './ProtocolSession';

/** A page of the browser that the desktop thread is attached to. */
export interface BrowserPage {
  readonly targetId: string;
  readonly session: ProtocolSession;
}
