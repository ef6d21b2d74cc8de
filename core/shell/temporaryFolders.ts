import { lstat, mkdtemp, readdir, rm } from 'node:fs/promises';
import path from 'node:path';

/** They can hold notes. Those of earlier versions name no process. */
const NAME = /^zezar-(?:backup|cloud-backup|restore|export|stt|trial)-(?:(\d+)-)?[a-z\d]{6}$/i;
const SURELY_ABANDONED_MS = 24 * 60 * 60 * 1000;

/** Its name says which process it belongs to, so that it can go when that was killed. */
export function makeFolderOfProcess(place: string, prefix: string): Promise<string> {
  return mkdtemp(path.join(place, `${prefix}${process.pid}-`));
}

/**
 * For the start, when this process has made none yet: removes what killed ones have left. It never fails, and tries again
 * the next time.
 */
export async function removeAbandonedFolders(place: string): Promise<void> {
  for (const name of await readdir(place).catch(() => [])) {
    const [isOurs, pid] = NAME.exec(name) ?? [];
    const folder = path.join(place, name);
    if (isOurs && (await isAbandoned(folder, Number(pid)))) {
      await rm(folder, { recursive: true, force: true }).catch(() => {});
    }
  }
}

async function isAbandoned(folder: string, pid: number): Promise<boolean> {
  const status = await lstat(folder).catch(() => undefined);
  // Whoever else made it could put a link to the user's files in its place while it is removed.
  if (!status?.isDirectory() || status.uid !== (process.getuid?.() ?? status.uid)) return false;
  // In a container the program often gets the same number again.
  return pid ? pid === process.pid || !isRunning(pid) : Date.now() - status.mtimeMs > SURELY_ABANDONED_MS;
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return !(error instanceof Error && 'code' in error && error.code === 'ESRCH');
  }
}
