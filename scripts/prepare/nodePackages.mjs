import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { inProject, projectFolder } from '../paths.mjs';
import { giveUp } from './giveUp.mjs';

const lockFile = inProject('package-lock.json');
/** npm's own record of what it has installed. */
const installedFile = inProject('node_modules', '.package-lock.json');
const stampFile = inProject('node_modules', '.zezar-stamp');

/** Native packages are built for one system and one generation of Node.js. */
const runtime = `${process.platform}-${process.arch}-${process.versions.modules}`;

/** Installs the packages that package-lock.json names, unless they are there already. */
export function installNodePackages() {
  const lock = readFileSync(lockFile, 'utf8');
  const stamp = `${runtime} ${createHash('sha256').update(lock).digest('hex')}`;
  const lastStamp = existsSync(stampFile) ? readFileSync(stampFile, 'utf8') : undefined;
  if (lastStamp === stamp) return;

  const isOtherRuntime = lastStamp !== undefined && !lastStamp.startsWith(`${runtime} `);
  if (isOtherRuntime || !wasInstalledByHand(lock)) runNpmCi();
  writeFileSync(stampFile, stamp);
}

/**
 * Whether somebody has called npm since the last stamp, so that everything is in place. Packages for other systems
 * are optional and missing by right.
 *
 * @param {string} lock
 */
function wasInstalledByHand(lock) {
  if (!existsSync(installedFile)) return false;
  const installed = readPackages(readFileSync(installedFile, 'utf8'));
  return Object.entries(readPackages(lock)).every(([place, wanted]) => {
    if (place === '') return true; // the project itself
    const found = installed[place];
    return found ? found.integrity === wanted.integrity : wanted.optional === true;
  });
}

/**
 * @param {string} lock
 * @returns {Record<string, { integrity?: string, optional?: boolean }>}
 */
function readPackages(lock) {
  return JSON.parse(lock).packages;
}

function runNpmCi() {
  console.log('Installing the packages (once, and after each change of package-lock.json) ...');
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund'];
  // npm tells where it lies to the scripts that it runs; started so, it needs no shell on any system.
  const npm = process.env.npm_execpath;
  const { status } = npm
    ? spawnSync(process.execPath, [npm, ...args], { cwd: projectFolder, stdio: 'inherit' })
    : spawnSync('npm', args, { cwd: projectFolder, stdio: 'inherit', shell: process.platform === 'win32' });
  if (status !== 0) giveUp('The packages could not be installed; npm says above why.');
}
