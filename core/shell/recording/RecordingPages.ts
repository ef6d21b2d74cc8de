/*
 * Fills the place of the page server in memory, with no port opened and no browser needed. A test
 * puts functions and values into globals; callPage and readPageValue look them up by name at the
 * moment of the call, in one map for all windows. Pushes, held-back keys and the program's two
 * hooks land in public fields, where they can be read back.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '../../../common/errorMessage';
import type { PageServer, PageServerEvents, WindowAdmission } from '../server/PageServer';
import { type AppAddresses, type KeyCombination, PageCallError } from '../types';

interface Pushed {
  readonly windowId: number;
  readonly channel: string;
  readonly payload: unknown;
}

/** Stands in for the pages: keeps what was pushed to them and answers calls with scripted functions. */
export class RecordingPages extends EventEmitter<PageServerEvents> implements PageServer {
  readonly pushed: Pushed[] = [];
  readonly heldBackKeys = new Map<number, readonly KeyCombination[]>();
  /** What the pages offer under global names: functions to call, values to read. */
  readonly globals = new Map<string, unknown>();
  readonly cookie = { name: 'recording', value: 'none' };
  handler?: Parameters<AppAddresses['setHandler']>[0];
  headerHook?: Parameters<AppAddresses['setHeaderHook']>[0];

  readonly addresses: AppAddresses = {
    setHandler: (handler) => {
      this.handler = handler;
    },
    setHeaderHook: (hook) => {
      this.headerHook = hook;
    },
    fetchFile: async (path) => ({ status: 200, body: `file ${path}` }),
  };

  async start(): Promise<number> {
    return 0;
  }

  async stop(): Promise<void> {}

  admitWindow({ windowId, page, query }: WindowAdmission): { address: string; token: string } {
    const token = `window-${windowId}`;
    return { address: `http://zezar.localhost/w/${token}/${page}.html?${new URLSearchParams(query)}`, token };
  }

  dismissWindow(): void {}

  makeVisitorAddress(windowId: number): string {
    return `http://127.0.0.1/enter/${windowId}`;
  }

  push(windowId: number, channel: string, payload: unknown): void {
    this.pushed.push({ windowId, channel, payload });
  }

  async callPage(windowId: number, name: string, argument: unknown, timeoutMs: number): Promise<unknown> {
    // The lookup happens on each call, so a test may add or replace a function between two calls.
    const found = this.globals.get(name);
    if (typeof found !== 'function') throw new PageCallError('no-function', `No function ${name}`);
    let timer: NodeJS.Timeout | undefined;
    const tooLate = new Promise<never>((_, reject) => {
      // Made before the timer starts, so that its stack leads back to this call and not to a bare
      // timer.
      const error = new PageCallError('timed-out', `${name} did not answer`);
      timer = setTimeout(() => reject(error), timeoutMs);
    });
    try {
      return await Promise.race([found(argument, windowId), tooLate]);
    } catch (error) {
      // A timeout keeps its own code, and so does a PageCallError that a scripted function throws;
      // anything else becomes 'failed'.
      if (error instanceof PageCallError) throw error;
      throw new PageCallError('failed', errorMessage(error));
    } finally {
      // A timer left running would hold the process for up to timeoutMs. It could also reject with
      // nobody listening if the function threw before the race began.
      clearTimeout(timer);
    }
  }

  async readPageValue(_windowId: number, name: string): Promise<unknown> {
    return this.globals.get(name);
  }

  holdBackKeys(windowId: number, keys: readonly KeyCombination[]): void {
    this.heldBackKeys.set(windowId, keys);
  }
}
