import vm from 'node:vm';
import { errorCode } from '../../utils/codedError';
import { fingerprint } from '../calendars/fingerprint';

/** What a rule that never comes true gives comes at once. A stranger can put hundreds of them into a shared calendar. */
const KNOWN_LIMIT_MS = 5;
const endless = new Set<string>();
const context = vm.createContext({});
const script = new vm.Script('work()');

/** Ends what the rules of an item would let go on forever, and then throws. The source tells it from others. */
export function withinTime<Result>(source: unknown, limitMs: number, work: () => Result): Result {
  const id = fingerprint(source);
  const start = process.cpuUsage();
  // The clock also goes on while the computer is busy with something else. Given up for that, a todo would move.
  const limits = endless.has(id) ? [KNOWN_LIMIT_MS] : [limitMs, limitMs, 2 * limitMs, 4 * limitMs];
  for (const timeout of limits) {
    try {
      context.work = work;
      return script.runInContext(context, { timeout });
    } catch (error) {
      if (errorCode(error) !== 'ERR_SCRIPT_EXECUTION_TIMEOUT') throw error;
      const { user, system } = process.cpuUsage(start);
      if (user + system < 1.5 * limitMs * 1000) continue;
      endless.add(id);
      break;
    }
  }
  throw new Error('日期规则无法算完');
}
