/*
 * Runs sync passes between the local database and a WebDAV folder, and keeps what outlives a
 * single pass. The constructor wires client, storage, lock, cache and log together once; for each
 * pass, openPass adds a new sent record and the current idle scans to them. A pass first takes the
 * lock unless the caller holds it, then checks that the stored records belong to the open
 * database, and then goes through bootstrap, reconciliation where an index was found, and widgets.
 * Its outcome leaves both as an event and as the returned result or thrown error.
 */
import { EventEmitter } from 'node:events';
import path from 'node:path';
import { setTimeout } from 'node:timers/promises';
import type { Database } from 'better-sqlite3';
import { HOUR_MS } from '../../../common/durations';
import { errorMessage } from '../../../common/errorMessage';
import { PROJECT } from '../../../common/projectAddresses';
import { DEFAULT_SYNC_ROOT, type SyncResult, syncCategories } from '../../../common/types/sync/syncService';
import { type DatabaseManager, getInstance as getDatabaseManager } from '../../dao/DatabaseManager';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { getInstance as getDeviceIdManager } from '../../utils/DeviceIdManager';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { AgreedCopy } from './AgreedCopy';
import { EngineLog } from './engine/EngineLog';
import { bootstrap } from './engine/firstSync/bootstrap';
import { belongsHere } from './engine/manifest/belongsHere';
import { ManifestCache } from './engine/manifest/ManifestCache';
import type { Pass } from './engine/Pass';
import { hasUnsent } from './engine/planning/hasUnsent';
import { NOTHING_DONE, purgeOldTodos, reconcile } from './engine/reconcile';
import { SyncLock } from './engine/SyncLock';
import { syncWidgets } from './engine/transfer/syncWidgets';
import { RecordMark } from './RecordMark';
import type { RemoteClient } from './RemoteClient';
import type { SyncConfig, SyncEngineEvents } from './records';
import { SentRecord } from './SentRecord';
import { StorageAdapter } from './StorageAdapter';
import { StrayTexts } from './StrayTexts';
import { forgetSyncState, STATE_FILES } from './stateFiles';
import { calculateHash } from './utils/hash';
import { WebDAVClient } from './webdavClient';

/** What is left out is that of the running program. */
export interface EngineSurroundings {
  readonly manager?: DatabaseManager;
  readonly userDataPath?: string;
  readonly deviceId?: string;
  readonly client?: RemoteClient;
  readonly now?: () => number;
  readonly wait?: (milliseconds: number) => Promise<void>;
  /** Stores what the user is typing at this moment. */
  readonly saveTyped?: () => Promise<void>;
}

const REQUEST_TIMEOUT = 30_000;
/** Servers that count requests do so by the half hour, and other computers may share the count. */
const PATIENCE = 2 * HOUR_MS;

/** Brings this device's data and one folder on a WebDAV server into line, one pass at a time. */
export class SyncEngine extends EventEmitter<SyncEngineEvents> {
  readonly config: SyncConfig;
  readonly client: RemoteClient;
  readonly storage: StorageAdapter;
  readonly deviceId: string;
  isSyncing = false;
  /** The end of the last pass without errors. */
  lastSyncTime = 0;

  /**
   * Shared by every pass of this engine, so what is kept in previews and images carries over from
   * one pass to the next.
   */
  private readonly tools: Omit<Pass, 'sent' | 'idleScans'>;
  private idleScans: Pass['idleScans'] = {};
  private readonly lock: SyncLock;
  private readonly widgetDAO: WidgetDAO;
  /** The open file to which the records of earlier passes belong. */
  private database?: Database;

