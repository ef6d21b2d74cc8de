import { createHash, createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto';
import { isRecord } from '../../../../common/isRecord';
import type { IngressClient, IssuedToken } from '../../../../common/types/plugins/ingress';
import type { PluginStorageDAO } from '../../../dao/PluginStorageDAO';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';

const STORAGE_ID = '__ingress';
const STORAGE_KEY = 'clients';
const LONGEST_NAME = 60;
const STAMP_INTERVAL_MS = 60_000;

interface StoredClient extends IngressClient {
  readonly hash: string;
}

/** Who may send. Of a token only the hash is kept. Each change reads and writes the list without a wait between. */
export class Clients {
  constructor(
    private readonly storage: PluginStorageDAO,
    private readonly now: () => number,
  ) {}

  list(): IngressClient[] {
    return this.read().map(({ hash: _hash, ...client }) => client);
  }

  add(name: string, lastUsedAt: number | null): IssuedToken {
    const token = randomBytes(32).toString('hex');
    const id = randomUUID();
    const client = {
      id,
      name: name.slice(0, LONGEST_NAME),
      hash: hashOf(token),
      createdAt: this.now(),
      lastUsedAt,
    };
    this.write([...this.read(), client]);
    return { token, clientId: id };
  }

  remove(clientId: string): boolean {
    const clients = this.read();
    const kept = clients.filter(({ id }) => id !== clientId);
    this.write(kept);
    return kept.length < clients.length;
  }

  authenticate(authorization = ''): IngressClient | null {
    const token = /^Bearer\s+([0-9a-f]{64})$/i.exec(authorization)?.[1];
    if (!token) return null;
    const hash = hashOf(token);
    const clients = this.read();
    const client = clients.find((stored) => isSameSecret(stored.hash, hash));
    if (client && (!client.lastUsedAt || this.now() - client.lastUsedAt > STAMP_INTERVAL_MS)) {
      this.write(clients.map((other) => (other === client ? { ...client, lastUsedAt: this.now() } : other)));
    }
    return client ?? null;
  }

  /** One for each client, who can tell by it that its token is known here. They say nothing of the tokens themselves. */
  prove(question: string): string[] {
    return this.read().map(({ hash }) => createHmac('sha256', hash).update(question).digest('hex'));
  }

  private read(): StoredClient[] {
    const stored = jsonOrNothing(this.storage.get(STORAGE_ID, STORAGE_KEY) ?? '');
    return Array.isArray(stored) ? stored.filter(isClient) : [];
  }

  private write(clients: readonly StoredClient[]): void {
    this.storage.set(STORAGE_ID, STORAGE_KEY, JSON.stringify(clients));
  }
}

/** For a restored backup: who made it could have put a client of their own into the list. */
export function keepClients(restored: PluginStorageDAO, own: PluginStorageDAO): void {
  restored.set(STORAGE_ID, STORAGE_KEY, own.get(STORAGE_ID, STORAGE_KEY) ?? '[]');
}

function isClient(entry: unknown): entry is StoredClient {
  return isRecord(entry) && typeof entry.id === 'string' && typeof entry.hash === 'string';
}

function hashOf(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}

function isSameSecret(one: string, other: string): boolean {
  const [first, second] = [Buffer.from(one), Buffer.from(other)];
  return first.length === second.length && timingSafeEqual(first, second);
}
