import { EventEmitter } from 'node:events';
import path from 'node:path';
import {
  CATEGORIES_ARE_IN_USE,
  type SyncCategory,
  type SyncResult,
  type SyncServiceStatus,
} from '../../../common/types/sync/syncService';
import { getInstance as getDatabaseManager } from '../../dao/DatabaseManager';
import { getShell } from '../../shell';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { FirstPass } from '../../utils/time/FirstPass';
import { giveTime } from '../../utils/time/giveTime';
import { saveAllWindows } from '../../utils/windows/saveWindows';
import { ImageCleanupService } from '../images/ImageCleanupService';
import type { SyncAccount } from './connectPayload';
import { noteSwitchedOn } from './engine/assets/switchedOn';
import type { ConflictPrompter, SyncEngineEvents } from './records';
import { SyncEngine } from './SyncEngine';
import { AutoSyncTimer } from './service/AutoSyncTimer';
import { ConfigStore } from './service/ConfigStore';
import {
  buildConfigCandidate,
  type ConfigInput,
  DEFAULT_CONFIG,
  isOtherIdentity,
  readAccount,
  readPeriod,
  type SyncServiceConfig,
  validateConnectionConfig,
} from './service/config';
import { ImageTransfer } from './service/ImageTransfer';
import { SyncState } from './service/SyncState';
import { cleanupUnusedImages, getUnusedImagesStats } from './service/unusedImages';

type RelayedEvent = 'syncStart' | 'syncProgress' | 'syncComplete' | 'syncError' | 'localDataChanged';
type SyncServiceEvents = Pick<SyncEngineEvents, RelayedEvent> & { disabled: [] };

type Surroundings = NonNullable<ConstructorParameters<typeof SyncEngine>[1]>;

export const SYNC_IS_OFF = '同步服务未启用';
const FIRST_SYNC_DELAY_MS = 1000;
/** A test that fails takes a minute and a half. */
const SILENCE_LIMIT_MS = 4000;
const SERVER_IS_SILENT = '服务器还没有响应，请检查网络；联系上之后会继续同步';

/** The way to the WebDAV synchronisation for everybody else: it keeps the account, and decides when a pass may run. */
export class V3SyncService extends EventEmitter<SyncServiceEvents> {
  isEnabled = false;
  private readonly state: SyncState;
  private readonly store: ConfigStore;
  private readonly timer: AutoSyncTimer;
  private readonly userDataPath: string;
  private syncIPCHandler?: ConflictPrompter;
  /** Only for an account that has passed its test. */
  private connection?: { readonly engine: SyncEngine; readonly images: ImageTransfer };
  /** Still asking its server. */
  private candidate?: SyncEngine;
  /** From before the windows are asked to save until the pass is over. */
  private runningPass?: Promise<SyncResult>;
  /** No pass starts while a backup is being restored. */
  private holds = 0;
  /** No pass starts while one is under way. */
  private accountChanges = 0;
  /** Counts what makes the outcome of a running connection test void. */
  private decisions = 0;
  /** Of an account. */
  private firstSync?: NodeJS.Timeout;
  /** Of a start. */
  private readonly missedSync = new FirstPass(async () => {
    if (!this.config.enabled || !this.config.autoSync) return false;
    await this.tick();
    // A wrong password doesn't get better, and some servers lock an account.
    return this.isCutOff && this.state.describe().lastErrorCategory === 'network';
  });

  constructor(private readonly surroundings: Surroundings = {}) {
    super();
    const { now = Date.now, userDataPath = getUserDataPath() } = surroundings;
    this.userDataPath = userDataPath;
    this.state = new SyncState(now);
    this.store = new ConfigStore(userDataPath, this.state);
    this.timer = new AutoSyncTimer(() => this.tick(), now);
  }

  get config(): SyncServiceConfig {
    return this.store.config;
  }

  /** The server could not be reached at the start, or not yet. */
  private get isCutOff(): boolean {
    return this.config.enabled && !this.connection;
  }

  get isSyncing(): boolean {
    return this.state.isSyncing;
  }

  setSyncIPCHandler(prompter: ConflictPrompter): void {
    this.syncIPCHandler = prompter;
  }

  /** Switches on what the user has left on. Never fails: the status tells. */
  async initialize(): Promise<this> {
    try {
      if (this.config.enabled) await this.enable();
    } catch (error) {
      console.error('[V3SyncService] 初始化失败:', error);
      // A computer often starts before its network does.
      this.restartTimer();
    }
    return this;
  }

  /** At a start. */
  catchUp(): void {
    this.missedSync.start();
  }

