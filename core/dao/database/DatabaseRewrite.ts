import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import { endRewrite } from './rewriteMark';
import { startScript } from './startScript';

/** How often the program lets the other process know that it isn't waiting for the file. */
export const BEAT_MS = 25;

/**
 * Writes an open database anew, in a process of its own, so that its free room goes back to the disk. It gives up within a
 * moment when anybody wants to write, and the file is as before.
 */
export class DatabaseRewrite {
  private readonly process: ChildProcess;
  /** False when it gave up. */
  readonly result: Promise<boolean>;

  constructor(
    private readonly file: string,
    script = new URL('./rewrite-database.js', import.meta.url),
  ) {
    const folder = path.dirname(file); // the notes pass through a temporary file, which stays with them
    this.process = startScript(script, [file], { ...process.env, SQLITE_TMPDIR: folder, TMP: folder });
    const beat = setInterval(() => this.process.connected && this.process.send('', () => {}), BEAT_MS);
    this.result = once(this.process, 'exit')
      .then(([exitCode]) => exitCode === 0)
      .finally(() => clearInterval(beat));
  }

  /** Returns when it no longer keeps anybody from writing. */
  async end(): Promise<void> {
    if (!this.process.connected) return;
    this.process.kill('SIGKILL');
    await this.result;
    endRewrite(this.file);
  }
}
