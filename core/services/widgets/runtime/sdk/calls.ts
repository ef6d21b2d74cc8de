import type { CallAnswer, CallParams } from '../../../../../common/widgetFrame/messages';
import { post } from './host';

interface PendingCall {
  readonly resolve: (result: unknown) => void;
  readonly reject: (error: Error) => void;
  readonly timer: ReturnType<typeof setTimeout>;
}

const DEFAULT_TIMEOUT_MS = 30_000;
/** These wait for a model or for the user. */
const CALL_TIMEOUTS: Readonly<Record<string, number>> = {
  'ai.complete': 180_000,
  'files.pick': 600_000,
  'files.save': 600_000,
  'ui.confirm': 600_000,
};

/** A loop that asks and never listens would bury the page in calls. */
const MOST_PENDING = 1000;

const pending = new Map<number, PendingCall>();
const held: (() => void)[] = [];
let lastId = 0;

export function call(method: string, params: CallParams | null = {}): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const send = (given: CallParams | null) => {
      const id = ++lastId;
      // First, because it throws for what cannot be sent, such as a function.
      post({ type: 'rpc', id, method, params: given ?? {} });
      const timer = setTimeout(() => {
        forget(id);
        reject(new Error(`Zezar 调用超时：${method}`));
      }, CALL_TIMEOUTS[method] ?? DEFAULT_TIMEOUT_MS);
      pending.set(id, { resolve, reject, timer });
    };
    if (pending.size < MOST_PENDING) return send(params);
    // The widget may change them before their turn comes.
    const copy = structuredClone(params);
    held.push(() => send(copy));
  });
}

function forget(id: number): void {
  pending.delete(id);
  held.shift()?.();
}

/** An answer that comes after its time is dropped. */
export function settleCall(answer: { readonly id: number } & CallAnswer): void {
  const waiting = pending.get(answer.id);
  if (!waiting) return;
  forget(answer.id);
  clearTimeout(waiting.timer);
  if (!('error' in answer)) waiting.resolve(answer.result);
  else
    waiting.reject(Object.assign(new Error(answer.error.message || '调用失败'), { code: answer.error.code }));
}
