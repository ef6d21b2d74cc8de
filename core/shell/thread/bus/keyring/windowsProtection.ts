import { randomBytes, randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { link, mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { type RunCommand, runCommand } from '../../../desktop/program/runCommand';

const WINDOWS = process.env.SystemRoot ?? 'C:\\Windows';
const POWERSHELL = path.win32.join(WINDOWS, 'System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe');

/**
 * The program's key, made at the first call. Windows keeps no keys for programs, but encrypts them for the user who is
 * logged in, so that they can lie in a file.
 */
export async function getProtectedKey(folder: string, run: RunCommand = runCommand): Promise<Uint8Array> {
  const file = path.join(folder, 'keyring.key');
  if (!existsSync(file)) await createKey(file, run);
  return Uint8Array.from(await convert(run, 'Unprotect', await readFile(file)));
}

async function createKey(file: string, run: RunCommand): Promise<void> {
  const wrapped = await convert(run, 'Protect', randomBytes(32));
  const draft = `${file}.${randomUUID()}`;
  await mkdir(path.dirname(file), { recursive: true });
  await writeFile(draft, wrapped);
  // Unlike a write, a link stands whole or not at all, and it fails where a quicker start has left its key.
  await link(draft, file).catch(() => {});
  await rm(draft);
}

/** Encrypts or decrypts with the user's login. The bytes go in and out as text, never on a command line. */
async function convert(run: RunCommand, method: 'Protect' | 'Unprotect', bytes: Buffer): Promise<Buffer> {
  const script = [
    `$ErrorActionPreference = 'Stop'`,
    'Add-Type -AssemblyName System.Security',
    `$bytes = [Convert]::FromBase64String((@($input) -join ''))`,
    `$answer = [Security.Cryptography.ProtectedData]::${method}($bytes, $null, 'CurrentUser')`,
    '[Convert]::ToBase64String($answer)',
  ].join('; ');
  const args = ['-NoProfile', '-NonInteractive', '-Command', script];
  const { exitCode, output } = await run(POWERSHELL, args, { input: `${bytes.toString('base64')}\n` });
  if (exitCode !== 0) throw new Error(`Windows refuses the key (${exitCode})`);
  return Buffer.from(output, 'base64');
}
