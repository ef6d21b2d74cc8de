import { spawnSync } from 'node:child_process';
import { pathToFileURL } from 'node:url';
import { core, pages } from './build/parts.mjs';
import { isStale } from './build/staleness.mjs';
import { inProject } from './paths.mjs';
import { installNodePackages } from './prepare/nodePackages.mjs';
import { installBrowser } from './prepare/systemPackages.mjs';

/**
 * Puts in place what the program needs. When nothing is missing it only looks, which takes a few milliseconds.
 *
 * @param {import('./build/parts.mjs').Part[]} parts what has to be built
 */
export async function prepareProgram(parts = [core, pages]) {
  installBrowser();
  await installNodePackages();
  if (!parts.some(isStale)) return;
  // In a process of its own: the program should not carry the build tools in its memory.
  const build = [inProject('scripts', 'build.mjs'), ...parts.map((part) => part.name)];
  const { status } = spawnSync(process.execPath, build, { stdio: 'inherit' });
  if (status !== 0) process.exit(1);
}

/**
 * Runs the built program in this process. Nothing then stands between it and the terminal: the arguments, the signals
 * and the exit code are its own.
 */
export async function becomeProgram() {
  const main = inProject('dist-core', 'main.js');
  process.argv[1] = main;
  await import(pathToFileURL(main).href);
}