  constructor(config: Partial<SyncConfig> = {}, surroundings: EngineSurroundings = {}) {
    super();
    // Defaults are evaluated only for what is absent, so a given manager or path keeps the global
    // getter from being called.
    const { manager = getDatabaseManager(), userDataPath = getUserDataPath() } = surroundings;
    const { now = Date.now, wait = (milliseconds: number) => setTimeout(milliseconds) } = surroundings;
    const { saveTyped = async () => {} } = surroundings;
    this.config = withDefaults(config);
    this.client =
      surroundings.client ??
      new WebDAVClient({
        ...this.config,
        timeout: REQUEST_TIMEOUT,
        patience: PATIENCE,
        now,
        wait,
        // A pass writes right behind what it has read from the server.
        whenReceivable: () => manager.whenWritable(() => undefined),
      });
    this.storage = new StorageAdapter(manager);
    this.widgetDAO = new WidgetDAO(manager);
    this.deviceId = surroundings.deviceId ?? getDeviceIdManager().getDeviceId();

    const inUserData = (name: string) => path.join(userDataPath, name);
    const log = new EngineLog(this.config.enableDebugLog ? inUserData('sync-v3-debug.log') : null, now);
    this.lock = new SyncLock(inUserData('sync-manifest.lock'), this.storage, log, now);
    // The pass gets this very config object, not a copy. V3SyncService replaces syncCategories on
    // it, and the next pass sees the change without a new engine.
    this.tools = {
      config: this.config,
      client: this.client,
      storage: this.storage,
      deviceId: this.deviceId,
      cache: new ManifestCache(
        inUserData(STATE_FILES.manifestCache),
        log,
        now,
        new RecordMark(manager, 'sync_manifest_mark'),
      ),
      strays: new StrayTexts(inUserData(STATE_FILES.strays), now),
      agreedSettings: new AgreedCopy(manager, userDataPath, 'settings'),
      previews: { uploaded: new Map(), hasMadeFolders: false },
      images: { collectedAt: 0 },
      events: this,
      log,
      userDataPath,
      now,
      wait,
      saveTyped,
    };
    log.restart();
  }

  async testConnection(...options: Parameters<RemoteClient['testConnection']>): Promise<boolean> {
    try {
      return await this.client.testConnection(...options);
    } catch (error) {
      this.logError('连接测试失败', errorMessage(error));
      throw error;
    }
  }

  /** Fails when a whole phase does. What fails for single files is counted in the result. */
  async performSync(_force = false, { lockAlreadyAcquired = false } = {}): Promise<SyncResult> {
    // Check, lock and flag follow each other without an await, so two calls in this process can't
    // both get through. Check and lock stay outside the try: a refused call must not reach the
    // finally block and release a lock it doesn't own.
    this.refuseWhileSyncing();
    if (!lockAlreadyAcquired) this.acquireSyncLock();
    this.isSyncing = true;
    // Must come before openPass, which hands this object to the pass. If the last pass left A in
    // now, this one starts with A in before and an empty now.
    this.idleScans = { before: this.idleScans.now };
    const pass = this.openPass();
    try {
      await this.forgetForeignRecords(pass);
      // The await matters: without it the finally block would clear the flag and release the lock
      // while the pass is still running.
      return await this.storage.countTagsAfter(() => this.run(pass));
    } catch (error) {
      this.logError('同步失败', error);
      this.emit('syncError', error);
      throw error;
    } finally {
      // Runs while the lock is still held. A failed flush is only logged, because an error thrown
      // here would replace the outcome of the pass and skip the two steps below.
      this.tidyUp(pass.sent);
      this.isSyncing = false;
      if (!lockAlreadyAcquired) this.releaseSyncLock();
    }
  }

  /** Reads and fingerprints every note anew. Nothing is reset, here or on the server. */
  async forceFullSync(): Promise<SyncResult> {
    // Checked here as well as in performSync, so that a refused call doesn't take the note cache
    // and idle scans from the running pass.
    this.refuseWhileSyncing();
    this.storage.invalidateNoteCache();
    this.idleScans = {};
    return this.performSync(true);
  }

  /** Whether other devices lack something of this one. Asks no server. */
  hasUnsent(): Promise<boolean> {
    // Opens a pass without taking the lock or setting isSyncing.
    return hasUnsent(this.openPass(), this.widgetDAO);
  }

  /** Cuts a running pass off as if the process had been killed, and leaves no lock. For the end of the program. */
  abandon(): void {
    this.client.abandon();
    this.releaseSyncLock();
  }

