/*
 * Works out folder paths from the platform, environment and command line it was given, afresh at
 * each request. Application data usually lies below the home folder, and user data below
 * application data unless a switch names another place. Asking `getPath` for user data or logs
 * also creates the user-data folder, while the `userData` getter touches nothing on disk.
 */
import { mkdirSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { PathName } from '../../types/program';
import { readSwitch } from './commandLine';
import { findUserDirectory } from './userDirectories';

/** What a process was given by the system that started it. */
interface Surroundings {
  readonly platform: NodeJS.Platform;
  readonly env: NodeJS.ProcessEnv;
  readonly argv: readonly string[];
}

/** Knows where this system keeps what. */
export class SystemFolders {
  constructor(private readonly surroundings: Surroundings) {}

  getPath(name: PathName): string {
    switch (name) {
      case 'home':
        return this.home;
      case 'temp':
        return os.tmpdir();
      case 'appData':
        return this.appData;
      case 'userData':
        return this.prepareUserData();
      case 'logs':
        // The parent is made here, but `logs` itself is not.
        return path.join(this.prepareUserData(), 'logs');
      case 'desktop':
      case 'documents':
      case 'downloads':
      case 'pictures':
        return this.findUserFolder(name);
      default:
        // Pages ask by name, too.
        throw new Error(`Unknown folder: ${name satisfies never}`);
    }
  }

  /** Whether it is there or not. */
  get userData(): string {
    const chosen = readSwitch(this.surroundings.argv, 'user-data-dir');
    // A relative choice counts from the working folder: `--user-data-dir=data` started in `/work`
    // gives `/work/data`.
    return chosen ? path.resolve(chosen) : path.join(this.appData, 'Zezar');
  }

  private get home(): string {
    const { platform, env } = this.surroundings;
    // With `||` an empty variable counts as missing, too.
    return (platform === 'win32' ? env.USERPROFILE : env.HOME) || os.homedir();
  }

  private get appData(): string {
    const { platform, env } = this.surroundings;
    if (platform === 'win32') return env.APPDATA || path.join(this.home, 'AppData', 'Roaming');
    if (platform === 'darwin') return path.join(this.home, 'Library', 'Application Support');
    // The rule for this variable: one that is not absolute does not count.
    const configured = env.XDG_CONFIG_HOME;
    return configured && path.isAbsolute(configured) ? configured : path.join(this.home, '.config');
  }

  private prepareUserData(): string {
    const folder = this.userData;
    // `recursive` lets a folder that already exists pass without an error. The mode applies to
    // newly made folders; an existing one keeps its permissions.
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    return folder;
  }

  private findUserFolder(name: 'desktop' | 'documents' | 'downloads' | 'pictures'): string {
    if (this.surroundings.platform === 'linux') return findUserDirectory(name, this.home, this.appData);
    // `downloads` becomes `Downloads`. Windows and macOS translate such names for display, not on
    // disk.
    const englishName = `${name.charAt(0).toUpperCase()}${name.slice(1)}`;
    return path.join(this.home, englishName);
  }
}
