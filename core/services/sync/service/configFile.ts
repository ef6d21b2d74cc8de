import { existsSync, readFileSync } from 'node:fs';
import { isRecord } from '../../../../common/isRecord';
import { getShell } from '../../../shell';
import { writeFileAtomicSync } from '../../../utils/files/atomicFile';
import {
  canEncrypt,
  decryptLegacy,
  decryptValue,
  encryptValue,
  isEncryptedValue,
  needsMigration,
  usesLocalKey,
} from '../../../utils/secrets/secureValue';
import { buildConfigCandidate, DEFAULT_CONFIG, type SyncCredentials, type SyncServiceConfig } from './config';

interface LoadedConfig {
  readonly config: SyncServiceConfig;
  readonly lastSyncTime: number;
  /** The file is in an older form, and is to be written again at once. */
  readonly isMigrated: boolean;
}

const NOTHING_STORED: LoadedConfig = { config: DEFAULT_CONFIG, lastSyncTime: 0, isMigrated: false };

/** A file that cannot be read gives the defaults, and stays until the next save. */
export function loadConfig(file: string): LoadedConfig {
  try {
    return existsSync(file) ? readStored(JSON.parse(readFileSync(file, 'utf8'))) : NOTHING_STORED;
  } catch (error) {
    console.error('[V3SyncService] 加载配置失败:', error);
    return NOTHING_STORED;
  }
}

/** Where nothing can encrypt, the file gets no password. */
export function saveConfig(file: string, config: SyncServiceConfig, lastSyncTime: number): void {
  try {
    const credentials = config.credentials && {
      username: config.credentials.username,
      passwordEncrypted: encryptPassword(config.credentials.password) ?? config.credentials.passwordEncrypted,
    };
    // Always with the mark, or widgets that the user has switched off would come back at the next start.
    const stored = { ...config, credentials, widgetsCategoryInitialized: true, lastSyncTime };
    writeFileAtomicSync(file, JSON.stringify(stored, null, 2));
  } catch (error) {
    console.error('[V3SyncService] 保存配置失败:', error);
    throw error;
  }
}

function readStored(stored: unknown): LoadedConfig {
  if (!isRecord(stored)) throw new Error('配置不是对象');
  const read = buildConfigCandidate(DEFAULT_CONFIG, stored);
  const login = isRecord(stored.credentials) ? readCredentials(stored.credentials) : undefined;
  const isFromBeforeWidgets = Array.isArray(stored.syncCategories) && !stored.widgetsCategoryInitialized;
  const lacksWidgets = isFromBeforeWidgets && !read.syncCategories.includes('widgets');
  const lastSyncTime = typeof stored.lastSyncTime === 'number' ? stored.lastSyncTime : 0;
  if (lastSyncTime > 0) console.log('[V3SyncService] 上次同步时间:', new Date(lastSyncTime).toLocaleString());
  return {
    config: {
      ...read,
      enableDebugLog: stored.enableDebugLog === true,
      credentials: login?.credentials ?? null,
      syncCategories: lacksWidgets ? [...read.syncCategories, 'widgets'] : read.syncCategories,
    },
    lastSyncTime,
    isMigrated: isFromBeforeWidgets || login?.isMigrated === true,
  };
}

function readCredentials(stored: Readonly<Record<string, unknown>>) {
  const text = (value: unknown) => (typeof value === 'string' ? value : '');
  const encrypted = text(stored.passwordEncrypted);
  // It leaves the keychain, readable or not, so that the system doesn't ask the user at every start. While the keychain can't
  // be reached, it reads as empty and stays.
  const isMigrated = usesLocalKey() && getShell().secureStorage.isAvailable() && isLegacyPassword(encrypted);
  const password = decryptPassword(encrypted) || text(stored.password);
  const credentials: SyncCredentials = {
    username: text(stored.username).trim(),
    password,
    ...(encrypted && !password && !isMigrated && { passwordEncrypted: encrypted }),
  };
  return { credentials, isMigrated };
}

function encryptPassword(password: string): string | null {
  return password && canEncrypt() ? encryptValue(password) : null;
}

function decryptPassword(stored: string): string {
  if (stored === '') return '';
  return isEncryptedValue(stored) ? decryptValue(stored) : decryptLegacy(stored);
}

function isLegacyPassword(stored: string): boolean {
  return stored !== '' && (!isEncryptedValue(stored) || needsMigration(stored));
}
