import type { AppAddresses } from '../types/addresses';
import type { Events } from '../types/events';
import type { KeyCombination, PageName, RefusedAddress } from '../types/windows';

/** What the guards in a page tell the shell. */
export interface PageServerEvents {
  'address-refused': [windowId: number, refused: RefusedAddress];
  'key-held-back': [windowId: number, key: KeyCombination];
  /** A page of the window has its bridge; pushes reach it from now on. */
  connected: [windowId: number];
}

/**
 * Serves the pages, what stands behind `app://`, and the bridge, to those who hold the cookie. A window can have
 * several connected pages (after a reload the old one lingers for a moment; without a display the user's own browser
 * shows the same window): pushes reach them all, and a call waits for them all.
 */
export interface PageServer extends Events<PageServerEvents> {
  readonly addresses: AppAddresses;
  readonly cookie: { readonly name: string; readonly value: string };
  /** Answers the port on the loopback address. */
  start(): Promise<number>;
  stop(): Promise<void>;

  /** Lets a window in. Answers the address of its page; the token in its path is the window's alone. */
  admitWindow(admission: WindowAdmission): { readonly address: string; readonly token: string };
  /** The window is gone: its pages are cut off and its address is dead. */
  dismissWindow(windowId: number): void;
  /** Works once, in any browser on this computer, and shows the window's page there. */
  makeVisitorAddress(windowId: number): string;

  push(windowId: number, channel: string, payload: unknown): void;
  callPage(windowId: number, name: string, argument: unknown, timeoutMs: number): Promise<unknown>;
  readPageValue(windowId: number, name: string, timeoutMs: number): Promise<unknown>;
  holdBackKeys(windowId: number, keys: readonly KeyCombination[]): void;
}

export interface WindowAdmission {
  readonly windowId: number;
  readonly page: PageName;
  readonly query: Readonly<Record<string, string>>;
  /** False where the system's frame stays: the page's root then carries `data-frame="system"`. */
  readonly isFrameless: boolean;
  /** False where no window stays on top of others: the root then carries `data-pin="none"`. */
  readonly canStayOnTop: boolean;
}
