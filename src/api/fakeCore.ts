/*
 * Puts a bridge into the global scope whose answers come from handlers that the test supplies.
 * Requests through a named member and through the generic `invoke` both end in `ask`, which
 * records them and runs the handler. Subscriptions go into a set that `push` walks to deliver an
 * event. The stub isn't removed here, so a test has to call `vi.unstubAllGlobals` itself.
 */
import { vi } from 'vitest';
import { type BridgeEvents, bridge, type EventChannel, type RequestChannel } from '../../common/bridge';
import { isRequestAdmitted } from '../../common/bridgeAdmission';
import type { Member } from '../../common/bridgeMembers';
import type { AnswerOn, ArgumentsOn } from './bridge';

/** What the core answers on each channel. */
type Answers = {
  readonly [Channel in RequestChannel]?: (
    ...args: ArgumentsOn<Channel>
  ) => AnswerOn<Channel> | Promise<AnswerOn<Channel>>;
};

type Table = { readonly [name: string]: Member | Table };

/** Stands in for the core in tests: gives the page a whole bridge, and remembers what was asked through it. */
export function startFakeCore(answers: Answers = {}) {
  const requests: { readonly channel: string; readonly args: readonly unknown[] }[] = [];
  const listeners = new Set<{ readonly channel: string; readonly hear: (payload: unknown) => void }>();

  // Records before it looks for a handler, so a request that fails for want of one still shows in
  // `requests`.
  const ask = async (channel: string, ...args: unknown[]) => {
    requests.push({ channel, args });
    const answer: unknown = Reflect.get(answers, channel);
    if (typeof answer !== 'function') throw new Error(`No handler registered for '${channel}'`);
    return answer(...args);
  };
  // Admission is checked on this road alone; named members go straight to `ask`. A channel turned
  // away here is not recorded.
  const invoke = async (channel: string, ...args: unknown[]) => {
    if (!isRequestAdmitted(channel)) throw new Error(`IPC channel not allowed: ${channel}`);
    return ask(channel, ...args);
  };
  const listen = (channel: string, hear: (payload: unknown) => void) => {
    // A new object for each call, so a function that subscribes twice is heard twice, and each
    // removal ends just its own subscription.
    const listener = { channel, hear };
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const makeFace = (table: Table): object =>
    Object.fromEntries(
      Object.entries(table).map(([name, entry]) => [
        name,
        isMember(entry) ? makeMember(entry) : makeFace(entry),
      ]),
    );
  const makeMember = ({ kind, channel }: Member) =>
    kind === 'listener'
      ? (hear: (payload: unknown) => void) => listen(channel, hear)
      : (...args: unknown[]) => ask(channel, ...args);

  vi.stubGlobal('appBridge', { ...makeFace(bridge), invoke });
  return {
    requests,
    /** The arguments of each request on a channel. */
    asked: (channel: RequestChannel) =>
      requests.filter((request) => request.channel === channel).map(({ args }) => args),
    push<Channel extends EventChannel>(channel: Channel, payload: BridgeEvents[Channel]) {
      for (const listener of listeners) if (listener.channel === channel) listener.hear(payload);
    },
    listenerCount: () => listeners.size,
  };
}

/**
 * Tells a leaf from a nested table: in a table, whatever stands under the name `kind` is itself an
 * object, not a string.
 */
function isMember(entry: Member | Table): entry is Member {
  return typeof entry.kind === 'string';
}
