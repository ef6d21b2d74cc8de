/*
 * Turns the shared `bridge` table into the object of functions that the page calls. Each member
 * becomes a function that, by its kind, sends through the connection or registers a callback with
 * the subscriptions. Beside them stand general methods that take a channel name from the caller
 * and pass it on only if it is admitted. The finished object is frozen at every depth before it is
 * handed out.
 */
import { type AppBridge, bridge } from '../../../common/bridge';
import { isEventAdmitted, isLegacyEvent, isRequestAdmitted } from '../../../common/bridgeAdmission';
import { isMember, type Member, type PageFace, type Table } from '../../../common/bridgeMembers';
import type { CoreConnection } from './CoreConnection';
import type { Subscriptions } from './Subscriptions';

interface Lines {
  readonly connection: CoreConnection;
  readonly subscriptions: Subscriptions;
  readonly getPathForFile: (file: unknown) => string;
  readonly paste: () => boolean;
}

/** Makes the object through which the page reaches the core. Nothing in it can be changed afterwards. */
export function makeAppBridge({ connection, subscriptions, getPathForFile, paste }: Lines): AppBridge {
  const members = buildMembers(bridge, (member) => buildMember(member, connection, subscriptions));
  // The later `system` replaces the one from `members`, so that one's functions are spread into it
  // again.
  return freezeAll({
    ...members,
    system: { ...members.system, getPathForFile, paste },

    // Being async, it answers a channel that isn't admitted with a rejected promise, while `on`
    // and `removeListener` pass over one in silence.
    async invoke(channel, ...args) {
      if (!isRequestAdmitted(channel)) throw new Error(`IPC channel not allowed: ${String(channel)}`);
      return connection.request(channel, args);
    },
    on(channel, callback) {
      if (isEventAdmitted(channel)) subscriptions.add(channel, callback);
    },
    removeListener(channel, callback) {
      if (isEventAdmitted(channel)) subscriptions.remove(channel, callback);
    },
    legacyIpc: {
      on(channel, callback) {
        if (isLegacyEvent(channel)) subscriptions.add(channel, callback);
      },
      removeAllListeners(channel) {
        if (isLegacyEvent(channel)) subscriptions.removeAll(channel);
      },
    },
  });
}

/** Puts a function in the place of each member. That these are the functions of the page's face is said here, once. */
function buildMembers<Bridge extends Table>(
  table: Bridge,
  build: (member: Member) => unknown,
): PageFace<Bridge> {
  // Whatever isn't a member is taken for a table and walked through likewise, so the result is
  // nested as the table is.
  const entries = Object.entries(table).map(([name, entry]) => [
    name,
    isMember(entry) ? build(entry) : buildMembers(entry, build),
  ]);
  return Object.fromEntries(entries) as PageFace<Bridge>;
}

function buildMember(member: Member, connection: CoreConnection, subscriptions: Subscriptions) {
  const { channel } = member;
  switch (member.kind) {
    case 'request': {
      const { pack } = member;
      if (!pack) return (...args: unknown[]) => connection.request(channel, args);
      return (...args: unknown[]) => {
        // Goes by position: with the names `a` and `b`, a call with (1, 2) sends the single
        // argument { a: 1, b: 2 }. Arguments beyond the names are dropped.
        const packed = Object.fromEntries(pack.map((name, index) => [name, args[index]]));
        return connection.request(channel, [packed]);
      };
    }
    case 'listener':
      return (callback: (payload: unknown) => void) =>
        subscriptions.add(channel, (_event, payload) => callback(payload));
    case 'send':
      // The only one-way message says yes or no.
      return (message: unknown) => connection.send({ type: 'send', channel, message: Boolean(message) });
  }
}

/**
 * Freezes from the inside out. It has no end for a value that contains itself, so it needs a plain
 * tree.
 */
function freezeAll<Value extends object>(value: Value): Value {
  for (const inner of Object.values(value)) {
    if (typeof inner === 'object' || typeof inner === 'function') freezeAll(inner);
  }
  return Object.freeze(value);
}
