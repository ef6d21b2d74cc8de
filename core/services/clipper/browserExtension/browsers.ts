/*
 * Finds installed browsers by trying the usual places of each platform, and opens a browser's
 * extensions page by starting its program. The entries of the table are turned into candidate
 * paths, and the first path that exists becomes `launch`, which openExtensionsPage later needs.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';
import type { DetectedBrowser } from '../../../../common/types/plugins/ingress';

export interface InstalledBrowser extends DetectedBrowser {
  /** The program to start. */
  readonly launch: string;
}

interface KnownBrowser extends DetectedBrowser {
  readonly mac: string;
  /**
   * Relative to a program folder. Without it the browser is never found on Windows.
   */
  readonly windows?: string;
  readonly linux: readonly string[];
}

/**
 * Found browsers are listed in this order.
 */
export const BROWSERS: readonly KnownBrowser[] = [
  {
    id: 'chrome',
    name: 'Chrome',
    url: 'chrome://extensions',
    mac: 'Google Chrome.app',
    windows: 'Google\\Chrome\\Application\\chrome.exe',
    linux: ['google-chrome', 'google-chrome-stable'],
  },
  {
    id: 'edge',
    name: 'Edge',
    url: 'edge://extensions',
    mac: 'Microsoft Edge.app',
    windows: 'Microsoft\\Edge\\Application\\msedge.exe',
    linux: ['microsoft-edge', 'microsoft-edge-stable'],
  },
  {
    id: 'brave',
    name: 'Brave',
    url: 'brave://extensions',
    mac: 'Brave Browser.app',
    windows: 'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
    linux: ['brave-browser'],
  },
  {
    id: 'vivaldi',
    name: 'Vivaldi',
    url: 'vivaldi://extensions',
    mac: 'Vivaldi.app',
    windows: 'Vivaldi\\Application\\vivaldi.exe',
    linux: ['vivaldi', 'vivaldi-stable'],
  },
  { id: 'arc', name: 'Arc', url: 'arc://extensions', mac: 'Arc.app', linux: [] },
  {
    id: 'chromium',
    name: 'Chromium',
    url: 'chrome://extensions',
    mac: 'Chromium.app',
    windows: 'Chromium\\Application\\chrome.exe',
    linux: ['chromium', 'chromium-browser'],
  },
];

/**
 * On macOS an app is a folder, so existing is enough; elsewhere a folder of the same name must not
 * pass for a program.
 */
export function detectBrowsers(
  platform = process.platform,
  env = process.env,
  exists: (file: string) => boolean = platform === 'darwin' ? existsSync : isFile,
): InstalledBrowser[] {
  return BROWSERS.flatMap((browser) => {
    const launch = listPlaces(browser, platform, env).find((place) => exists(place));
    return launch ? [{ id: browser.id, name: browser.name, url: browser.url, launch }] : [];
  });
}

/** No link leads to a browser's own pages, so the address is handed over as an argument. */
export async function openExtensionsPage(
  { launch, url }: InstalledBrowser,
  platform = process.platform,
): Promise<true> {
  const options = { detached: true, stdio: 'ignore' } as const;
  const child =
    platform === 'darwin' ? spawn('open', ['-a', launch, url], options) : spawn(launch, [url], options);
  // Lets this process end while the browser goes on running.
  child.unref();
  // Resolves once the process has started, not when the page is open. If starting fails, the
  // 'error' event makes this reject, for example with ENOENT.
  await once(child, 'spawn');
  return true;
}

function listPlaces(
  { mac, windows, linux }: KnownBrowser,
  platform: string,
  env: NodeJS.ProcessEnv,
): string[] {
  if (platform === 'darwin') {
    // Apps can be installed for everybody or for one user: /Applications first, then the same
    // folder under the home directory.
    return ['/', env.HOME ?? homedir()].map((root) => path.posix.join(root, 'Applications', mac));
  }
  if (platform === 'win32') {
    const roots = [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA];
    // Variables that aren't set are skipped.
    return roots.flatMap((root) => (root && windows ? path.win32.join(root, windows) : []));
  }
  const folders = (env.PATH ?? '').split(':').filter(Boolean);
  // The name counts before the folder: the first name is tried in all of PATH before the second.
  return linux.flatMap((name) => folders.map((folder) => path.posix.join(folder, name)));
}

function isFile(file: string): boolean {
  // statSync throws for a missing path, so existence is asked first.
  return existsSync(file) && statSync(file).isFile();
}
