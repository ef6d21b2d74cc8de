import type { Sender } from '../../shell';

interface Run {
  readonly windowId: number;
  readonly id: string;
  readonly handle: AbortController;
}

/** What pages have started and can stop. Ids are the pages' own, so a window reaches only what it started itself. */
export class Runs {
  private readonly running = new Set<Run>();

  /** Without an id the work can't be stopped. */
  async start<Result>(
    sender: Sender,
    id: string | undefined,
    work: (signal: AbortSignal) => Promise<Result>,
  ): Promise<Result> {
    const handle = new AbortController();
    if (!id) return work(handle.signal);
    const run = { windowId: sender.id, id, handle };
    this.running.add(run);
    try {
      return await work(handle.signal);
    } finally {
      this.running.delete(run);
    }
  }

  isRunning(sender: Sender, id: string | undefined): boolean {
    return this.find(sender, id).length > 0;
  }

  /** Stops all that the window runs under this id. False when there is nothing. */
  stop(sender: Sender, id: string): boolean {
    const found = this.find(sender, id);
    for (const { handle } of found) handle.abort();
    return found.length > 0;
  }

  private find(sender: Sender, id: string | undefined): readonly Run[] {
    return [...this.running].filter((run) => run.windowId === sender.id && run.id === id);
  }
}
