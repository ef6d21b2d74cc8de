import { Packr } from 'msgpackr/index-no-eval';
import { errorMessage } from './errorMessage';
import type { PageAction } from './pageKeys';

/** A key as the keyboard sends it. */
export interface Key {
  readonly key: string;
  readonly control?: boolean;
  readonly shift?: boolean;
  readonly alt?: boolean;
  readonly meta?: boolean;
  /** What the page may do about it itself. */
  readonly action?: PageAction;
}

/** What a page says to the core over its socket. */
export type PageMessage =
  | {
      readonly type: 'request';
      readonly id: number;
      readonly channel: string;
      readonly args: readonly unknown[];
    }
  | { readonly type: 'send'; readonly channel: string; readonly message: unknown }
  | { readonly type: 'called'; readonly id: number; readonly answer: unknown }
  | { readonly type: 'call-failed'; readonly id: number; readonly message: string }
  | { readonly type: 'no-function'; readonly id: number }
  | { readonly type: 'address-refused'; readonly url: string }
  /** The key's place in the list that the core sent. */
  | { readonly type: 'key-held-back'; readonly index: number };

/** What the core says to a page. */
export type CoreMessage =
  /** Comes first. The ticket lets the page in again when the connection is lost. */
  | { readonly type: 'welcome'; readonly ticket: string }
  | { readonly type: 'answer'; readonly id: number; readonly answer: unknown }
  | { readonly type: 'error'; readonly id: number; readonly message: string }
  | { readonly type: 'push'; readonly channel: string; readonly payload: unknown }
  /** Calls a global function with one argument. */
  | { readonly type: 'call'; readonly id: number; readonly name: string; readonly argument: unknown }
  /** Asks for the value behind a global name. */
  | { readonly type: 'read'; readonly id: number; readonly name: string }
  | { readonly type: 'hold-back-keys'; readonly keys: readonly Key[] };

/** Larger messages are refused. An attachment of 100 MB fits with its envelope. */
export const MAX_MESSAGE_BYTES = 256 * 1024 * 1024;

/** How the core ends a connection that must not come back. */
export const CLOSED_FOR_GOOD = 4000;

/** Errors cross the bridge as their message alone; anything can be thrown. */
export function getErrorMessage(error: unknown): string {
  const hasMessage = typeof error === 'object' && error !== null && 'message' in error;
  return errorMessage(hasMessage ? error.message : error);
}

class BridgePackr extends Packr {
  override writeFunction(): never {
    throw new TypeError('Functions cannot cross the bridge');
  }
}

// Records tell objects from maps. Copied bytes have a buffer of their own in place of a view into the whole message.
const packr = new BridgePackr({ useRecords: true, moreTypes: true, copyBuffers: true });

/** Fails when the message holds something that is no data. */
export function packMessage(message: PageMessage | CoreMessage): Uint8Array<ArrayBuffer> {
  return packr.pack(message);
}

/** Pages believe the core. */
export function unpackCoreMessage(bytes: Uint8Array): CoreMessage {
  return packr.unpack(bytes);
}

/** The core does not believe pages: whatever is no message fails here. */
export function unpackPageMessage(bytes: Uint8Array): PageMessage {
  // A view without Node.js's own methods: what is cut out of it would have them too.
  const plain = new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.length);
  const message = packr.unpack(plain);
  if (!isPageMessage(message)) throw new TypeError('Not a message of the bridge');
  return message;
}

type Kind = 'string' | 'number' | 'list' | 'anything';

const FIELDS: Readonly<Record<PageMessage['type'], Readonly<Record<string, Kind>>>> = {
  request: { id: 'number', channel: 'string', args: 'list' },
  send: { channel: 'string', message: 'anything' },
  called: { id: 'number', answer: 'anything' },
  'call-failed': { id: 'number', message: 'string' },
  'no-function': { id: 'number' },
  'address-refused': { url: 'string' },
  'key-held-back': { index: 'number' },
};

function isPageMessage(message: unknown): message is PageMessage {
  if (typeof message !== 'object' || message === null || !('type' in message)) return false;
  const fields = Object.entries(FIELDS).find(([type]) => type === message.type)?.[1];
  const values = new Map(Object.entries(message));
  return fields !== undefined && Object.entries(fields).every(([name, kind]) => isOf(kind, values.get(name)));
}

function isOf(kind: Kind, value: unknown): boolean {
  if (kind === 'anything') return true;
  return kind === 'list' ? Array.isArray(value) : typeof value === kind;
}
