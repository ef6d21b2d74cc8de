import { rmSync } from 'node:fs';
import path from 'node:path';
import type { SyncConfigStatus } from '../../../../common/types/sync/syncService';
import { canEncrypt } from '../../../utils/secrets/secureValue';
import { forgetSyncState } from '../stateFiles';
import { DEFAULT_CONFIG, readPeriod, type SyncServiceConfig } from './config';
import { loadConfig, saveConfig } from './configFile';

/** The configuration in force and its file, which also keeps the time of the last synchronisation. */
export class ConfigStore {
  private readonly configPath: string;
  private current: SyncServiceConfig;

  constructor(
    private readonly userDataPath: string,
    private readonly state: { lastSyncTime: number },
  ) {
    this.configPath = path.join(userDataPath, 'v3-sync-config.json');
    const { config, lastSyncTime, isMigrated } = loadConfig(this.configPath);
    this.current = config;
    state.lastSyncTime = lastSyncTime;
    try {
      if (isMigrated) this.save();
    } catch (error) {
      console.warn('[V3SyncService] 保存迁移后的配置失败:', error);
    }
  }

  get config(): SyncServiceConfig {
    return this.current;
  }

  /** The file first: what could not be written is not in force. */
  save(changes: Partial<SyncServiceConfig> = {}): void {
    const config = { ...this.current, ...changes };
    saveConfig(this.configPath, config, this.state.lastSyncTime);
    this.current = config;
  }

  /** What was learnt of one remote folder must never be compared with another. */
  forgetRemoteFolder(): void {
    this.state.lastSyncTime = 0;
    try {
      forgetSyncState(this.userDataPath);
    } catch (error) {
      console.warn('[V3SyncService] 清理 cached manifest 失败:', error);
    }
  }

  clear(): void {
    forgetSyncState(this.userDataPath);
    rmSync(this.configPath, { force: true });
    this.current = DEFAULT_CONFIG;
    this.state.lastSyncTime = 0;
  }

  /** For the pages, and so without the password. */
  describe(): SyncConfigStatus {
    const { autoSync, baseUrl, rootPath, credentials, syncCategories } = this.current;
    const period = readPeriod(this.current);
    return {
      autoSync,
      autoSyncInterval: period / 60_000,
      autoSyncIntervalMs: period,
      baseUrl,
      rootPath,
      username: credentials?.username ?? '',
      hasSavedPassword: Boolean(credentials?.password || credentials?.passwordEncrypted),
      syncCategories,
      canEncryptCredentials: canEncrypt(),
    };
  }
}
