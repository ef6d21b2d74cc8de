import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { closeSync, constants, openSync } from 'node:fs';

/** "Nobody else may open it", as the file functions of the two systems take it. Node.js has no name for it. */
const EXCLUSIVE = { darwin: 0x20 | constants.O_NONBLOCK, win32: 0x10000000 };

/**
 * Locks a file for this process. The system itself takes the lock back when the process ends, in whatever way, and all
 * children to whom it has handed the open file. Plain JavaScript, because the start script needs it before any package
 * is there.
 *
 * @param {string} path
 * @returns {Promise<number | undefined>} the open file, whose closing gives the lock back; nothing when another process holds it
 */
export async function lockFile(path) {
  const { platform } = process;
  return platform === 'darwin' || platform === 'win32'
    ? openAlone(path, EXCLUSIVE[platform])
    : await openAndLock(path);
}

/**
 * @param {string} path
 * @param {number} exclusive
 */
function openAlone(path, exclusive) {
  try {
    return openSync(path, constants.O_RDWR | constants.O_CREAT | exclusive, 0o600);
  } catch (error) {
    const isTaken =
      error instanceof Error && 'code' in error && ['EAGAIN', 'EBUSY'].includes(String(error.code));
    if (isTaken) return undefined;
    throw error;
  }
}

/**
 * Linux locks open files only by a call that Node.js does not offer. The lock belongs to the open file, which a child
 * process shares: it takes the lock, ends, and leaves it here.
 *
 * @param {string} path
 */
async function openAndLock(path) {
  const file = openSync(path, 'a', 0o600);
  try {
    const child = spawn('flock', ['-n', '3'], { stdio: ['ignore', 'ignore', 'inherit', file] });
    const [exitCode] = await once(child, 'exit');
    if (exitCode === 0) return file;
    if (exitCode !== 1) throw new Error(`flock ended with ${exitCode}`);
  } catch (error) {
    closeSync(file);
    throw error;
  }
  closeSync(file);
  return undefined;
}
