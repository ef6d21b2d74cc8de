import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';

/** A process of its own that opens the database and writes notes to it. */
export class WriterProcess {
  /** It is about to open the database. */
  readonly starting: Promise<void>;
  /** The database is open, and notes are being written. */
  readonly writing: Promise<void>;
  private readonly child: ChildProcess;
  private readonly exited: Promise<unknown[]>;
  private output = '';

  constructor(
    script: string,
    private readonly answers: string,
    databasePath?: string,
  ) {
    const args = [script, answers, ...(databasePath ? [databasePath] : [])];
    this.child = spawn(process.execPath, args, { stdio: ['ignore', 'ignore', 'pipe', 'ipc'] });
    this.exited = once(this.child, 'exit');
    this.starting = this.waitFor('starting');
    this.writing = this.waitFor('writing');
    this.child.stderr?.setEncoding('utf8').on('data', (text: string) => {
      this.output += text;
    });
  }

  /** The ids of the notes whose writing was answered. */
  get answered(): string[] {
    return existsSync(this.answers) ? readFileSync(this.answers, 'utf8').split('\n').filter(Boolean) : [];
  }

  async stop(): Promise<void> {
    if (this.child.connected) this.child.send('stop');
    const [code] = await this.exited;
    if (code !== 0) throw new Error(`The writer failed:\n${this.output}`);
  }

  async kill(): Promise<void> {
    this.child.kill('SIGKILL');
    const [, signal] = await this.exited;
    if (signal !== 'SIGKILL') throw new Error(`The writer had already ended:\n${this.output}`);
  }

  /** Also settles when the process ends, which `stop` and `kill` then report. */
  private waitFor(stage: string): Promise<void> {
    return new Promise((resolve) => {
      this.child.on('message', (message) => message === stage && resolve());
      this.child.once('exit', () => resolve());
    });
  }
}
