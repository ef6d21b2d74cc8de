import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { makeCancellable } from '../../cancellable';
import { makeFolderOfProcess } from '../../temporaryFolders';
import { END_TIMEOUT_MS } from '../../thread/browser/BrowserProcess';
import type { PathName, Program, ProgramEvents } from '../../types/program';
import { readSwitch } from './commandLine';
import { followEndSignals } from './endSignals';
import { InstanceLock } from './instance/InstanceLock';
import type { Start } from './instance/startMessages';
import { findLocale } from './locale';
import { createLoginItem, type LoginItem } from './loginItem/LoginItem';
import { SystemFolders } from './SystemFolders';

/** Nothing that hangs may keep the program. But a browser that hangs must have been killed by then, or it stays behind. */
const TEARDOWN_LIMIT_MS = END_TIMEOUT_MS + 2000;

export interface DesktopProgramOptions {
  /** Where package.json, the resources and the folder with the built parts stand. */
  readonly root: string;
  readonly isPackaged: boolean;
  readonly platform?: NodeJS.Platform;
  readonly env?: NodeJS.ProcessEnv;
  /** The whole command line, as `process.argv` has it. */
  readonly argv?: readonly string[];
  readonly exit?: (code: number) => void;
  readonly spawn?: typeof spawn;
  /** Emits the signals that ask a process to end. */
  readonly signals?: Pick<EventEmitter, 'on'>;
}

/**
 * The program as a process of this computer. What only a desktop can tell, its owner brings in: `markReady`, and
 * `emit` for closed windows, a clicked Dock icon and opened files.
 */
export class DesktopProgram extends EventEmitter<ProgramEvents> implements Program {
  readonly isPackaged: boolean;
  readonly version: string;
  readonly platform: NodeJS.Platform;
  readonly executable = process.execPath;
  readonly programFolder: string;
  readonly resourcesFolder: string;
  readonly isStorePackage: boolean;
  isQuiting = false;

  /** Runs after a quit that nobody refused, before the process ends. */
  teardown: () => Promise<void> = async () => {};
  /** Whether this instance ends for a start that can show windows. */
  givesWay: () => boolean = () => false;
  /** Windows: see `setUserModelId`. */
  userModelId: string | undefined;

  private readonly env: NodeJS.ProcessEnv;
  private readonly argv: readonly string[];
  private readonly exit: (code: number) => void;
  private readonly spawn: typeof spawn;
  private readonly folders: SystemFolders;
  private readonly loginItem: LoginItem;
  private readonly lock = new InstanceLock((start) => this.hearStart(start));

  private hasBecomeReady = false;
  private announceReady = () => {};
  private readonly ready = new Promise<void>((resolve) => {
    this.announceReady = resolve;
  });
  private isEnding = false;
  private hasFailed = false;

  constructor(options: DesktopProgramOptions) {
    super();
    this.isPackaged = options.isPackaged;
    this.platform = options.platform ?? process.platform;
    this.env = options.env ?? process.env;
    this.argv = options.argv ?? process.argv;
    this.exit = options.exit ?? process.exit;
    this.spawn = options.spawn ?? spawn;

    this.resourcesFolder = options.root;
    this.programFolder = path.join(options.root, 'dist-core');
    this.version = readVersion(options.root);
    this.isStorePackage =
      (this.platform === 'win32' && /[\\/]WindowsApps[\\/]/i.test(options.root)) ||
      (!this.isPackaged && this.env.ZEZAR_SIMULATE_STORE === '1');

    this.folders = new SystemFolders({ platform: this.platform, env: this.env, argv: this.argv });
    this.loginItem = createLoginItem(this.platform, this.folders);
    followEndSignals(
      options.signals ?? process,
      () => this.quitSoon(),
      () => this.exit(1),
    );
  }

  /** The desktop stands: windows can open. */
  markReady(): void {
    this.hasBecomeReady = true;
    this.announceReady();
  }

  whenReady(): Promise<void> {
    return this.ready;
  }

