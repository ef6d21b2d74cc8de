import { type ChildProcess, execFile, spawn, spawnSync } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { promisify } from 'node:util';
import { endProcess } from './childProcess';
import { cleanUpOnce, removeFolder } from './cleanUp';
import { isMiddleBlack, writePicture } from './screen';

const run = promisify(execFile);

interface DesktopOptions {
  readonly width?: number;
  readonly height?: number;
  /** Xfce's has habits of its own. */
  readonly windowManager?: 'openbox' | 'xfwm4';
}

/** A screen nobody sees, with a window manager, a message bus and a home folder of its own. */
export interface Desktop {
  /** What a program needs in its environment to live there. */
  readonly env: Readonly<Record<string, string>>;
  /** Whether the middle of the screen shows nothing but the black ground. */
  isEmpty(): boolean;
  /** Writes the whole screen as PNG. */
  screenshot(file: string): void;
  /** Plays the user: `xdotool('mousemove', 100, 200, 'click', 1)`. Answers what it prints. */
  xdotool(...command: (string | number)[]): Promise<string>;
  stop(): Promise<void>;
}

let current: Desktop | undefined;

/** Makes a desktop the one on which everything appears that names no other. */
export function moveTo(desktop: Desktop): void {
  current = desktop;
  Object.assign(process.env, desktop.env);
}

export function currentDesktop(): Desktop {
  if (!current) throw new Error('No desktop has been started');
  return current;
}

export async function startDesktop({
  width = 1600,
  height = 1000,
  windowManager = 'openbox',
}: DesktopOptions = {}): Promise<Desktop> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-desktop-'));
  const processes: ChildProcess[] = [];
  const stop = cleanUpOnce(async () => {
    for (const child of processes.reverse()) await endProcess(child);
    await removeFolder(folder);
  });

  const home = path.join(folder, 'home');
  const runtime = path.join(folder, 'runtime');
  for (const place of [home, runtime]) mkdirSync(place, { mode: 0o700 });

  // Left to itself it takes the lowest free number, whose socket a server that is just ending may yet delete.
  const server = startTelling('Xvfb', [
    `:${randomInt(100, 50_000)}`,
    ...['-displayfd', '3', '-screen', '0', `${width}x${height}x24`, '-fbdir', folder],
    ...['-nolisten', 'tcp', '-noreset'],
  ]);
  const bus = startTelling('dbus-daemon', [
    `--config-file=${writeBusSettings(folder)}`,
    ...['--nofork', '--nopidfile', '--print-address=3'],
  ]);
  processes.push(server.child, bus.child);
  const env = {
    DISPLAY: `:${await server.answer}`,
    DBUS_SESSION_BUS_ADDRESS: await bus.answer,
    HOME: home,
    XDG_RUNTIME_DIR: runtime,
  };

  const environment = { ...process.env, ...env };
  processes.push(spawn(windowManager, { env: environment, stdio: 'ignore' }));
  await waitForWindowManager(environment);

  return {
    env,
    stop,
    isEmpty: () => isMiddleBlack(folder),
    screenshot: (file) => writePicture(folder, file),
    xdotool: async (...command) =>
      (await run('xdotool', command.map(String), { env: environment })).stdout.trimEnd(),
  };
}

/**
 * The ids of the windows on the screen that match, asked without letting anything else run. The search gives up
 * when any window vanishes while it walks the tree, and then begins again.
 */
export function findWindows(...criteria: string[]): string[] {
  const { status, stdout, stderr } = spawnSync('xdotool', ['search', '--onlyvisible', ...criteria], {
    encoding: 'utf8',
  });
  if (stderr.includes('BadWindow')) return findWindows(...criteria);
  if (status !== 0) throw new Error(`No window was found: ${stderr}`);
  return stdout.trimEnd().split('\n');
}

/** Starts a server that writes one line to its third channel once it can be reached. */
function startTelling(program: string, args: string[]): { child: ChildProcess; answer: Promise<string> } {
  const child = spawn(program, args, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
  const answer = Promise.race([
    once(child.stdio[3] as NodeJS.ReadableStream, 'data').then(([line]) => String(line).trim()),
    once(child, 'exit').then(([code]) => {
      throw new Error(`${program} ended with exit code ${code}`);
    }),
  ]);
  return { child, answer };
}

/** A bus on which nobody answers but what the tests bring: the system's own services would start on demand. */
function writeBusSettings(folder: string): string {
  const file = path.join(folder, 'bus.conf');
  writeFileSync(
    file,
    `<busconfig>
  <type>session</type>
  <listen>unix:dir=${folder}</listen>
  <auth>EXTERNAL</auth>
  <policy context="default">
    <allow send_destination="*" eavesdrop="true"/>
    <allow eavesdrop="true"/>
    <allow own="*"/>
  </policy>
</busconfig>`,
  );
  return file;
}

async function waitForWindowManager(env: NodeJS.ProcessEnv): Promise<void> {
  for (let attempt = 0; attempt < 250; attempt++) {
    const { stdout } = await run('xprop', ['-root', '_NET_SUPPORTING_WM_CHECK'], { env });
    if (stdout.includes('window id')) return;
    await sleep(20);
  }
  throw new Error('The window manager did not start');
}
