import { errorMessage } from '../../../../common/errorMessage';
import type { InstalledPlugin } from '../packages/InstalledPlugins';
import type { Announcer } from './types';

const MAX_RESTART_ATTEMPTS = 3;
const INITIAL_BACKOFF_DELAY = 1000;
const MAX_BACKOFF_DELAY = 30_000;
const RESTART_RESET_INTERVAL = 300_000;
const RESTART_PAUSE = 500;

interface RestartRecord {
  readonly count: number;
  readonly lastAttempt: number;
  readonly backoffDelay: number;
}

const FIRST: RestartRecord = { count: 0, lastAttempt: 0, backoffDelay: INITIAL_BACKOFF_DELAY };

interface Threads {
  start(plugin: InstalledPlugin): Promise<void>;
  stop(plugin: InstalledPlugin): Promise<void>;
}

/** Brings a crashed plugin back, waiting longer each time, and gives up on one that keeps crashing. */
export class Restarts {
  private readonly records = new Map<string, RestartRecord>();
  /** The record of the attempt that is under way: it goes on only while it stands here. */
  private readonly underWay = new Map<string, RestartRecord>();

  constructor(
    private readonly threads: Threads,
    private readonly announcer: Announcer,
    private readonly wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms).unref()),
  ) {}

  async attempt(plugin: InstalledPlugin, reason: string): Promise<void> {
    const { id } = plugin;
    if (!plugin.state.enabled) return;
    const last = this.records.get(id) ?? FIRST;
    const { count, backoffDelay } = Date.now() - last.lastAttempt > RESTART_RESET_INTERVAL ? FIRST : last;
    if (count >= MAX_RESTART_ATTEMPTS) return this.giveUp(plugin, reason);

    const nextDelay = Math.min(backoffDelay * 2, MAX_BACKOFF_DELAY);
    const record = { count: count + 1, lastAttempt: Date.now(), backoffDelay: nextDelay };
    this.records.set(id, record);
    this.underWay.set(id, record);
    console.log(
      `[PluginManager] 将在 ${backoffDelay}ms 后尝试重启插件 ${id} (第 ${record.count}/${MAX_RESTART_ATTEMPTS} 次)`,
    );
    await this.wait(backoffDelay);
    await this.restart(plugin, () => this.underWay.get(id) === record && plugin.state.enabled);
  }

  cancel(pluginId: string): void {
    this.underWay.delete(pluginId);
  }

  stats(pluginId: string) {
    const { count, lastAttempt, backoffDelay } = this.records.get(pluginId) ?? FIRST;
    return {
      count,
      lastAttempt: lastAttempt ? new Date(lastAttempt).toISOString() : null,
      nextBackoffDelay: backoffDelay,
    };
  }

  reset(pluginId: string): void {
    this.records.delete(pluginId);
    console.log(`[PluginManager] 已重置插件 ${pluginId} 的重启计数`);
  }

  private async restart(plugin: InstalledPlugin, isWanted: () => boolean): Promise<void> {
    try {
      if (!isWanted()) return;
      await this.threads.stop(plugin);
      await this.wait(RESTART_PAUSE);
      if (!isWanted()) return;
      await this.threads.start(plugin);
      console.log(`[PluginManager] 插件 ${plugin.id} 重启成功`);
      plugin.state.lastError = null;
      this.announcer.emit({
        type: 'restarted',
        pluginId: plugin.id,
        plugin: this.announcer.snapshot(plugin),
      });
    } catch (error) {
      console.error(`[PluginManager] 重启插件 ${plugin.id} 失败:`, error);
      plugin.state.lastError = `重启失败: ${errorMessage(error)}`;
    }
  }

  private giveUp(plugin: InstalledPlugin, reason: string): void {
    console.error(
      `[PluginManager] 插件 ${plugin.id} 已达到最大重启次数 (${MAX_RESTART_ATTEMPTS})，停止自动重启`,
    );
    const error = `插件崩溃次数过多，已停止自动重启: ${reason}`;
    plugin.state.lastError = error;
    this.announcer.emit({
      type: 'restart-failed',
      pluginId: plugin.id,
      error,
      plugin: this.announcer.snapshot(plugin),
    });
  }
}