  /**
   * At the end of the program: sends what the other computers don't have yet. Whatever still runs when the time is over, or
   * when somebody waits for the end, is cut off, and the next pass goes on from there.
   */
  async finish(awaited: AbortSignal): Promise<void> {
    const { engine } = this.connection ?? {};
    if (!engine) return;
    if (this.config.autoSync && !awaited.aborted) await this.sendInTime(engine, awaited);
    engine.abandon();
  }

  getStatus(): SyncServiceStatus {
    const config = this.store.describe();
    return {
      serviceName: 'Zezar-v3',
      displayName: 'Zezar V3 原子化同步',
      accountConfigured: config.username !== '' && config.hasSavedPassword,
      // The user's switch, also while the server can't be reached.
      enabled: this.config.enabled,
      ...this.state.describe(),
      waitingUntil: (this.candidate ?? this.connection?.engine)?.client.waitingUntil ?? 0,
      nextAutoSyncTime: this.timer.nextAt,
      config,
    };
  }

  /** For the code that connects a phone, and nobody else. */
  getConnectionSecrets(): SyncAccount | null {
    const account = readAccount(this.config);
    return account.username && account.password ? account : null;
  }

  async testConnection(input?: ConfigInput): Promise<boolean> {
    const candidate = buildConfigCandidate(this.config, input ?? {});
    const given = input?.password ? '使用传入的密码' : '传入的密码为空';
    console.log('[V3SyncService] 测试连接:', input && 'password' in input ? given : '使用已保存的密码');
    return this.createSyncEngine(candidate).testConnection({ isUrgent: true });
  }

  /** Without a test. Another user, server or folder has no pass until `enable`. */
  saveConnectionConfig(input: ConfigInput = {}): SyncServiceStatus {
    this.refuseWhileBusy('请等待当前同步完成后再修改连接');
    const candidate = buildConfigCandidate(this.config, input);
    validateConnectionConfig(candidate);
    this.decisions += 1;
    if (isOtherIdentity(this.config, candidate)) {
      this.dropEngine();
      this.store.forgetRemoteFolder();
    }
    this.store.save({ ...candidate, enabled: this.config.enabled });
    if (!this.isEnabled) this.state.settle('disabled');
    return this.getStatus();
  }

  setCredentials(
    username: string,
    password: string,
    baseUrl = DEFAULT_CONFIG.baseUrl,
    rootPath?: string,
  ): void {
    this.saveConnectionConfig({ username, password, baseUrl, rootPath });
  }

  /** Tests an account, saves it and switches on with it. Only an account that works reaches the disk. */
  switchAccount(input: ConfigInput): Promise<void> {
    return this.withoutPasses(async () => {
      expectWebDav(await this.testConnection(input));
      this.saveConnectionConfig(input);
      await this.enable();
    });
  }

  /** Also applies a changed connection. Nothing in force changes before the test has passed. */
  async enable(): Promise<void> {
    this.refuseWhileBusy('请等待当前同步完成');
    // Without an engine there is no pass to hold back, and a server that never answers must not block its successor.
    await (this.connection ? this.withoutPasses(() => this.connect()) : this.connect());
  }

  disable(): void {
    this.refuseWhileBusy('请等待当前同步完成后再关闭同步');
    this.switchOff();
    this.store.save({ enabled: false });
    this.emit('disabled');
  }

  clearAll(): void {
    this.refuseWhileBusy('请等待当前同步完成后再清除配置');
    this.switchOff();
    this.store.clear();
    console.log('[V3SyncService] 所有配置和缓存已清除');
  }

  async sync(): Promise<SyncResult> {
    if (this.isCutOff) {
      await this.enable();
      // Of several who have waited for the server, the first has begun it for all.
      if (this.runningPass) return this.runningPass;
    }
    const engine = this.requireIdleEngine();
    try {
      return await this.behindSaveBarrier(() => engine.performSync());
    } catch (error) {
      this.reportFailure(error);
      throw error;
    }
  }

  async forceFullSync(): Promise<SyncResult> {
    if (this.isCutOff) await this.enable();
    const engine = this.requireIdleEngine();
    return this.behindSaveBarrier(() => engine.forceFullSync());
  }

  toggleAutoSync(isOn: boolean): void {
    this.store.save({ autoSync: isOn === true });
    this.restartTimer();
  }

  setAutoSyncInterval(minutes: number): void {
    this.store.save({ autoSyncInterval: minutes * 60_000 });
    this.restartTimer();
  }

  /** No pass starts by itself any more. */
  stopAutoSync(): void {
    this.dropFirstPasses();
    this.timer.stop();
  }

