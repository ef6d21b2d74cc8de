import { randomBytes } from 'node:crypto';
import { type RunCommand, runCommand } from '../../../desktop/program/runCommand';
import { readKey, writeKey } from './keyText';

const SECURITY = '/usr/bin/security';
const ENTRY = ['-s', 'Zezar', '-a', 'zezar'];
const NOT_FOUND = 44;

/** The program's key from the user's keychain, made at the first call. */
export async function getKeychainKey(run: RunCommand = runCommand): Promise<Uint8Array> {
  const known = await findKey(run);
  if (known) return known;

  // Typed into the tool: other programs can read a command line. It leaves an entry that exists as it is.
  const command = ['add-generic-password', ...ENTRY, '-w', writeKey(randomBytes(32))].join(' ');
  await run(SECURITY, ['-i'], { input: `${command}\n` });
  const created = await findKey(run);
  if (!created) throw new Error('The keychain did not keep the key');
  return created;
}

async function findKey(run: RunCommand): Promise<Uint8Array | undefined> {
  const { exitCode, output } = await run(SECURITY, ['find-generic-password', ...ENTRY, '-w']);
  if (exitCode === NOT_FOUND) return undefined;
  if (exitCode !== 0) throw new Error(`The keychain refuses the key (${exitCode})`);
  return readKey(output.trim());
}
