import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { canRunWindowsBuilds } from './canRunWindowsBuilds.mjs';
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
  packages: [
    ...(isUbuntu() ? ['chromium-browser'] : ['chromium', 'chromium-sandbox']),
    // A system without a browser seldom has it, and notes would show empty boxes.
    'fonts-noto-color-emoji',
  ],
  isMet: () => findBrowser() !== undefined,
};

/** @type {Need[]} */
const testTools = [
  { reason: 'a display without a screen', packages: ['xvfb'], isMet: () => isOnPath('Xvfb') },
  { reason: 'a window manager for it', packages: ['openbox'], isMet: () => isOnPath('openbox') },
  { reason: 'that of Xfce', packages: ['xfwm4'], isMet: () => isOnPath('xfwm4') },
  { reason: 'plays the user', packages: ['xdotool'], isMet: () => isOnPath('xdotool') },
  { reason: 'plugs in another screen', packages: ['x11-xserver-utils'], isMet: () => isOnPath('xrandr') },
  { reason: 'tells what the windows are like', packages: ['x11-utils'], isMet: () => isOnPath('xprop') },
  { reason: 'changes the keyboard layout', packages: ['x11-xkb-utils'], isMet: () => isOnPath('setxkbmap') },
  { reason: 'finds and ends processes', packages: ['procps'], isMet: () => isOnPath('pgrep') },
  {
    reason: 'carries notifications and the tray icon',
    packages: ['dbus'],
    isMet: () => isOnPath('dbus-daemon'),
  },
  { reason: 'shows the file dialogs', packages: ['zenity'], isMet: () => isOnPath('zenity') },
  // The packages "apache2" and "radicale" would also start their servers as services of the system.
  { reason: 'a WebDAV server', packages: ['apache2-bin'], isMet: () => existsSync('/usr/sbin/apache2') },
  { reason: 'another one, with other habits', packages: ['rclone'], isMet: () => isOnPath('rclone') },
  {
    reason: 'a calendar server',
    packages: ['python3-radicale'],
    isMet: () => spawnSync('/usr/bin/python3', ['-c', 'import radicale']).status === 0,
  },
  { reason: 'another one, with other habits', packages: ['xandikos'], isMet: () => isOnPath('xandikos') },
  {
    reason: 'a web server for widgets',
    packages: ['nginx-light'],
    isMet: () => existsSync('/usr/sbin/nginx'),
  },
  {
    reason: 'real pages to clip',
    packages: ['debian-reference-zh-cn'],
    isMet: () => existsSync('/usr/share/debian-reference/ch01.zh-cn.html'),
  },
  { reason: 'makes its certificate', packages: ['openssl'], isMet: () => isOnPath('openssl') },
  { reason: 'converts recordings', packages: ['ffmpeg'], isMet: () => isOnPath('ffmpeg') },
  { reason: 'speaks them', packages: ['espeak-ng'], isMet: () => isOnPath('espeak-ng') },
  {
    reason: 'Chinese letters',
    packages: ['fontconfig', 'fonts-droid-fallback'],
    isMet: () => isOnPath('fc-list') && spawnSync('fc-list', [':lang=zh']).stdout.length > 0,
  },
];

/** @type {Need} */
const wine = {
  reason: 'runs the Windows builds',
  packages: ['wine', 'wine64'],
  isMet: () => isOnPath('wine'),
};

/** @type {Need[]} */
const compilers = ['python3', 'make', 'g++'].map((name) => ({
  reason: 'compiles packages that nobody offers ready-made',
  packages: [name],
  isMet: () => isOnPath(name),
}));

export function installBrowser() {
  checkNamedBrowser();
  const plea = 'Zezar shows its windows with Chromium, Google Chrome or Microsoft Edge; please install one';
  install([browser], plea);
}

/** The browser and what the tests need besides. Those with windows run on Linux only. */
export function installTestTools() {
  checkNamedBrowser();
  const needs = process.platform === 'linux' ? [browser, ...testTools] : [browser];
  if (canRunWindowsBuilds) needs.push(wine);
  install(needs, 'The tests need some programs of the system; please install them');
}

/** @type {Partial<Record<NodeJS.Platform, string>>} */
const compilersElsewhere = {
  win32: "Visual Studio's build tools and Python",
  darwin: "Xcode's command line tools",
};

/** Answers whether any was missing. */
export function installCompilers() {
  const tools = compilersElsewhere[process.platform];
  if (tools) {
    giveUp(
      `If npm says above that it wanted to compile something, use Node.js 22 or newer and let npm reach github.com, or else install ${tools}.`,
    );
  }
  return install(
    compilers,
    'If npm says above that it wanted to compile something, please install the tools',
  );
}

function checkNamedBrowser() {
  const name = process.env.ZEZAR_BROWSER;
  if (name && !browser.isMet()) giveUp(`ZEZAR_BROWSER names "${name}", and there is no such program.`);
}

/**
 * Answers whether anything was missing.
 *
 * @param {Need[]} needs
 * @param {string} plea to those who have to do it themselves
 */
function install(needs, plea) {
  const missing = needs.filter((need) => !need.isMet());
  if (missing.length === 0) return false;

  const packages = missing.flatMap((need) => need.packages);
  if (!isOnPath('apt-get')) giveUp(`${plea} (Debian calls them ${packages.join(', ')}).`);
  if (process.getuid?.() !== 0) {
    // With package lists of some months ago, apt-get would bring a browser of that time.
    giveUp(`${plea}: sudo apt-get update && sudo apt-get install ${packages.join(' ')}`);
  }

  console.log(`Installing ${packages.join(', ')} ...`);
  aptGet('update');
  aptGet('install', '--yes', '--no-install-recommends', ...packages);
  if (!missing.every((need) => need.isMet())) giveUp(`${plea}: apt-get could not provide everything.`);
  return true;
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

/** @param {string} program */
function isOnPath(program) {
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  return folders.some((folder) => existsSync(path.join(folder, program)));
}
