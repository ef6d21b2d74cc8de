import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { giveUp } from './giveUp.mjs';

/**
 * Something that npm does not install.
 *
 * @typedef {object} Need
 * @property {string} reason
 * @property {string[]} packages their names on Debian and Ubuntu
 * @property {() => boolean} isMet
 */

const isUbuntu = () =>
  existsSync('/etc/os-release') && /^ID=ubuntu$/m.test(readFileSync('/etc/os-release', 'utf8'));

/** @type {Need} */
const browser = {
  reason: 'shows the windows',
  // The sandbox helper is for ordinary users on systems that forbid them name spaces.
  packages: isUbuntu() ? ['chromium-browser'] : ['chromium', 'chromium-sandbox'],
  isMet: () => findBrowser() !== undefined,
};

/** @type {Need[]} */
const testNeeds = [
  browser,
  { reason: 'a display without a screen', packages: ['xvfb'], isMet: () => isOnPath('Xvfb') },
  { reason: 'a window manager for it', packages: ['openbox'], isMet: () => isOnPath('openbox') },
  { reason: 'plays the user', packages: ['xdotool'], isMet: () => isOnPath('xdotool') },
  { reason: 'plugs in another screen', packages: ['x11-xserver-utils'], isMet: () => isOnPath('xrandr') },
  { reason: 'tells what the windows are like', packages: ['x11-utils'], isMet: () => isOnPath('xprop') },
  {
    reason: 'carries notifications and the tray icon',
    packages: ['dbus'],
    isMet: () => isOnPath('dbus-daemon'),
  },
  { reason: 'shows the file dialogs', packages: ['zenity'], isMet: () => isOnPath('zenity') },
  {
    reason: 'Chinese letters',
    packages: ['fontconfig', 'fonts-droid-fallback'],
    isMet: () => isOnPath('fc-list') && spawnSync('fc-list', [':lang=zh']).stdout.length > 0,
  },
];

/** What the program itself needs. */
export const installBrowser = () => install([browser]);

/** What its tests need. Those with windows run on Linux only. */
export const installTestTools = () => install(process.platform === 'linux' ? testNeeds : [browser]);

/** @param {Need[]} needs */
function install(needs) {
  const missing = needs.filter((need) => !need.isMet());
  if (missing.length === 0) return;

  if (process.getuid?.() !== 0 || !isOnPath('apt-get')) giveUp(explain(missing));
  const packages = missing.flatMap((need) => need.packages);
  console.log(`Installing ${packages.join(', ')} ...`);
  aptGet('update');
  aptGet('install', '--yes', '--no-install-recommends', ...packages);

  const stillMissing = missing.filter((need) => !need.isMet());
  if (stillMissing.length > 0) giveUp(explain(stillMissing));
}

/** @param {string[]} args */
function aptGet(...args) {
  const { status } = spawnSync('apt-get', ['--quiet=2', ...args], {
    // dpkg prints a line for each file step; what went wrong stands in stderr.
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  });
  if (status !== 0) giveUp(`"apt-get ${args.join(' ')}" failed; it says above why.`);
}

/** @param {Need[]} missing */
function explain(missing) {
  if (missing.includes(browser) && process.env.ZEZAR_BROWSER) {
    return `ZEZAR_BROWSER names "${process.env.ZEZAR_BROWSER}", and there is no such program.`;
  }
  const packages = missing.flatMap((need) => need.packages).join(' ');
  const command = isOnPath('apt-get') ? `: sudo apt-get install ${packages}` : '';
  if (missing.length === 1 && missing[0] === browser) {
    return `Zezar shows its windows with Chromium, Google Chrome or Microsoft Edge, please install one of them${command}`;
  }
  return `The tests need some programs of the system, please install them${command || ` (on Debian: ${packages})`}`;
}

/** @param {string} program */
function isOnPath(program) {
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  return folders.some((folder) => existsSync(path.join(folder, program)));
}
