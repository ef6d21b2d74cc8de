import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { closeSync, existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { inProject, projectFolder } from '../paths.mjs';
import { giveUp } from './giveUp.mjs';
import { isInstalled } from './isInstalled.mjs';
import { installCompilers } from './systemPackages.mjs';
import { takeTurn } from './takeTurn.mjs';

const lockFile = inProject('package-lock.json');
/** What npm writes down about its last run. */
const recordFile = inProject('node_modules', '.package-lock.json');
const stampFile = inProject('node_modules', '.zezar-stamp');

/** Native packages are built for one system and one generation of Node.js. */
const runtime = `${process.platform}-${process.arch}-${process.versions.modules}`;

/** Installs the packages that package-lock.json names, unless they are there already. */
export async function installNodePackages() {
  const lock = readFileSync(lockFile, 'utf8');
  // The last word tells it from earlier stamps, which also stand on packages that don't load.
  const stamp = `${runtime} ${createHash('sha256').update(lock).digest('hex')} loads`;
  if (readStamp() === stamp) return;

  const turn = await takeTurn();
  if (readStamp() !== stamp) {
    // Somebody may have called npm since then, and everything is in place.
    const isOtherRuntime = readStamp()?.startsWith(`${runtime} `) === false;
    const isThere = existsSync(recordFile) && isInstalled(lock, readFileSync(recordFile, 'utf8'));
    if (isOtherRuntime || !isThere || !opensDatabases()) runNpmCi(turn);
    writeFileSync(stampFile, stamp);
  }
  closeSync(turn);
}

function readStamp() {
  return existsSync(stampFile) ? readFileSync(stampFile, 'utf8') : undefined;
}

/** What the tests under Wine run: the Windows builds of Node.js and of the native packages. */
export async function installWindowsBuilds() {
  const folder = inProject('tests', 'support', 'wine');
  const record = path.join(folder, 'node_modules', '.package-lock.json');
  const lock = readFileSync(path.join(folder, 'package-lock.json'), 'utf8');
  const windows = { os: 'win32', cpu: 'x64' };
  const isThere = () => existsSync(record) && isInstalled(lock, readFileSync(record, 'utf8'), windows);
  if (isThere()) return;

  const turn = await takeTurn();
  console.log('Installing the Windows builds for the tests under Wine ...');
  // npm would compile and run for this system.
  const wishes = ['--os=win32', '--cpu=x64', '--ignore-scripts', '--force'];
  const isDone = isThere() || callNpm([...install, ...wishes], turn, folder);
  closeSync(turn);
  if (isDone) return;
  giveUp('The Windows builds could not be installed; npm says above why.');
}

/** Asks for what a user's own settings may leave out, and not for what the packages don't keep to. */
const install = [
  'ci',
  '--include=dev',
  '--include=optional',
  '--install-strategy=hoisted',
  '--no-engine-strict',
  '--no-strict-peer-deps',
  '--no-audit',
  '--no-fund',
];
/**
 * One small question, whose answer is empty, so that npm shows only that it works or what is wrong. When nobody answers,
 * an installation would go on asking for a quarter of an hour.
 */
const askRegistry = ['view', 'better-sqlite3', 'nothing', '--fetch-retries=1', '--fetch-timeout=20000'];

/** @param {number} turn */
function runNpmCi(turn) {
  console.log('Installing the packages (once, and after each change of package-lock.json) ...');
  const isOnline = callNpm(askRegistry, turn);
  // What npm has kept from earlier installations may be enough.
  const wishes = isOnline ? install : [...install, '--offline'];
  // When a package cannot be fetched ready-made, npm compiles it, and fails where nothing can compile.
  const isDone = callNpm(wishes, turn) || (isOnline && installCompilers() && callNpm(wishes, turn));
  if (!isDone) {
    giveUp(
      isOnline
        ? 'The packages could not be installed; npm says above why.'
        : 'npm could not ask its registry, and says above why. Mostly it is the network, or the proxy in its settings.',
    );
  }
  if (opensDatabases()) return;

  // Many forbid npm all scripts of packages (ignore-scripts). The database's package is nothing without its own.
  const rebuild = ['rebuild', 'better-sqlite3', '--ignore-scripts=false'];
  const isRebuilt = callNpm(rebuild, turn) || (installCompilers() && callNpm(rebuild, turn));
  if (!isRebuilt || !opensDatabases()) {
    giveUp('The package "better-sqlite3" could not be built, which opens the database; npm says above why.');
  }
}

/** The one package that the program can't start without, and whose binary npm doesn't bring along. */
function opensDatabases() {
  const script = "new (require('better-sqlite3'))(':memory:')";
  const { status } = spawnSync(process.execPath, ['--input-type=commonjs', '--eval', script], {
    cwd: projectFolder,
  });
  return status === 0;
}

/**
 * @param {string[]} wishes
 * @param {number} turn npm holds it, too: after Ctrl+C it goes on behind the prompt for minutes
 */
function callNpm(wishes, turn, folder = projectFolder) {
  // Its warnings would be the first that a newcomer sees: hundreds of lines on packages that name an older React.
  const args = [...wishes, '--loglevel=error'];
  // npm tells where it lies to the scripts that it runs; started so, it needs no shell on any system.
  const npm = process.env.npm_execpath;
  // The inference runtime's script would only fetch libraries for graphics cards; an older npm runs it all the same.
  const env = { ...ownHeaders(), ...process.env, ONNXRUNTIME_NODE_INSTALL: 'skip' };
  /** @type {import('node:child_process').SpawnSyncOptions} */
  const options = { cwd: folder, stdio: ['inherit', 'inherit', 'inherit', turn], env };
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
