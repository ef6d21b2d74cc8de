import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { inProject, projectFolder } from '../paths.mjs';
import { giveUp } from './giveUp.mjs';
import { isInstalled } from './isInstalled.mjs';
import { installCompilers } from './systemPackages.mjs';

const lockFile = inProject('package-lock.json');
/** What npm writes down about its last run. */
const recordFile = inProject('node_modules', '.package-lock.json');
const stampFile = inProject('node_modules', '.zezar-stamp');

/** Native packages are built for one system and one generation of Node.js. */
const runtime = `${process.platform}-${process.arch}-${process.versions.modules}`;

/** Installs the packages that package-lock.json names, unless they are there already. */
export function installNodePackages() {
  const lock = readFileSync(lockFile, 'utf8');
  const stamp = `${runtime} ${createHash('sha256').update(lock).digest('hex')}`;
  const lastStamp = existsSync(stampFile) ? readFileSync(stampFile, 'utf8') : undefined;
  if (lastStamp === stamp) return;

  // Somebody may have called npm since then, and everything is in place.
  const isOtherRuntime = lastStamp !== undefined && !lastStamp.startsWith(`${runtime} `);
  const isThere = existsSync(recordFile) && isInstalled(lock, readFileSync(recordFile, 'utf8'));
  if (isOtherRuntime || !isThere) runNpmCi();
  writeFileSync(stampFile, stamp);
}

/** What the tests under Wine run: the Windows builds of Node.js and of the native packages. */
export function installWindowsBuilds() {
  const folder = inProject('tests', 'support', 'wine');
  const record = path.join(folder, 'node_modules', '.package-lock.json');
  const lock = readFileSync(path.join(folder, 'package-lock.json'), 'utf8');
  if (existsSync(record) && isInstalled(lock, readFileSync(record, 'utf8'))) return;
  console.log('Installing the Windows builds for the tests under Wine ...');
  // npm would compile and run for this system.
  if (callNpm(folder, ['--os=win32', '--cpu=x64', '--ignore-scripts', '--force'])) return;
  giveUp('The Windows builds could not be installed; npm says above why.');
}

function runNpmCi() {
  console.log('Installing the packages (once, and after each change of package-lock.json) ...');
  // When a package cannot be fetched ready-made, npm compiles it, and fails where nothing can compile.
  if (callNpm() || (installCompilers() && callNpm())) return;
  giveUp('The packages could not be installed; npm says above why.');
}

/** @param {string[]} wishes */
function callNpm(folder = projectFolder, wishes = []) {
  // Its warnings would be the first that a newcomer sees: hundreds of lines on packages that name an older React.
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error', ...wishes];
  // npm tells where it lies to the scripts that it runs; started so, it needs no shell on any system.
  const npm = process.env.npm_execpath;
  // The inference runtime's script would only fetch libraries for graphics cards; an older npm runs it all the same.
  const env = { ...ownHeaders(), ...process.env, ONNXRUNTIME_NODE_INSTALL: 'skip' };
  /** @type {import('node:child_process').SpawnSyncOptions} */
  const options = { cwd: folder, stdio: 'inherit', env };
  const { status } = npm
    ? spawnSync(process.execPath, [npm, ...args], options)
    : spawnSync('npm', args, { ...options, shell: process.platform === 'win32' });
  return status === 0;
}

/** Most installations of Node.js bring the headers to compile against, and npm would download them all the same. */
function ownHeaders() {
  const folder = path.dirname(path.dirname(process.execPath));
  return existsSync(path.join(folder, 'include', 'node', 'node.h')) ? { npm_config_nodedir: folder } : {};
}
