import { PROJECT } from '../../../../common/projectAddresses';
import {
  DEFAULT_SYNC_ROOT,
  type SyncCategory,
  type SyncConnectionInput,
  syncCategories,
} from '../../../../common/types/sync/syncService';
import { UNREADABLE_SECRET } from '../../../utils/secrets/secureValue';
import type { SyncAccount } from '../connectPayload';

export interface SyncCredentials {
  readonly username: string;
  /** In the clear, and in memory only. */
  readonly password: string;
  /** Kept while it cannot be read: the keyring may be open at the next start. */
  readonly passwordEncrypted?: string;
}

export interface SyncServiceConfig {
  /** The user's switch. Sync may still be off, when the server could not be reached at the start. */
  readonly enabled: boolean;
  readonly autoSync: boolean;
  /** In milliseconds. */
  readonly autoSyncInterval: number;
  /** Never ends with "/". */
  readonly baseUrl: string;
  /** Begins and ends with "/". */
  readonly rootPath: string;
  readonly enableDebugLog: boolean;
  readonly credentials: SyncCredentials | null;
  readonly syncCategories: readonly SyncCategory[];
}

export type ConfigInput = SyncConnectionInput &
  Partial<Pick<SyncServiceConfig, 'enabled' | 'autoSync' | 'autoSyncInterval' | 'syncCategories'>>;

export const DEFAULT_CONFIG: SyncServiceConfig = {
  enabled: false,
  autoSync: false,
  autoSyncInterval: 300_000,
  baseUrl: PROJECT.defaultWebDav,
  rootPath: DEFAULT_SYNC_ROOT,
  enableDebugLog: false,
  credentials: null,
  syncCategories,
};

/** The configuration with the input laid over it. What has not the right form counts as not given. */
export function buildConfigCandidate(
  current: SyncServiceConfig,
  input: { readonly [Key in keyof ConfigInput]?: unknown } = {},
): SyncServiceConfig & { readonly credentials: SyncCredentials } {
  const { enabled, autoSync, autoSyncInterval: interval, baseUrl, username, syncCategories: listed } = input;
  // A password that the user has cleared is never replaced by the saved one.
  const password = 'password' in input ? input.password : current.credentials?.password;
  return {
    enabled: typeof enabled === 'boolean' ? enabled : current.enabled,
    autoSync: typeof autoSync === 'boolean' ? autoSync : current.autoSync,
    autoSyncInterval: typeof interval === 'number' ? interval : current.autoSyncInterval,
    baseUrl: trim(baseUrl).replace(/\/+$/, '') || current.baseUrl,
    rootPath: normalizeRootPath(input.rootPath, current.rootPath),
    enableDebugLog: current.enableDebugLog,
    credentials: {
      username: typeof username === 'string' ? username.trim() : (current.credentials?.username ?? ''),
      password: typeof password === 'string' ? password : '',
    },
    syncCategories: Array.isArray(listed) ? [...listed] : current.syncCategories,
  };
}

export function normalizeRootPath(rootPath: unknown, fallback = DEFAULT_SYNC_ROOT): string {
  const path = trim(rootPath) || trim(fallback) || DEFAULT_SYNC_ROOT;
  return `${path.startsWith('/') ? '' : '/'}${path}${path.endsWith('/') ? '' : '/'}`;
}

export function validateConnectionConfig({ credentials, baseUrl }: SyncServiceConfig): void {
  if (!credentials?.username) throw new Error('请填写用户名');
  if (!credentials.password) {
    throw new Error(credentials.passwordEncrypted ? UNREADABLE_SECRET : '请填写应用密码');
  }
  if (!/^https?:\/\/./i.test(baseUrl) || !URL.canParse(baseUrl)) throw new Error('WebDAV 地址格式不正确');
}

/** Whether the candidate leads to other data: another user, server or folder. */
export function isOtherIdentity(current: SyncServiceConfig, candidate: SyncServiceConfig): boolean {
  const username = current.credentials?.username;
  if (username && username !== candidate.credentials?.username) return true;
  return current.baseUrl !== candidate.baseUrl || current.rootPath !== candidate.rootPath;
}

export function readAccount({ baseUrl, rootPath, credentials }: SyncServiceConfig): SyncAccount {
  return { baseUrl, rootPath, username: credentials?.username ?? '', password: credentials?.password ?? '' };
}

export function readPeriod({ autoSyncInterval }: SyncServiceConfig): number {
  return autoSyncInterval > 0 ? autoSyncInterval : DEFAULT_CONFIG.autoSyncInterval;
}

function trim(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}
