import { EventEmitter, once } from 'node:events';
import { CLOSED_FOR_GOOD, type CoreMessage, packMessage } from '../../../common/bridgeMessages';
import { PageCallError } from '../types/pageCallError';
import type { KeyCombination } from '../types/windows';
import { askPages } from './bridge/askPages';
import type { ConnectedPage } from './bridge/ConnectedPage';
import { OneTimeSecrets } from './door/OneTimeSecrets';
import { makeSecret } from './door/secrets';
import type { WindowAdmission } from './PageServer';

const RETURN_LIMIT_MS = 2000;

/** A window as the server knows it: where its page lies, who may connect for it, and who has. */
export class ServedWindow {
  readonly token = makeSecret();
  /** Each connects one page. */
  readonly tickets = new OneTimeSecrets();
  /** Each lets another browser in. */
  readonly invitations = new OneTimeSecrets();
  private heldBackKeys: readonly KeyCombination[] = [];
  private readonly pages = new Set<ConnectedPage>();
  /** Pushes from before the first page connected. */
  private waiting: Uint8Array[] | undefined = [];
  private readonly arrivals = new EventEmitter<{ page: [] }>();

  constructor(readonly admission: WindowAdmission) {}

  get path(): string {
    return `/w/${this.token}/${this.admission.page}.html`;
  }

  get address(): string {
    const query = new URLSearchParams(this.admission.query);
    return query.size === 0 ? this.path : `${this.path}?${query}`;
  }

  connect(page: ConnectedPage): void {
    page.send({ type: 'welcome', ticket: this.tickets.issue() });
    page.send({ type: 'hold-back-keys', keys: this.heldBackKeys });
    for (const message of this.waiting ?? []) page.sendPacked(message);
    this.waiting = undefined;
    this.pages.add(page);
    this.arrivals.emit('page');
  }

  disconnect(page: ConnectedPage): void {
    this.pages.delete(page);
  }

  push(channel: string, payload: unknown): void {
    // Packed at once: what the core changes later must not change what was pushed.
    const message = packMessage({ type: 'push', channel, payload });
    this.waiting?.push(message);
    for (const page of this.pages) page.sendPacked(message);
  }

  holdBackKeys(keys: readonly KeyCombination[]): void {
    this.heldBackKeys = keys;
    this.sendToAll({ type: 'hold-back-keys', keys });
  }

  getHeldBackKey(index: number): KeyCombination | undefined {
    return this.heldBackKeys[index];
  }

  async call(name: string, argument: unknown, timeoutMs: number): Promise<unknown> {
    if (this.waiting) throw new PageCallError('no-function', `The page offers no ${name} yet`);
    await this.waitForReturn();
    return askPages([...this.pages], { type: 'call', name, argument }, timeoutMs);
  }

  /** The newest page answers. */
  async read(name: string, timeoutMs: number): Promise<unknown> {
    return askPages([...this.pages].slice(-1), { type: 'read', name }, timeoutMs);
  }

  dismiss(): void {
    for (const page of this.pages) page.close(CLOSED_FOR_GOOD);
  }

  /** A page whose connection was cut comes back within moments. One that has gone does not. */
  private async waitForReturn(): Promise<void> {
    if (this.pages.size > 0) return;
    await once(this.arrivals, 'page', { signal: AbortSignal.timeout(RETURN_LIMIT_MS) }).catch(() => {});
  }

  private sendToAll(message: CoreMessage): void {
    const packed = packMessage(message);
    for (const page of this.pages) page.sendPacked(packed);
  }
}
