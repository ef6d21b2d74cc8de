import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { CHECKPOINT_PAGES } from './openDatabase';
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

  constructor(db: Database, script = new URL('./rewrite-database.js', import.meta.url)) {
    db.pragma('wal_autocheckpoint = 0'); // or the next save would move all of the new content into the file
    db.pragma('journal_size_limit = 0'); // one that gave up leaves a log as large as the notes
    const folder = path.dirname(db.name); // the notes pass through a temporary file, which stays with them
    this.process = startScript(script, [db.name], { ...process.env, SQLITE_TMPDIR: folder, TMP: folder });
    const beat = setInterval(() => this.process.connected && this.process.send('', () => {}), BEAT_MS);
    this.result = once(this.process, 'exit')
      .then(([exitCode]) => exitCode === 0)
      .finally(() => {
        clearInterval(beat);
        endRewrite(db.name); // a process that somebody killed leaves it behind
        if (db.open) db.pragma(`wal_autocheckpoint = ${CHECKPOINT_PAGES}`);
      });
  }

  /** Returns when it no longer keeps anybody from writing. */
  async end(): Promise<void> {
    if (!this.process.connected) return;
    this.process.kill('SIGKILL');
    await this.result;
  }
}
