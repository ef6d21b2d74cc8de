import { readdirSync, readFileSync } from 'node:fs';
import { waitFor } from './waitFor';

/** The process of the program that runs in a test's own folder. One that has restarted itself is no child of the test. */
export function findProgramIn(userDataFolder: string): number | undefined {
  const found = readdirSync('/proc').find((id) =>
    readArguments(id).includes(`--user-data-dir=${userDataFolder}`),
  );
  return found === undefined ? undefined : Number(found);
}

export async function endProgramIn(userDataFolder: string): Promise<void> {
  const processId = findProgramIn(userDataFolder);
  if (processId === undefined) return;
  process.kill(processId, 'SIGTERM');
  const hasEnded = () => findProgramIn(userDataFolder) === undefined || undefined;
  await waitFor('the end of the program', hasEnded, 10_000).catch(() => process.kill(processId, 'SIGKILL'));
}

function readArguments(processId: string): readonly string[] {
  try {
    return readFileSync(`/proc/${processId}/cmdline`, 'utf8').split('\0');
  } catch {
    return []; // It has ended, or is no process.
  }
}
