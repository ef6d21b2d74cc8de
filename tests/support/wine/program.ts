/*
 * Runs the built program on Wine's Node.js while its browser runs on Linux. The program spawns
 * what it takes for the browser; browserPipe.cjs runs there instead and connects to a TCP port
 * opened here, sending the flags as one line and then the debugging pipe. A connection that has
 * sent its flags gets a Linux browser joined to its socket, and when either ends, the other is
 * ended too. The port has to be open before the program starts, since its number is handed over in
 * the environment.
 */
import { spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync } from 'node:fs';
import { createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { findBrowser } from '../../../core/shell/thread/browser/findBrowser.mjs';
import { inProject } from '../../../scripts/paths.mjs';
import { endProcess } from '../childProcess';
import { cleanUpOnce, removeFolder } from '../cleanUp';
import { findFreePort, listenOnFreePort } from '../freePort';
import { findWindowPage } from '../program';
import { waitFor } from '../waitFor';
import { waitForBridge } from '../waitForBridge';
import { toWindowsPath, type WindowsProcess, type Wine, windowsNode } from './wine';

interface WindowsProgram extends WindowsProcess {
  /** The main window's page. */
  readonly page: Page;
  /** Starts the program once more with the same data. */
  startAgain(): WindowsProcess;
}

/** Starts the built program under Wine. Its windows are those of the browser of Linux, where no call of Windows finds them. */
export async function startWindowsProgram(
  wine: Wine,
  env: Readonly<Record<string, string>> = {},
): Promise<WindowsProgram> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-windows-'));
  const userDataFolder = path.join(folder, '我的 数据');
  mkdirSync(userDataFolder);
  const browserPort = await lendBrowser(path.join(folder, 'profile'));
  cleanUpOnce(() => removeFolder(folder));

  // standIns.cjs swaps a spawn of exactly this ZEZAR_BROWSER path for browserPipe.cjs, which reads
  // BROWSER_PORT. The caller's env comes last and wins.
  const surroundings = {
    BROWSER_PORT: String(browserPort),
    ZEZAR_BROWSER: toWindowsPath(windowsNode),
    ...env,
  };
  const start = (...flags: string[]) =>
    wine.startNode(
      [
        toWindowsPath(inProject('dist-core', 'main.js')),
        `--user-data-dir=${toWindowsPath(userDataFolder)}`,
        ...flags,
      ],
      surroundings,
    );
  const debuggingPort = await findFreePort();
  const program = start(`--remote-debugging-port=${debuggingPort}`);
  const find = () => findWindowPage(debuggingPort).catch(() => undefined); // it gives up early for Wine
  const page = await waitFor('the main window', find, 150_000).catch((error) => {
    throw new Error(`No main window. The program printed:\n${program.output()}`, { cause: error });
  });
  page.setDefaultTimeout(150_000);
  await waitForBridge(page);
  // startAgain passes the same data folder but no debugging port, which belongs to the first
  // start.
  return { ...program, page, startAgain: () => start() };
}

/** Answers the port where `browserPipe.cjs` finds a browser. */
async function lendBrowser(profile: string): Promise<number> {
  const server = createServer((socket) => {
    socket.on('error', () => {}); // either side may end first
    socket.once('data', (data) => startBrowser(profile, socket, data));
  });
  cleanUpOnce(async () => {
    server.close();
  });
  return listenOnFreePort(server);
}

/** The first line has the flags, and the debugging pipe follows. */
function startBrowser(profile: string, socket: Socket, data: Buffer): void {
  const end = data.indexOf('\n');
  const flags: string[] = JSON.parse(data.subarray(0, end).toString());
  const own = [`--user-data-dir=${profile}`, ...(process.getuid?.() === 0 ? ['--no-sandbox'] : [])];
  // The program's own profile flag is dropped, so that the Linux folder named in own is the one
  // that counts.
  const others = flags.filter((flag) => !flag.startsWith('--user-data-dir'));
  const browser = spawn(findBrowser() ?? '', [...own, ...others], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const stop = cleanUpOnce(() => endProcess(browser));
  socket.on('close', stop);
  browser.on('exit', () => socket.end());
  // Descriptors 3 and 4 are where --remote-debugging-pipe has the browser read and write.
  const [toBrowser, fromBrowser] = browser.stdio.slice(3);
  for (const stream of [toBrowser, fromBrowser]) stream?.on('error', () => {});
  if (!toBrowser || !('write' in toBrowser) || !fromBrowser) throw new Error('The browser has no pipe');
  // Bytes of the pipe can arrive together with the flags, and must go ahead of what socket.pipe
  // brings. With ["--a"] and a newline, end is 7 and the pipe's bytes start at 8.
  toBrowser.write(data.subarray(end + 1));
  socket.pipe(toBrowser);
  fromBrowser.pipe(socket);
}
