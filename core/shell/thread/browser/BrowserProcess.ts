import { type ChildProcess, spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { errorMessage } from '../../../../common/errorMessage';
import { withTimeout } from '../../../../common/withTimeout';
import { makeUtf8Environment } from '../../desktop/program/utf8Environment';
import { DebuggingPipe } from './DebuggingPipe';

/** On a slow disk that is busy, as when the computer has just started, more than half a minute is normal. */
const START_TIMEOUT_MS = 90_000;
/** A browser that has not ended by then is killed. */
export const END_TIMEOUT_MS = 3000;

/** The browser and the pipe into it. It ends by itself when the pipe closes, so it never outlives the core. */
export class BrowserProcess {
  readonly pipe: DebuggingPipe;
  /** Settles when the process has ended, for whatever reason. */
  readonly exited: Promise<void>;
  private readonly process: ChildProcess;
  /** Further starts that hand an address over to this browser. */
  private readonly messengers = new Set<ChildProcess>();
  private complaints = '';

  private constructor(
    private readonly program: string,
    private readonly flags: readonly string[],
    private readonly env: NodeJS.ProcessEnv,
  ) {
    // It reads messages from 3 and writes them to 4.
    this.process = spawn(program, [...flags, '--remote-debugging-pipe', '--no-startup-window'], {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      env,
      // Ctrl+C in a terminal ends a whole process group. The pages must first save what was typed. Under Windows only a
      // browser that is not detached ends with a killed core, and takes its hidden windows along.
      detached: process.platform !== 'win32',
    });
    const [, , errors, outgoing, incoming] = this.process.stdio;
    this.pipe = new DebuggingPipe(incoming as Readable, outgoing as Writable);
    errors?.on('data', (text: Buffer) => {
      this.complaints = (this.complaints + text).slice(-1000);
    });
    this.exited = new Promise((resolve) => {
      this.process.once('exit', () => resolve());
      this.process.once('error', (error) => {
        this.complaints = error.message;
        resolve();
      });
    });
    this.exited.then(() => {
      // Without the browser such a start would become a browser itself, out of reach.
      for (const messenger of this.messengers) messenger.kill('SIGKILL');
    });
  }

  static async start(program: string, flags: readonly string[]): Promise<BrowserProcess> {
    const browser = new BrowserProcess(program, flags, await browserEnvironment());
    try {
      // Before this answer another start could take the profile over, and this browser would end.
      await withTimeout(browser.pipe.send('Browser.getVersion'), START_TIMEOUT_MS, 'it does not answer');
      return browser;
    } catch (error) {
      browser.process.kill('SIGKILL');
      const reason = errorMessage(error);
      throw new Error(`The browser ${program} does not start: ${reason}\n${browser.complaints}`.trim());
    }
  }

  /**
   * Opens a window without tabs and address bar. No command of the debugging protocol can. Settles when the process that
   * hands the address over has ended.
   */
  openWindow(address: string): Promise<void> {
    const messenger = spawn(this.program, [...this.flags, `--app=${address}`], {
      stdio: 'ignore',
      env: this.env,
    });
    this.messengers.add(messenger);
    return new Promise((resolve) => {
      const forget = () => {
        this.messengers.delete(messenger);
        resolve();
      };
      messenger.once('exit', forget).once('error', forget);
    });
  }

  async end(): Promise<void> {
    this.pipe.send('Browser.close').catch(() => {}); // it may end without an answer
    const timer = setTimeout(() => this.process.kill('SIGKILL'), END_TIMEOUT_MS);
    await this.exited;
    clearTimeout(timer);
  }
}

/**
 * In the locale "C", which stands in for one that is not installed, the browser silently drops files whose names are
 * not ASCII. Those of its own profile too, and then it crawls.
 */
async function browserEnvironment(env = process.env): Promise<NodeJS.ProcessEnv> {
  if (process.platform !== 'linux') return env;
  // Its own texts stay in the user's language, whatever becomes of the locale.
  const language = env.LANGUAGE || env.LC_ALL || env.LC_MESSAGES || env.LANG;
  return makeUtf8Environment({ ...env, LANGUAGE: language });
}
