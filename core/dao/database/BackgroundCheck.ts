import { Worker } from 'node:worker_threads';
import type { IntegrityResult } from '../../../common/types/system/database';
import { FileGate } from './FileGate';

export interface QuickCheckTask {
  readonly file: string;
  /** Where a copy goes, which is checked in place of the file. */
  readonly target?: string;
  readonly gate: SharedArrayBuffer;
}

/** The quick check of an open database on a thread of its own: a large file takes a second or more. */
export class BackgroundCheck {
  private readonly gate = new FileGate();
  /** Null when the check was ended before it began. */
  readonly result: Promise<IntegrityResult | null>;

  constructor(file: string, script: URL, target?: string) {
    const workerData: QuickCheckTask = { file, target, gate: this.gate.memory };
    const worker = new Worker(script, { workerData });
    this.result = new Promise((resolve) => {
      worker.once('message', resolve);
      worker.once('error', (error) => resolve({ ok: false, error: error.message }));
      worker.once('exit', () => resolve(null));
    });
  }

  /** Returns when the thread no longer has the file open. SQLite cannot be interrupted, so this can take a moment. */
  end(): void {
    this.gate.close();
  }
}
