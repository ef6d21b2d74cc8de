import type { SystemFolders } from '../SystemFolders';
import { LinuxLoginItem } from './LinuxLoginItem';
import { MacLoginItem } from './MacLoginItem';
import { WindowsLoginItem } from './WindowsLoginItem';

/** The program's place among what the system starts when the user logs in. */
export interface LoginItem {
  isEnabled(): Promise<boolean>;
  /** `command` is the program to start, followed by its arguments. */
  enable(command: readonly string[]): Promise<void>;
  disable(): Promise<void>;
}

export function createLoginItem(platform: NodeJS.Platform, folders: SystemFolders): LoginItem {
  if (platform === 'win32') return new WindowsLoginItem();
  if (platform === 'darwin') return new MacLoginItem(folders);
  return new LinuxLoginItem(folders);
}
