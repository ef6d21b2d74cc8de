import type { Answer } from './messages';

interface Call {
  readonly requestId: string;
  readonly timeoutMs: number;
  readonly timeoutText: string;
  send(): void;
}

interface WaitingCall {
  settle(answer: Answer): void;
  startTimer(): void;
  stopTimer(): void;
}

/** A timer that is set further ahead fires at once. */
export const LONGEST_WAIT_MS = 2 ** 31 - 1;

/** Questions to the other thread that have no answer yet. Answers may come in any order, or too late. */
export class WaitingCalls {
  private readonly waiting = new Map<string, WaitingCall>();
  private holds = 0;

  /** Takes what is said of a failure that gives no reason. */
  constructor(private readonly failureText: string) {}

  ask({ requestId, timeoutMs, timeoutText, send }: Call): Promise<unknown> {
    return new Promise((resolve, reject) => {
      send();
      const giveUp = () => this.settle({ requestId, success: false, error: timeoutText });
      let timer: NodeJS.Timeout | undefined;
      const call: WaitingCall = {
        startTimer: () => {
          timer = setTimeout(giveUp, Math.min(timeoutMs, LONGEST_WAIT_MS)).unref();
        },
        stopTimer: () => clearTimeout(timer),
        settle: (answer) => {
          clearTimeout(timer);
          if (answer.success) resolve(answer.result);
          else reject(new Error(answer.error || this.failureText));
        },
      };
      this.waiting.set(requestId, call);
      if (this.holds === 0) call.startTimer();
    });
  }

  settle(answer: Answer): void {
    this.waiting.get(answer.requestId)?.settle(answer);
    this.waiting.delete(answer.requestId);
  }

  /** No call's time runs meanwhile. All of it begins anew afterwards. */
  async holdTimeDuring<Value>(work: Promise<Value>): Promise<Value> {
    this.holds += 1;
    for (const call of this.waiting.values()) call.stopTimer();
    try {
      return await work;
    } finally {
      this.holds -= 1;
      if (this.holds === 0) for (const call of this.waiting.values()) call.startTimer();
    }
  }
}
