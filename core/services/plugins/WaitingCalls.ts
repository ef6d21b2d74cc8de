import type { Answer } from './messages';

interface Call {
  readonly requestId: string;
  readonly timeoutMs: number;
  readonly timeoutText: string;
  send(): void;
}

/** A timer that is set further ahead fires at once. */
export const LONGEST_WAIT_MS = 2 ** 31 - 1;

/** Questions to the other thread that have no answer yet. Answers may come in any order, or too late. */
export class WaitingCalls {
  private readonly waiting = new Map<string, (answer: Answer) => void>();

  /** Takes what is said of a failure that gives no reason. */
  constructor(private readonly failureText: string) {}

  ask({ requestId, timeoutMs, timeoutText, send }: Call): Promise<unknown> {
    return new Promise((resolve, reject) => {
      send();
      const giveUp = () => this.settle({ requestId, success: false, error: timeoutText });
      const timer = setTimeout(giveUp, Math.min(timeoutMs, LONGEST_WAIT_MS)).unref();
      this.waiting.set(requestId, (answer) => {
        clearTimeout(timer);
        if (answer.success) resolve(answer.result);
        else reject(new Error(answer.error || this.failureText));
      });
    });
  }

  settle(answer: Answer): void {
    this.waiting.get(answer.requestId)?.(answer);
    this.waiting.delete(answer.requestId);
  }
}
