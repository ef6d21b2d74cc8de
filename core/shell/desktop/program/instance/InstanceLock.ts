import { closeSync, lstatSync, mkdirSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { lockFile } from './lockFile.mjs';
import { announceStart, listenForStarts, type Start } from './startMessages';

/** Saving before the end can take an instance half a minute, and a start in that time must wait for the result. */
const PATIENCE_MS = 40_000;
const RETRY_MS = 50;

/**
 * Lets one instance run for each user-data folder and tells it about every further start. Its files stand inside that
 * folder, so it holds for the same data under whatever name and environment the program was started.
 */
export class InstanceLock {
  private readonly held: (() => void)[] = [];

  /** `hear` answers false while the instance is ending: then the other start takes over after it. */
  constructor(private readonly hear: (start: Start) => boolean) {}

  /** False when another instance runs and has heard of this start. */
  async acquire(userDataFolder: string, start: Start): Promise<boolean> {
    const folder = preparePrivateFolder(path.join(userDataFolder, 'instance'));
    const end = Date.now() + PATIENCE_MS;
    while (Date.now() < end) {
      const file = await lockFile(path.join(folder, 'lock'));
      if (file !== undefined) {
        this.held.push(() => closeSync(file));
        this.held.push(await listenForStarts(folder, this.hear));
        return true;
      }
      if (await announceStart(folder, start, end - Date.now())) return false;
      await sleep(RETRY_MS); // the other one has just begun, or is about to end
    }
    return false; // it hangs, but it is there
  }

  release(): void {
    while (this.held.length > 0) this.held.pop()?.();
  }
}

/** Another user of this computer must neither hold the lock nor hear what is said. */
function preparePrivateFolder(folder: string): string {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const { uid } = lstatSync(folder);
  if (process.getuid && uid !== process.getuid()) throw new Error(`${folder} belongs to another user`);
  return folder;
}