  isReady(): boolean {
    return this.hasBecomeReady;
  }

  getLocale(): string {
    return findLocale(this.platform, this.env);
  }

  getPath(name: PathName): string {
    return this.folders.getPath(name);
  }

  /** Started so that no window shows, whatever display there is. */
  get isHeadless(): boolean {
    return this.argv.includes('--headless');
  }

  /** Unlike `getPath` it doesn't try to make the folder. */
  get userDataFolder(): string {
    return this.folders.userData;
  }

  makeTemporaryFolder(prefix: string): Promise<string> {
    return makeFolderOfProcess(this.getPath('temp'), prefix);
  }

  requestSingleInstanceLock(): Promise<boolean> {
    const hasDisplay = this.platform !== 'linux' || Boolean(this.env.DISPLAY);
    const start = { args: this.argv, folder: process.cwd(), hasDisplay: hasDisplay && !this.isHeadless };
    return this.lock.acquire(this.getPath('userData'), start);
  }

  quit(): void {
    if (this.hasFailed) {
      this.exit(1);
      return;
    }
    const request = makeCancellable();
    this.emit('before-quit', request);
    if (request.defaultPrevented || this.isEnding) return;
    this.isEnding = true;
    void this.letGo().then(() => this.exit(0));
  }

  /** For somebody who waits for the end. */
  quitSoon(): void {
    this.emit('end-awaited');
    this.quit();
  }

  /** Ends a program that cannot run. While `explain` waits for the user, another start can already try anew. */
  async fail(explain: () => Promise<void>): Promise<void> {
    if (this.isEnding) return;
    this.isEnding = true;
    this.hasFailed = true;
    await this.letGo();
    await explain();
    this.exit(1);
  }

  relaunch(): void {
    const child = this.spawn(process.execPath, [...process.execArgv, ...this.argv.slice(1)], {
      detached: true,
      env: this.env,
      stdio: ['ignore', 'inherit', 'inherit'],
    });
    child.on('error', (error) => console.error('The program could not be started again:', error));
    if (child.pid === undefined) return;
    this.lock.release();
    this.exit(0);
  }

  async getLoginItem(): Promise<{ readonly openAtLogin: boolean }> {
    return { openAtLogin: await this.loginItem.isEnabled() };
  }

  async setLoginItem({ openAtLogin }: { readonly openAtLogin: boolean }): Promise<void> {
    if (openAtLogin) await this.loginItem.enable(this.getLoginCommand());
    else await this.loginItem.disable();
  }

  setUserModelId(id: string): void {
    this.userModelId = id;
  }

  showInDock(): void {
    // The Dock shows the browser that holds the windows.
  }

  private hearStart({ args, folder, hasDisplay }: Start): boolean {
    if (this.isQuiting || this.isEnding) {
      this.emit('end-awaited');
      return false;
    }
    if (hasDisplay && this.givesWay()) {
      this.quitSoon();
      return false;
    }
    this.emit('second-instance', args, folder);
    return true;
  }

  private async letGo(): Promise<void> {
    try {
      const limit = new Promise<void>((resolve) => setTimeout(resolve, TEARDOWN_LIMIT_MS));
      await Promise.race([this.teardown(), limit]);
    } catch (error) {
      console.error('The desktop did not end properly:', error);
    }
    this.lock.release();
  }

  /** The program with the same data, but without the files that it was started with. */
  private getLoginCommand(): readonly string[] {
    const script = this.argv.slice(1, 2).map((file) => path.resolve(file));
    const hasOwnData = readSwitch(this.argv, 'user-data-dir') !== undefined;
    const data = hasOwnData ? [`--user-data-dir=${this.getPath('userData')}`] : [];
    return [this.executable, ...script, ...data];
  }
}

function readVersion(root: string): string {
  const description: unknown = JSON.parse(readFileSync(path.join(root, 'package.json'), 'utf8'));
  const hasVersion = typeof description === 'object' && description !== null && 'version' in description;
  return hasVersion ? String(description.version) : '';
}
