import type { BridgeEvent } from '../../../common/bridge';

type Callback = (event: BridgeEvent, payload: unknown) => void;

interface Subscription {
  readonly callback: Callback;
}

/** How long after the start of the page events wait for somebody to hear them. */
const START_MS = 10_000;

/** Who in the page hears which event of the core. */
export class Subscriptions {
  private readonly channels = new Map<string, readonly Subscription[]>();
  private early: { readonly channel: string; readonly payload: unknown }[] = [];
  private isStarting = true;

  constructor() {
    setTimeout(() => {
      this.isStarting = false;
      this.early = [];
    }, START_MS);
  }

  /** Answers the function that ends this subscription and no other. */
  add(channel: string, callback: Callback): () => void {
    const subscription = { callback };
    this.channels.set(channel, [...this.get(channel), subscription]);
    // Later, so that everybody who subscribes in the same breath hears them.
    queueMicrotask(() => this.deliverEarly(channel));
    return () => this.keep(channel, (other) => other !== subscription);
  }

  /** Ends one subscription of the callback; one that subscribed twice is still heard once. */
  remove(channel: string, callback: Callback): void {
    const last = this.get(channel).findLast((subscription) => subscription.callback === callback);
    this.keep(channel, (subscription) => subscription !== last);
  }

  removeAll(channel: string): void {
    this.channels.delete(channel);
  }

  emit(channel: string, payload: unknown): void {
    const subscriptions = this.get(channel);
    if (subscriptions.length === 0 && this.isStarting) this.early.push({ channel, payload });
    const event = Object.freeze({ channel });
    for (const { callback } of subscriptions) {
      try {
        callback(event, payload);
      } catch (error) {
        reportError(error);
      }
    }
  }

  /** The core can push before the page has drawn itself and listens. */
  private deliverEarly(channel: string): void {
    const isMeant = (event: { readonly channel: string }) => event.channel === channel;
    const events = this.early.filter(isMeant);
    this.early = this.early.filter((event) => !isMeant(event));
    for (const { payload } of events) this.emit(channel, payload);
  }

  private get(channel: string): readonly Subscription[] {
    return this.channels.get(channel) ?? [];
  }

  private keep(channel: string, isKept: (subscription: Subscription) => boolean): void {
    this.channels.set(channel, this.get(channel).filter(isKept));
  }
}
