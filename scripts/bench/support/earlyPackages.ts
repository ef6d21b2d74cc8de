import { readFileSync } from 'node:fs';
import { findFreePort } from '../../../tests/support/freePort';
import { findWindowPage, runProgram } from '../../../tests/support/program';
import { waitFor } from '../../../tests/support/waitFor';
import { findPackages, PACKAGES_BY_FILE } from '../../build/packagesByFile.mjs';
import { inProject } from '../../paths.mjs';
import { clearScreen, waitForWindow } from './timeWindow';

/** Starts the program, and answers the packages that were loaded before its first window. */
export async function listEarlyPackages(userDataFolder: string): Promise<Record<'core' | 'page', string[]>> {
  const port = await findFreePort();
  await clearScreen();
  // Node.js then names each module that one of its threads imports.
  const env = { NODE_DEBUG: 'esm' };
  const program = runProgram({ userDataFolder, env, args: [`--remote-debugging-port=${port}`] });
  const output = await waitForWindow().then(program.output);

  const page = await findWindowPage(port);
  const files = await waitFor('the first picture', () => page.evaluate(listFilesBeforePicture));
  await program.stop();

  const packagesOf: Record<string, string[]> = JSON.parse(
    readFileSync(inProject('dist', PACKAGES_BY_FILE), 'utf8'),
  );
  return { core: findPackages(output), page: [...new Set(files.flatMap((file) => packagesOf[file] ?? []))] };
}

/** Runs in the page. What was asked for before the picture counts, whenever it came. */
function listFilesBeforePicture(): string[] | undefined {
  const [picture] = performance.getEntriesByName('first-contentful-paint');
  if (!picture) return undefined;
  const early = performance.getEntriesByType('resource').filter((file) => file.startTime < picture.startTime);
  return early.map(({ name }) => new URL(name).pathname);
}
