import type { EventEmitter } from 'node:events';

/** The listening half of an emitter: only its owner may emit. */
export type Events<Map extends Record<keyof Map, unknown[]>> = Pick<
  EventEmitter<Map>,
  'on' | 'once' | 'off' | 'removeAllListeners' | 'listenerCount'
>;

/** An event whose usual consequence a listener can refuse, before it returns. */
export interface Cancellable {
  preventDefault(): void;
  readonly defaultPrevented: boolean;
}

/** What a system cannot do is answered, not thrown: the program goes on without it. */
export type Support = 'done' | 'unsupported';