  /** Ends a pass that waits for a server that counts requests, which can take hours. The next one goes on from there. */
  async stopWaiting(): Promise<void> {
    const client = this.connection?.engine.client;
    if (!client?.waitingUntil) return;
    client.stopWaiting();
    await Promise.allSettled([this.runningPass]);
  }

  /**
   * For a restore: lets no pass start until the answered function is called. Before that it sends what only this computer has,
   * as a restored backup gets back from the server what was made since. Nothing of it is stored.
   */
  async hold(): Promise<() => void> {
    // Or what was typed last would be in no version of its note.
    await saveTyped().catch((error) => console.warn('恢复前未能保存输入的文字:', error));
    const { engine } = this.connection ?? {};
    engine?.client.stopWaiting();
    if (engine && this.holds === 0) await this.sendInTime(engine);
    this.holds += 1;
    engine?.client.stopWaiting();
    await Promise.allSettled([this.runningPass]);
    return () => {
      this.holds -= 1;
    };
  }

  isCategoryEnabled(category: SyncCategory): boolean {
    return this.config.syncCategories.includes(category);
  }

  /** By the user's switch, also while the server can't be reached. */
  carries(category: SyncCategory): boolean {
    return this.config.enabled && this.isCategoryEnabled(category);
  }

  enableCategory(category: SyncCategory): void {
    this.setCategory(category, true);
  }

  disableCategory(category: SyncCategory): void {
    this.setCategory(category, false);
  }

  async exportData() {
    const { storage } = this.requireConnection().engine;
    return {
      notes: [...storage.getAllNotes(false).values()],
      todos: [...storage.getAllTodos(false).values()],
      settings: storage.getAllSettings(),
      exportTime: Date.now(),
    };
  }

  async uploadImage(localPath: string, relativePath: string): Promise<void> {
    await this.requireConnection().images.uploadImage(localPath, relativePath);
  }

  async downloadImage(relativePath: string, localPath: string): Promise<void> {
    await this.requireConnection().images.downloadImage(relativePath, localPath);
  }

  getUnusedImagesStats(retentionDays?: number) {
    return getUnusedImagesStats(this.createImageCleanup(), retentionDays);
  }

  cleanupUnusedImages(retentionDays?: number) {
    const findServer = async () => {
      if (!this.config.enabled) return undefined;
      // What another computer has written since the last pass may show them.
      await Promise.allSettled([this.runningPass]);
      const { success } = await this.sync();
      if (!success) throw new Error('同步还有错误，没有删除图片。请先让同步顺利完成');
      return this.connection?.engine;
    };
    return cleanupUnusedImages(this.createImageCleanup(), findServer, retentionDays);
  }

  private async sendInTime(engine: SyncEngine, awaited = new AbortController().signal): Promise<void> {
    await giveTime(this.sendLast(engine, awaited), awaited);
  }

  private async sendLast(engine: SyncEngine, awaited: AbortSignal): Promise<void> {
    try {
      await Promise.allSettled([this.runningPass]);
      if ((await engine.hasUnsent()) && !awaited.aborted) await this.sync();
    } catch (error) {
      if (!awaited.aborted) console.error('[V3SyncService] 最后一次同步失败:', error);
    }
  }

  private createImageCleanup(): ImageCleanupService {
    return new ImageCleanupService(this.surroundings.manager, path.join(this.userDataPath, 'images'));
  }

  private createSyncEngine(config: SyncServiceConfig): SyncEngine {
    validateConnectionConfig(config);
    const { enableDebugLog, syncCategories } = config;
    const settings = { enableDebugLog, syncCategories, syncIPCHandler: this.syncIPCHandler };
    return new SyncEngine({ ...readAccount(config), ...settings }, { saveTyped, ...this.surroundings });
  }

  /** What the user decides while the server is being asked holds. */
  private async connect(): Promise<void> {
    const { decisions } = this;
    const silence = setTimeout(() => {
      if (decisions === this.decisions && this.isCutOff) this.reportFailure(new Error(SERVER_IS_SILENT));
    }, SILENCE_LIMIT_MS);
    try {
      const engine = this.createSyncEngine(this.config);
      this.candidate = engine;
      expectWebDav(await engine.testConnection());
      if (decisions === this.decisions) return this.takeOver(engine);
    } catch (error) {
      if (decisions === this.decisions) this.state.fail(error, this.config.enabled ? 'error' : 'disabled');
      throw error;
    } finally {
      clearTimeout(silence);
      this.candidate = undefined;
    }
    if (!this.connection) throw new Error(SYNC_IS_OFF);
  }

