/*
 * Derives a stable id for the computer from a number that the operating system keeps. askSystem
 * fetches a text in the way of each platform, NUMBER picks the number out, and findComputer
 * returns its SHA-256 hash in hex. A failure on the way is logged and gives undefined.
 */
import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { errorMessage } from '../../common/errorMessage';

const WINDOWS = process.env.SystemRoot ?? 'C:\\Windows';
/**
 * A full path, so that PATH does not decide which reg.exe runs.
 */
const ASK_WINDOWS = path.win32.join(WINDOWS, 'System32', 'reg.exe');
const GUID = ['query', 'HKLM\\SOFTWARE\\Microsoft\\Cryptography', '/v', 'MachineGuid'];
/**
 * One alternative with one group for each source: the machine-id file, reg.exe and ioreg. At most
 * one group is filled, which is why the caller takes the first that is not empty.
 */
const NUMBER = /^([\da-f]{32})\s*$|MachineGuid\s+REG_SZ\s+([\w-]+)|"IOPlatformUUID" = "([\w-]+)"/;

/** Tells this computer from others, whatever it is called. Nothing where the system doesn't say. */
export async function findComputer(): Promise<string | undefined> {
  try {
    // A text without a match gives undefined and no warning. Changing the prefix or the hash below
    // would give every computer a new id.
    const number = NUMBER.exec(await askSystem(process.platform))
      ?.slice(1)
      .find(Boolean);
    // Systems ask that the number itself stays on the computer.
    return number && createHash('sha256').update(`Zezar ${number}`).digest('hex');
  } catch (error) {
    console.warn('[DeviceIdManager] 无法识别这台电脑:', errorMessage(error));
    return undefined;
  }
}

async function askSystem(platform: NodeJS.Platform): Promise<string> {
  if (platform === 'win32') return run(ASK_WINDOWS, GUID);
  if (platform === 'darwin') return run('/usr/sbin/ioreg', ['-rd1', '-c', 'IOPlatformExpertDevice']);
  return readFile('/etc/machine-id', 'utf8');
}

async function run(command: string, args: readonly string[]): Promise<string> {
  // After ten seconds the command is stopped and the promise rejects, which findComputer turns
  // into undefined.
  const { stdout } = await promisify(execFile)(command, args, { timeout: 10_000, windowsHide: true });
  return stdout;
}