  acquireSyncLock(): void {
    // performSync calls this before it sets the flag, so true arrives here only when somebody else
    // asks for the lock during a pass.
    this.lock.acquire(this.isSyncing);
  }

  releaseSyncLock(): void {
    this.lock.release();
  }

  log(...parts: readonly unknown[]): void {
    this.tools.log.info(...parts);
  }

  logError(message: string, error?: unknown): void {
    this.tools.log.error(message, error);
  }

  private openPass(): Pass {
    const sent = new SentRecord(path.join(this.tools.userDataPath, STATE_FILES.sent));
    return { ...this.tools, sent, idleScans: this.idleScans };
  }

  private async run(pass: Pass): Promise<SyncResult> {
    const startedAt = pass.now();
    this.client.beginSync();
    this.emit('syncStart');
    this.log('========== 开始同步 ==========');

    const found = await bootstrap(pass);
    // With an index there is something to reconcile. Otherwise the fields found are laid over
    // NOTHING_DONE: uploaded: 12 stays 12 in the counts that go on to the widgets.
    const main = 'index' in found ? await reconcile(pass, found.index) : { ...NOTHING_DONE, ...found };
    const tally = await syncWidgets(pass, this.widgetDAO, main);
    // Errors in single files don't throw: with 2 errors the pass still completes and returns, but
    // success is false.
    const result = { ...tally, success: tally.errors === 0, duration: pass.now() - startedAt };
    if ('uploaded' in found) {
      this.emit('syncComplete', result);
      this.log(`========== 初始化完成 (上传 ${found.uploaded} 个文件) ==========`);
      return result;
    }

    // After a pass with errors the older time stays.
    if (result.success) this.lastSyncTime = pass.now();
    else this.logError(`同步完成但有 ${result.errors} 个非致命错误`);
    purgeOldTodos(pass);
    // Listeners run synchronously inside emit, while isSyncing is still true, so one that starts
    // another pass from here is refused.
    this.emit('syncComplete', result);
    this.log(`========== 同步完成 (${result.duration}ms) ==========`);
    return result;
  }

  /** The program may have been started with another database, or with an older copy of it. */
  private async forgetForeignRecords(pass: Pass): Promise<void> {
    const database = this.widgetDAO.getDB();
    // Compares the open handle itself, so the check below runs on the first pass and again once
    // the database has been reopened.
    if (database === this.database) return;
    if (!(await belongsHere(pass))) {
      this.log('同步记录不属于当前数据库，已清除');
      forgetSyncState(this.tools.userDataPath);
    }
    const { baseUrl, username, rootPath } = this.config;
    // The password is not part of the key: changing it keeps the same folder, while another
    // server, user or root path gives a new one. The cache is asked only after foreign records
    // have been cleared.
    this.storage.useFolder(calculateHash([baseUrl, username, rootPath]), pass.cache.isThere());
    // Set last, so that a failure above makes the next pass repeat the whole check.
    this.database = database;
  }

  private refuseWhileSyncing(): void {
    if (this.isSyncing) throw new Error('同步已在进行中');
  }

  private tidyUp(sent: SentRecord): void {
    try {
      sent.flush();
    } catch (error) {
      this.logError('保存发送记录失败', error);
    }
  }
}

/**
 * An empty address or root path falls back to its default, as || treats it like a missing one. The
 * other fields use ??, so retryAttempts: 0 stays 0 and false stays false.
 */
function withDefaults(config: Partial<SyncConfig>): SyncConfig {
  return {
    baseUrl: config.baseUrl || PROJECT.defaultWebDav,
    username: config.username ?? '',
    password: config.password ?? '',
    rootPath: config.rootPath || DEFAULT_SYNC_ROOT,
    retryAttempts: config.retryAttempts ?? 3,
    conflictStrategy: config.conflictStrategy ?? 'ask',
    enableDebugLog: config.enableDebugLog ?? false,
    syncCategories: config.syncCategories ?? syncCategories,
    syncIPCHandler: config.syncIPCHandler,
  };
}
