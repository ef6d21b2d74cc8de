/*
 * Brings a zip of the server into the user-data folder, downloaded from a release or packed from
 * the program's own files, then unpacks it and deletes the zip. `download`, `install` and
 * `uninstall` share one archive path and one target folder, so a new call first aborts the running
 * installation and waits for its end. `running` holds what is needed for that. Progress and
 * outcome are reported as events, and failures also reject the promise.
 */
import { EventEmitter } from 'node:events';
import { existsSync } from 'node:fs';
import { readFile, rm, unlink } from 'node:fs/promises';
import path from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { errorMessage } from '../../../common/errorMessage';
import type { McpInstallInfo, McpPackageInfo } from '../../../common/types/ai/mcp';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { ProxyService } from '../network/ProxyService';
import { downloadArchive } from './install/downloadArchive';
import type { McpInstallEvents } from './install/events';
import { listFiles } from './install/listFiles';
import { PACKAGE } from './install/packageLayout';
import { measureOwnPackage, packOwnPackage } from './install/packOwnPackage';
import { checkDigest, findRelease, type Release } from './install/release';
import { unpackPackage } from './install/unpackPackage';

const MAX_RETRIES = 3;

/**
 * A function, so that paths, environment and proxy are looked up when an installer is constructed,
 * not when the module loads.
 */
const defaultSurroundings = () => ({
  userDataFolder: getUserDataPath(),
  /** Where the build has put the server. */
  builtFolder: fileURLToPath(new URL('./mcp-server', import.meta.url)),
  env: process.env,
  proxy: new ProxyService(),
  retryDelayMs: 2000,
  idleLimitMs: 300_000,
});

type Surroundings = ReturnType<typeof defaultSurroundings>;

/** Installs the stand-alone MCP server in the user-data folder, from the program's own files or from a release. */
export class MCPDownloader extends EventEmitter<McpInstallEvents> {
  downloadProgress = 0;
  private readonly surroundings: Surroundings;
  private readonly folder: string;
  private readonly archive: string;
  /**
   * `ended` comes from `Promise.allSettled` and never rejects, so whoever waits for it does not
   * inherit the failure of the other installation.
   */
  private running?: { readonly abort: AbortController; readonly ended: Promise<unknown> };

  constructor(surroundings: Partial<Surroundings> = {}) {
    super();
    this.surroundings = { ...defaultSurroundings(), ...surroundings };
    this.folder = path.join(this.surroundings.userDataFolder, 'mcp-server');
    this.archive = path.join(this.surroundings.userDataFolder, 'mcp-server-temp.zip');
  }

  get isDownloading(): boolean {
    return this.running !== undefined;
  }

  isInstalled(): boolean {
    // Both must exist: a launcher without its libraries is half a package and does not count.
    return existsSync(this.getLauncherPath()) && existsSync(path.join(this.folder, PACKAGE.libraries));
  }

  getLauncherPath(): string {
    return path.join(this.folder, PACKAGE.launcher);
  }

  async getInstallInfo(): Promise<McpInstallInfo> {
    if (!this.isInstalled()) return { installed: false, version: null, size: null, path: null };
    try {
      const { version } = JSON.parse(await readFile(path.join(this.folder, PACKAGE.manifest), 'utf8'));
      const size = (await listFiles(this.folder)).reduce((sum, file) => sum + file.size, 0);
      return { installed: true, version: String(version ?? 'unknown'), size, path: this.folder };
    } catch {
      // A manifest that is missing or unreadable does not make the package uninstalled; just
      // version and size stay unknown.
      return { installed: true, version: 'unknown', size: null, path: this.folder };
    }
  }

  async getPackageInfo(): Promise<McpPackageInfo> {
    const size = await measureOwnPackage(this.surroundings.builtFolder);
    return { size, command: process.execPath, launcher: PACKAGE.launcher };
  }

  /** Takes the place of one that is under way, as soon as that has let go of the files. */
  async download(): Promise<{ readonly success: true }> {
    if (this.running) console.log('[MCPDownloader] 检测到正在下载，强制重置状态');
    const abort = new AbortController();
    // `abortRunning` reads `this.running` before its first wait, so it must be called before the
    // next line replaces that field. The other way round, this download would abort itself and
    // wait for its own end.
    const installing = this.abortRunning().then(() => this.install(abort.signal));
    this.running = { abort, ended: Promise.allSettled([installing]) };
    try {
      await installing;
      return { success: true };
    } finally {
      // A later call may have put its own entry here by now. Clearing that one would make
      // `isDownloading` false too early and leave the newer download out of reach of an abort.
      if (this.running?.abort === abort) this.running = undefined;
    }
  }

