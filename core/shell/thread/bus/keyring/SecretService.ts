import { randomBytes } from 'node:crypto';
import { Variant } from '@jellybrick/dbus-next';
import { withTimeout } from '../../../../../common/withTimeout';
import type { BusObject, SessionBus } from '../SessionBus';
import { readKey, writeKey } from './keyText';

const OWNER = 'org.freedesktop.secrets';
const SERVICE: BusObject = {
  owner: OWNER,
  path: '/org/freedesktop/secrets',
  interface: 'org.freedesktop.Secret.Service',
};
const ATTRIBUTES = { application: 'zezar' };
/** Stands where there is no object to tell of. */
const NONE = '/';
const TIME_FOR_USER = 60_000;

/** The keyring of a Linux desktop. */
export class SecretService {
  constructor(private readonly bus: SessionBus) {}

  /** The program's key, made at the first call. Fails unless it is certain that the key can be read again. */
  async getKey(): Promise<Uint8Array> {
    const known = await this.findKey();
    if (known) return known;

    // A locked keyring may hide what it holds, so only an open one tells that there is no key yet.
    const [keyring] = await this.bus.call(SERVICE, 'ReadAlias', ['s', ['default']]);
    if (typeof keyring !== 'string' || keyring === NONE) throw new Error('There is no default keyring');
    await this.unlock(keyring);
    const hidden = await this.findKey();
    if (hidden) return hidden;

    await this.createKey(keyring);
    // Read back, because another start of the program may have been quicker: both must use the same key.
    const created = await this.findKey();
    if (!created) throw new Error('The keyring did not keep the key');
    return created;
  }

  private async findKey(): Promise<Uint8Array | undefined> {
    const [open, locked] = await this.bus.call(SERVICE, 'SearchItems', ['a{ss}', [ATTRIBUTES]]);
    // Programs that started together may have made one each. All use the oldest: paths are numbered.
    const [item] = [...toPaths(open), ...toPaths(locked)].sort(
      new Intl.Collator('en', { numeric: true }).compare,
    );
    if (item === undefined) return undefined;
    if (toPaths(locked).includes(item)) await this.unlock(item);

    const from: BusObject = { owner: OWNER, path: item, interface: 'org.freedesktop.Secret.Item' };
    const [secret] = await this.bus.call(from, 'GetSecret', ['o', [await this.openSession()]]);
    const [, , value] = Array.isArray(secret) ? secret : [];
    return readKey(String(value));
  }

  private async createKey(keyring: string): Promise<void> {
    const collection = { owner: OWNER, path: keyring, interface: 'org.freedesktop.Secret.Collection' };
    const properties = {
      'org.freedesktop.Secret.Item.Label': new Variant('s', 'Zezar'),
      'org.freedesktop.Secret.Item.Attributes': new Variant('a{ss}', ATTRIBUTES),
    };
    const value = Buffer.from(writeKey(randomBytes(32)));
    const secret = [await this.openSession(), Buffer.alloc(0), value, 'text/plain'];
    const isReplacing = false;
    const [, prompt] = await this.bus.call(collection, 'CreateItem', [
      'a{sv}(oayays)b',
      [properties, secret, isReplacing],
    ]);
    await this.awaitUser(prompt);
  }

  private async unlock(path: string): Promise<void> {
    const [, prompt] = await this.bus.call(SERVICE, 'Unlock', ['ao', [[path]]]);
    await this.awaitUser(prompt);
  }

  /** Secrets travel over it as they are: nobody but the user's own programs can follow the session bus. */
  private async openSession(): Promise<unknown> {
    const [, session] = await this.bus.call(SERVICE, 'OpenSession', ['sv', ['plain', new Variant('s', '')]]);
    return session;
  }

  /** Shows the keyring's own question, if it has one. Fails when the user says no or nothing. */
  private async awaitUser(path: unknown): Promise<void> {
    if (typeof path !== 'string' || path === NONE) return;
    const prompt = { owner: OWNER, path, interface: 'org.freedesktop.Secret.Prompt' };
    const isDismissed = new Promise((resolve, reject) => {
      this.bus
        .listen(prompt, 'Completed', ([dismissed]) => resolve(dismissed))
        .then(() => this.bus.call(prompt, 'Prompt', ['s', ['']], TIME_FOR_USER))
        .catch(reject);
    });
    if (await withTimeout(isDismissed, TIME_FOR_USER, 'No answer in time'))
      throw new Error('The keyring stays locked');
  }
}

function toPaths(value: unknown): readonly string[] {
  return Array.isArray(value) ? value.filter((path) => typeof path === 'string') : [];
}
