/*
 * Plays the Secret Service on the session bus: a service, one collection, its items and one
 * prompt, which all work on the same `secrets` list and `isLocked` flag. A client searches for
 * items and, if they are locked, asks Unlock for a prompt; calling that prompt settles the lock.
 * The returned `secrets` is the live list, so a test also sees what a client has stored.
 */
import { Variant } from '@jellybrick/dbus-next';
import type { OwnObject } from '../../../core/shell/thread/bus/SessionBus';
import { joinDesktop, makeObject } from './desktopPart';

const ROOT = '/org/freedesktop/secrets';
const COLLECTION = `${ROOT}/collection/login`;
const SESSION = `${ROOT}/session/1`;
const PROMPT = `${ROOT}/prompt/1`;
/**
 * The path that stands for no prompt in an answer.
 */
const NONE = '/';

export interface KeyringOptions {
  /** What it holds of the program. */
  readonly secrets?: readonly string[];
  readonly isLocked?: boolean;
  /** Some keyrings hide what they hold while they are locked. */
  readonly hidesLocked?: boolean;
  /** The answer to the question whether it may be unlocked. */
  readonly userAgrees?: boolean;
}

/** Plays the desktop's keyring with its one collection. */
export async function startKeyring(options: KeyringOptions) {
  const secrets: string[] = [];
  let isLocked = options.isLocked ?? false;

  const add = (secret: string) => {
    // push returns the new length, so the first item ends in /1. SearchItems builds the same paths
    // with index + 1.
    const path = `${COLLECTION}/${secrets.push(secret)}`;
    const value = [SESSION, Buffer.alloc(0), Buffer.from(secret), 'text/plain'];
    // Checked at each call, so an item that was locked gives its value once the prompt has been
    // agreed to.
    const item = makeObject(path, 'org.freedesktop.Secret.Item', () =>
      isLocked ? undefined : ['(oayays)', [value]],
    );
    bus.offer(item);
    return path;
  };

  const service = makeObject(ROOT, 'org.freedesktop.Secret.Service', (method) => {
    const items = secrets.map((_, index) => `${COLLECTION}/${index + 1}`);
    switch (method) {
      case 'OpenSession':
        return ['vo', [new Variant('s', ''), SESSION]];
      case 'ReadAlias':
        return ['o', [COLLECTION]];
      case 'SearchItems':
        // The answer is a pair, unlocked items first and locked ones second.
        return ['aoao', isLocked ? [[], options.hidesLocked ? [] : items] : [items, []]];
      case 'Unlock':
        return ['aoo', [[], isLocked ? PROMPT : NONE]];
      default:
        return undefined;
    }
  });
  // Whatever the method, the second argument is taken as the secret and stored as a new item.
  const collection = makeObject(COLLECTION, 'org.freedesktop.Secret.Collection', (_method, [, secret]) => {
    const [, , value] = secret as [session: string, parameters: Buffer, value: Buffer];
    return isLocked ? undefined : ['oo', [add(value.toString()), NONE]];
  });
  const prompt: OwnObject = makeObject(PROMPT, 'org.freedesktop.Secret.Prompt', () => {
    // Unlocks before the signal goes out, so a client that reacts to Completed finds the items
    // open. The signal's first value says whether the user declined.
    if (options.userAgrees) isLocked = false;
    bus.announce(prompt, 'Completed', ['bv', [!options.userAgrees, new Variant('s', '')]]);
    return ['', []];
  });

  const bus = await joinDesktop('org.freedesktop.secrets', service, collection, prompt);
  // Only possible now, because add offers each item on `bus`.
  for (const secret of options.secrets ?? []) add(secret);
  return { secrets, close: () => bus.close() };
}
