import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { inProject } from '../../scripts/paths.mjs';
import { endProcess } from './childProcess';
import { cleanUpOnce, removeFolder } from './cleanUp';
import { currentDesktop, type Desktop } from './desktop';
import { findFreePort } from './freePort';
import { markTourAsSeen } from './screens/tour';
import { waitFor } from './waitFor';

export interface ProgramOptions {
  readonly args?: readonly string[];
  /** Added to the environment of the tests. */
  readonly env?: Readonly<Record<string, string>>;
  /** Without it the Node.js of the tests runs the program. */
  readonly node?: string;
  /** Without it the program gets a fresh folder, which goes when it ends. */
  readonly userDataFolder?: string;
  /** Without it the program appears on the desktop of the test file. */
  readonly desktop?: Desktop;
  /** Without it the first-run tour counts as seen. */
  readonly withTour?: boolean;
}

/** The program as a process, with or without a window. */
export interface ProgramProcess {
  readonly userDataFolder: string;
  /** Of the core. Nothing when it could not be started. */
  readonly pid: number | undefined;
  /** Settles when it has ended; null when a signal ended it. */
  readonly exitCode: Promise<number | null>;
  /** What it has printed so far. */
  readonly output: () => string;
  /** From then on it can print nothing, as when its terminal was closed. */
  readonly closeOutput: () => void;
  /** Ends it as the system would at the end of a session. */
  readonly stop: () => Promise<void>;
  /** Ends it without a chance to do anything. */
  readonly kill: () => void;
}

/** The program with its main window open. */
export interface Program extends ProgramProcess, Pick<Desktop, 'screenshot' | 'xdotool'> {
  /** The main window's page. Those of further windows are in `page.context().pages()`. */
  readonly page: Page;
  readonly debuggingPort: number;
}

/** Starts the built program and waits for its main window. */
export async function startProgram(options: ProgramOptions = {}): Promise<Program> {
  const { screenshot, xdotool } = options.desktop ?? currentDesktop();
  const port = await findFreePort();
  const program = runProgram({
    ...options,
    args: [`--remote-debugging-port=${port}`, ...(options.args ?? [])],
  });
  try {
    const endedEarly = program.exitCode.then((code) => {
      throw new Error(`It ended with exit code ${code}`);
    });
    const page = await Promise.race([findWindowPage(port, options), endedEarly]);
    return { ...program, page, debuggingPort: port, screenshot, xdotool };
  } catch (error) {
    await program.stop();
    throw new Error(`No main window. The program printed:\n${program.output()}`, { cause: error });
  }
}

/** Starts the built program and waits for nothing: it may refuse to run, or hand over to another instance. */
export function runProgram(options: ProgramOptions = {}): ProgramProcess {
  const userDataFolder = options.userDataFolder ?? mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  const child = spawn(
    options.node ?? process.execPath,
    [inProject('dist-core', 'main.js'), `--user-data-dir=${userDataFolder}`, ...(options.args ?? [])],
    {
      env: { ...process.env, ...options.desktop?.env, ...options.env },
      stdio: ['ignore', 'pipe', 'pipe'],
    },
  );
  const exitCode = once(child, 'exit').then(([code]: (number | null)[]) => code ?? null);

  let output = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream.setEncoding('utf8').on('data', (text: string) => {
      output += text;
    });
  }

  const stop = cleanUpOnce(async () => {
    await endProcess(child, 10_000);
    if (!options.userDataFolder) await removeFolder(userDataFolder);
  });
  const closeOutput = () => {
    child.stdout.destroy();
    child.stderr.destroy();
  };
  const kill = () => void child.kill('SIGKILL');
  return { userDataFolder, pid: child.pid, exitCode, output: () => output, closeOutput, stop, kill };
}

/** The page of the first window that a browser shows of the program. */
export async function findWindowPage(
  debuggingPort: number,
  { withTour }: ProgramOptions = {},
): Promise<Page> {
  const browser = await connect(`http://127.0.0.1:${debuggingPort}`);
  const [context] = browser.contexts();
  if (!context) throw new Error('The browser has no pages');
  context.setDefaultTimeout(90_000); // like the other limits, against hanging only
  // With a listener the tool leaves the pages' questions to the program.
  context.on('dialog', () => {});
  // With todos that are due, their reminder can be there before the main window.
  const isWanted = (address: string) =>
    /^http:..[^/]+\/w\//.test(address) && !address.includes('type=reminder');
  const found = await waitFor('a window', () => context.pages().find((page) => isWanted(page.url())));
  if (!withTour) await markTourAsSeen(found);
  return found;
}

async function connect(address: string): Promise<Browser> {
  const isThere = () =>
    fetch(`${address}/json/version`).then(
      (answer) => answer.ok || undefined,
      () => undefined, // nobody listens yet
    );
  await waitFor('the browser', isThere);
  // Without its defaults the tool leaves alone what a test may want to see: colour mode, fonts, downloads.
  return await chromium.connectOverCDP(address, { noDefaults: true });
}