  private takeOver(engine: SyncEngine): void {
    this.store.save({ enabled: true });
    this.decisions += 1;
    this.dropEngine();
    engine.config.syncCategories = [...this.config.syncCategories];
    this.bindEngineEvents(engine);
    this.connection = { engine, images: new ImageTransfer(readAccount(this.config)) };
    this.isEnabled = true;
    this.state.settle('idle');
    this.restartTimer();
    if (this.state.lastSyncTime > 0) return;

    console.log('[V3SyncService] 首次启用，立即执行初始同步');
    const start = () => this.sync().catch((error) => console.error('[V3SyncService] 初始同步失败:', error));
    this.firstSync = setTimeout(start, FIRST_SYNC_DELAY_MS);
  }

  private bindEngineEvents(engine: SyncEngine): void {
    engine.lastSyncTime = this.state.lastSyncTime;
    engine.on('syncStart', () => {
      this.state.begin();
      this.emit('syncStart');
    });
    engine.on('syncProgress', (progress) => this.emit('syncProgress', progress));
    engine.on('localDataChanged', (change) => this.emit('localDataChanged', change));
    engine.on('syncComplete', (result) => {
      this.state.complete(result);
      this.timer.refreshNextAt();
      this.store.save();
      this.emit('syncComplete', result);
    });
    engine.on('syncError', (error) => this.reportFailure(error));
  }

  private reportFailure(error: unknown): void {
    this.state.fail(error);
    this.emit('syncError', error);
  }

  private switchOff(): void {
    this.decisions += 1;
    this.isEnabled = false;
    this.state.settle('disabled');
    this.dropEngine();
    this.stopAutoSync();
  }

  private dropEngine(): void {
    clearTimeout(this.firstSync);
    this.connection?.engine.removeAllListeners();
    this.connection = undefined;
  }

  private dropFirstPasses(): void {
    clearTimeout(this.firstSync);
    this.missedSync.cancel();
  }

  private setCategory(category: SyncCategory, isOn: boolean): void {
    if (this.isCategoryEnabled(category) === isOn) return;
    this.refuseWhileBusy(CATEGORIES_ARE_IN_USE);
    if (isOn) noteSwitchedOn(this.userDataPath, category);
    const others = this.config.syncCategories.filter((other) => other !== category);
    this.store.save({ syncCategories: isOn ? [...others, category] : others });
    console.log(`[V3SyncService] ${isOn ? '已启用' : '已禁用'}类别: ${category}`);
    if (this.connection) this.connection.engine.config.syncCategories = [...this.config.syncCategories];
  }

  private restartTimer(): void {
    if (this.config.enabled && this.config.autoSync) this.timer.start(readPeriod(this.config));
    else this.timer.stop();
  }

  private async tick(): Promise<void> {
    if (this.runningPass || this.accountChanges > 0 || this.holds > 0) return;
    await this.sync().catch((error) => console.error('[V3SyncService] 自动同步失败:', error));
  }

  private async behindSaveBarrier(pass: () => Promise<SyncResult>): Promise<SyncResult> {
    this.dropFirstPasses();
    try {
      const { manager = getDatabaseManager() } = this.surroundings;
      this.runningPass = saveTyped().then(() => manager.whenWritable(pass));
      return await this.runningPass;
    } finally {
      this.runningPass = undefined;
    }
  }

  private async withoutPasses(change: () => Promise<void>): Promise<void> {
    this.accountChanges += 1;
    try {
      await change();
    } finally {
      this.accountChanges -= 1;
    }
  }

  private requireConnection() {
    if (!this.connection) throw new Error(SYNC_IS_OFF);
    return this.connection;
  }

  private requireIdleEngine(): SyncEngine {
    const { engine } = this.requireConnection();
    this.refuseWhileBusy('同步已在进行中');
    if (this.accountChanges > 0) throw new Error('正在切换同步连接，请稍后重试');
    if (this.holds > 0) throw new Error('正在恢复备份，请稍后重试');
    return engine;
  }

  private refuseWhileBusy(message: string): void {
    if (this.runningPass) throw new Error(message);
  }
}

export function saveTyped(): Promise<void> {
  return saveAllWindows(getShell().windows.getAll(), { reason: 'sync' });
}

/** An ordinary web server answers too, but not with a listing. */
function expectWebDav(isWebDav: boolean): void {
  if (!isWebDav) throw new Error('WebDAV 连接测试失败: 该地址不是 WebDAV 服务');
}

let instance: V3SyncService | undefined;

export function getInstance(): V3SyncService {
  instance ??= new V3SyncService();
  return instance;
}
