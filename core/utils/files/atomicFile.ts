import { randomUUID } from 'node:crypto';
import {
  closeSync,
  createReadStream,
  fchmodSync,
  fchownSync,
  fsyncSync,
  mkdirSync,
  openSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { errorMessage } from '../../../common/errorMessage';
import { errorCode } from '../codedError';

type Content = string | Uint8Array | AsyncIterable<Uint8Array>;

/** Puts a whole new file in place of the old one, in one step: no reader and no crash ever meets half of it. */
export async function writeFileAtomic(target: string, data: Content, mode?: number): Promise<void> {
  await mkdir(path.dirname(target), { recursive: true });
  const temporary = temporaryPath(target);
  try {
    await writeFlushed(temporary, data, mode);
    await replaceFile(temporary, target);
  } finally {
    await rm(temporary, { force: true }).catch((error: unknown) => {
      console.warn('清理未完成资源临时文件失败:', errorMessage(error));
    });
  }
}

/** Where the user takes the disk away right after: a new name stays in memory for up to half a minute. */
export function flushFolderSync(folder: string): void {
  try {
    const descriptor = openSync(folder, 'r');
    try {
      fsyncSync(descriptor);
    } finally {
      closeSync(descriptor);
    }
  } catch {
    // Windows opens no folders, and some disks of a network refuse it. The file itself is there.
  }
}

/** Puts a file that is complete elsewhere in its place, also on another disk. */
export async function moveFile(from: string, target: string): Promise<void> {
  await mkdir(path.dirname(target), { recursive: true });
  try {
    await replaceFile(from, target);
  } catch (error) {
    if (errorCode(error) !== 'EXDEV') throw error;
    await writeFileAtomic(target, createReadStream(from));
    await rm(from);
  }
}

interface Owner {
  readonly uid: number;
  readonly gid: number;
}

interface AtomicWriteOptions {
  /** Whose the new file is, as far as the user may give it away: else only its group, or neither. */
  readonly owner?: Owner;
  /** Permission bits of the new file. Those of the old one are not carried over. */
  readonly mode?: number;
  /** The last check, once all data is on the disk: when it throws, the old file stays. */
  readonly beforeCommit?: () => void;
}

/** The same for small files whose callers cannot wait: everything else stands still until the disk is done. */
export function writeFileAtomicSync(
  target: string,
  data: string | Uint8Array,
  { owner, mode, beforeCommit }: AtomicWriteOptions = {},
): void {
  mkdirSync(path.dirname(target), { recursive: true });
  const temporary = temporaryPath(target);
  try {
    writeFlushedSync(temporary, data, { owner, mode });
    replaceFileSync(temporary, target, beforeCommit);
  } finally {
    try {
      rmSync(temporary, { force: true });
    } catch (error) {
      console.warn(errorMessage(error));
    }
  }
}

/** In the target's own folder, as a file can only be renamed within its disk. */
function temporaryPath(target: string): string {
  const base = path.basename(target);
  // File systems allow 255 bytes, and 42 are added. A longer name is cut, or its file could never be saved.
  const name = Buffer.byteLength(base) > 213 ? [...base].slice(0, 50).join('') : base;
  return path.join(path.dirname(target), `.${name}.${randomUUID()}.tmp`);
}

/** Between the attempts to replace a file that is in use. */
const PAUSES_MS = [10, 20, 30, 50, 80, 130, 210];

async function replaceFile(temporary: string, target: string): Promise<void> {
  for (const pause of PAUSES_MS) {
    try {
      await rename(temporary, target);
      return;
    } catch (error) {
      if (!isInUse(error)) throw error;
      await sleep(pause);
    }
  }
  await rename(temporary, target);
}

function replaceFileSync(temporary: string, target: string, beforeCommit = () => {}): void {
  for (const pause of PAUSES_MS) {
    beforeCommit();
    try {
      renameSync(temporary, target);
      return;
    } catch (error) {
      if (!isInUse(error)) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, pause);
    }
  }
  beforeCommit();
  renameSync(temporary, target);
}

/** Windows replaces no file that another program has open. Virus scanners do that with any file, for a moment. */
function isInUse(error: unknown): boolean {
  const isRefusal =
    error instanceof Error && 'code' in error && /^(EPERM|EACCES|EBUSY)$/.test(`${error.code}`);
  return isRefusal && process.platform === 'win32';
}

async function writeFlushed(file: string, data: Content, mode?: number): Promise<void> {
  const handle = await open(file, 'wx', mode);
  try {
    await writeFile(handle, data);
    await handle.sync();
  } catch (error) {
    await handle.close().catch(() => {}); // The caller learns the first failure.
    throw error;
  }
  await handle.close();
}

function writeFlushedSync(
  file: string,
  data: string | Uint8Array,
  { owner, mode }: Pick<AtomicWriteOptions, 'owner' | 'mode'>,
): void {
  const descriptor = openSync(file, 'wx', mode);
  try {
    // Before the permissions: a change of owner may take some away.
    if (owner) giveTo(owner, descriptor);
    // The process's umask may have taken bits away.
    if (mode !== undefined) fchmodSync(descriptor, mode);
    writeFileSync(descriptor, data);
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}

function giveTo({ uid, gid }: Owner, descriptor: number): void {
  const keepOwner = -1;
  for (const owner of [uid, keepOwner]) {
    try {
      fchownSync(descriptor, owner, gid);
      return;
    } catch {
      // The system refuses it. What was written counts more.
    }
  }
}