  async uninstall(): Promise<{ readonly success: true }> {
    const remove = async () => {
      // What stays after a failure must not count as installed.
      await rm(this.getLauncherPath(), { force: true });
      await rm(this.folder, { recursive: true, force: true });
    };
    await this.abortRunning();
    try {
      // A failed removal is tried once more from the start; the second failure is reported and
      // thrown.
      await remove().catch(remove);
    } catch (error) {
      this.emit('uninstall-error', error);
      throw error;
    }
    this.emit('uninstall-complete');
    return { success: true };
  }

  async cleanTempFiles(): Promise<void> {
    console.log('[MCPDownloader]', (await this.removeArchive()) ? '临时文件已清理' : '无需清理临时文件');
  }

  private async abortRunning(): Promise<void> {
    // The reason given here is the error that the caller of the aborted `download` receives,
    // because `install` rethrows it.
    this.running?.abort.abort(new Error('安装已取消'));
    await this.running?.ended;
  }

  private async install(signal: AbortSignal): Promise<void> {
    this.downloadProgress = 0;
    this.emit('download-start');
    try {
      if (await this.removeArchive()) console.log('[MCPDownloader] 清理旧的临时文件');
      // Stands inside the `try`, so that an error in the release settings also ends in
      // `install-error`.
      const release = findRelease(this.surroundings.env);
      if (release) await this.downloadWithRetries(release, signal);
      else await packOwnPackage(this.surroundings.builtFolder, this.archive, signal);
      this.emit('download-complete');
      // The digest is checked before unpacking, so a wrong archive leaves the installed folder
      // untouched. The program's own package has no digest to compare.
      if (release) await checkDigest(this.archive, release);
      this.emit('extract-start');
      await unpackPackage(this.archive, this.folder, signal);
      this.emit('extract-complete');
      this.emit('install-complete');
    } catch (cause) {
      // After an abort the steps may fail with errors of their own; the reason for the abort takes
      // their place.
      const error: unknown = signal.aborted ? signal.reason : cause;
      this.emit('install-error', error);
      console.error('[MCPDownloader] 下载失败:', error);
      throw error;
    } finally {
      // Runs after success and failure alike and before the promise settles, so the next
      // installation finds the shared path free.
      await this.removeArchive();
    }
  }

  private async downloadWithRetries({ address }: Release, signal: AbortSignal): Promise<void> {
    const { idleLimitMs, retryDelayMs } = this.surroundings;
    const onProgress = (downloaded: number, total: number) => {
      const percent = Math.round((downloaded / total) * 100);
      this.downloadProgress = percent;
      this.emit('download-progress', { percent, downloaded, total, status: 'downloading' });
    };
    // The loop has no condition because it ends by returning or throwing: failures 1 and 2 lead to
    // another attempt, failure 3 is thrown.
    for (let attempt = 1; ; attempt++) {
      try {
        // Read again for each attempt, so a proxy changed in the meantime applies to the next one.
        this.followProxy();
        // The `await` is needed: without it a rejected download would leave the method past the
        // `catch`, and nothing would be retried.
        return await downloadArchive({ address, destination: this.archive, signal, idleLimitMs, onProgress });
      } catch (cause) {
        // An abort is no failed attempt; it must leave here before a retry is announced.
        signal.throwIfAborted();
        const error = errorMessage(cause);
        if (attempt === MAX_RETRIES)
          throw new Error(`下载失败（已重试${MAX_RETRIES}次）: ${error}`, { cause });
        console.log(`[MCPDownloader] 下载失败，${attempt}/${MAX_RETRIES}次重试...`);
        this.emit('download-retry', { attempt, maxRetries: MAX_RETRIES, error });
        // The signal also ends this pause, so a cancelled installation does not sit out the delay.
        await delay(retryDelayMs, undefined, { signal });
      }
    }
  }

  private followProxy(): void {
    const { proxy } = this.surroundings;
    const config = proxy.getConfig();
    if (!config.enabled) return;
    console.log('[MCPDownloader] 使用代理下载:', `${config.protocol}://${config.host}:${config.port}`);
    proxy.applyConfig(config);
  }

  /** Whether there was one, and it is gone. */
  private removeArchive(): Promise<boolean> {
    // Any failure to delete becomes false. It must not reject, since in the `finally` of `install`
    // that would hide the real error.
    return unlink(this.archive).then(
      () => true,
      () => false,
    );
  }
}
