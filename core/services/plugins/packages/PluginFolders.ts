import { readdir } from 'node:fs/promises';
import path from 'node:path';
import type { Program } from '../../../shell';

export const STORAGE_FOLDER = 'storage';
export const STATE_FILE = 'plugins-state.json';
/** No plugin's id begins with two underscores. */
export const SWAP_FOLDER = '__swap';

/** Where plugins lie: the user's, and those that come with the program. */
export class PluginFolders {
  readonly installed: string;

  constructor(
    private readonly program: Pick<Program, 'getPath' | 'isPackaged' | 'programFolder' | 'resourcesFolder'>,
  ) {
    this.installed = path.join(program.getPath('userData'), 'plugins');
  }

  get isPackaged(): boolean {
    return this.program.isPackaged;
  }

  /** Paths in the registry start here. */
  get resources(): string {
    return this.isPackaged ? this.program.resourcesFolder : this.program.programFolder;
  }

  shipped(kind: 'examples' | 'local'): string {
    return path.join(this.resources, 'plugins', kind);
  }

  storageFile(pluginId: string): string {
    return path.join(this.installed, STORAGE_FOLDER, `${pluginId}.json`);
  }
}

/** The paths of the folders in a folder, by name. */
export async function listFolders(folder: string, except: readonly string[] = []): Promise<string[]> {
  const entries = await readdir(folder, { withFileTypes: true });
  return entries
    .filter((entry) => entry.isDirectory() && !except.includes(entry.name))
    .map((entry) => path.join(folder, entry.name))
    .sort();
}
