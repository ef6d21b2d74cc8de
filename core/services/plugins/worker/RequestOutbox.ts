import type { WorkerMessage } from '../messages';

const MOST_UNANSWERED = 200;

/** Sends requests in their order, a few at a time: a loop that asks and never listens would bury the core in them. */
export class RequestOutbox {
  private readonly held: WorkerMessage[] = [];
  private unanswered = 0;

  constructor(private readonly send: (message: WorkerMessage) => void) {}

  post(request: WorkerMessage): void {
    if (this.unanswered < MOST_UNANSWERED) this.release(request);
    else this.held.push(structuredClone(request));
  }

  noteAnswer(): void {
    this.unanswered -= 1;
    const next = this.held.shift();
    if (next) this.release(next);
  }

  /** Before the thread ends, so that nothing that the plugin has saved is lost. */
  flush(): void {
    for (const request of this.held.splice(0)) this.release(request);
  }

  private release(request: WorkerMessage): void {
    this.send(request);
    this.unanswered += 1;
  }
}
