import { closeSync, existsSync, openSync, readSync } from 'node:fs';
import path from 'node:path';

/**
 * @typedef {object} Surroundings
 * @property {Readonly<Record<string, string | undefined>>} env
 * @property {string} platform
 * @property {(file: string) => boolean} exists
 * @property {(file: string) => string} readStart
 */

/** Names under which the browsers that can show the program are started. */
const names = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
  'microsoft-edge-stable',
  'msedge',
];

const macPrograms = [
  'Google Chrome.app/Contents/MacOS/Google Chrome',
  'Chromium.app/Contents/MacOS/Chromium',
  'Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
];

const windowsPrograms = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Chromium\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
];

const linuxPrograms = ['/opt/google/chrome/chrome', '/opt/microsoft/msedge/msedge', '/snap/bin/chromium'];

/** What the `snap` packages of Ubuntu are started by. */
const confinedPlace = /\/snap\/bin\//;

/**
 * The browser that shows the pages: the one that ZEZAR_BROWSER names (a path, or a name on the PATH), otherwise the
 * first that is installed. Plain JavaScript, because the start script asks before any package is there.
 *
 * @param {Partial<Surroundings>} [surroundings]
 * @returns {string | undefined} its path; nothing when there is none, or not the one that was named
 */
export function findBrowser({
  env = process.env,
  platform = process.platform,
  exists = existsSync,
  readStart = readFirstBytes,
} = {}) {
  const { join, delimiter, isAbsolute } = platform === 'win32' ? path.win32 : path.posix;
  const folders = (env.PATH ?? env.Path ?? '').split(delimiter).filter(isAbsolute);

  /** @param {string} name */
  const onPath = (name) => {
    const fileNames = platform === 'win32' && !/\.exe$/i.test(name) ? [`${name}.exe`] : [name];
    return folders.flatMap((folder) => fileNames.map((fileName) => join(folder, fileName)));
  };

  const wanted = env.ZEZAR_BROWSER?.trim();
  if (wanted) return (/[\\/]/.test(wanted) ? [wanted] : onPath(wanted)).find(exists);
  const installed = [...names.flatMap(onPath), ...usualPlaces(env, platform, join)].filter(exists);
  return installed.find((program) => !isConfined(program, readStart)) ?? installed[0];
}

/**
 * Whether the browser may write only into a folder of its own. Ubuntu also starts such a one by a script with an
 * ordinary name.
 *
 * @param {string} program
 */
export function isConfined(program, readStart = readFirstBytes) {
  if (confinedPlace.test(program)) return true;
  const start = readStart(program);
  return start.startsWith('#!') && confinedPlace.test(start);
}

/**
 * The whole of a small script. Other browsers are files of hundreds of megabytes.
 *
 * @param {string} file
 */
function readFirstBytes(file) {
  let opened;
  try {
    opened = openSync(file, 'r');
    const bytes = Buffer.alloc(4096);
    return bytes.toString('latin1', 0, readSync(opened, bytes));
  } catch {
    return ''; // who may start it may not always read it
  } finally {
    if (opened !== undefined) closeSync(opened);
  }
}

/**
 * @param {Surroundings['env']} env
 * @param {string} platform
 * @param {(...parts: string[]) => string} join
 */
function usualPlaces(env, platform, join) {
  if (platform === 'darwin') {
    return inFolders(['/Applications', env.HOME && join(env.HOME, 'Applications')], macPrograms);
  }
  if (platform === 'win32') {
    return inFolders([env.ProgramFiles, env['ProgramFiles(x86)'], env.LOCALAPPDATA], windowsPrograms);
  }
  return linuxPrograms;

  /**
   * @param {(string | undefined)[]} folders
   * @param {string[]} programs
   */
  function inFolders(folders, programs) {
    return programs.flatMap((program) =>
      folders.flatMap((folder) => (folder ? [join(folder, program)] : [])),
    );
  }
}
