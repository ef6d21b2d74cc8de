import { types } from 'node:util';
import { PerSecond } from '../../../../common/PerSecond';
import { messageOf } from '../messageOf';
import type { LogLevel, WorkerMessage } from '../messages';

export type PluginLogger = Record<LogLevel, (...args: unknown[]) => void>;

/** A loop that logs would otherwise keep the core busy and fill the disk. */
const MOST_LINES_PER_SECOND = 100;

/** Lines for the program's log. They travel as texts, so that anything at all can be logged. */
export function createLogger(send: (message: WorkerMessage) => void): PluginLogger {
  const lines = new PerSecond();
  const at =
    (level: LogLevel) =>
    (...args: unknown[]) => {
      if (lines.add() <= MOST_LINES_PER_SECOND) send({ type: 'log', level, args: args.map(toText) });
    };
  return { debug: at('debug'), info: at('info'), warn: at('warn'), error: at('error') };
}

function toText(value: unknown): string {
  try {
    // As JSON an error is "{}".
    if (typeof value === 'string' || types.isNativeError(value)) return String(value);
    return JSON.stringify(value) ?? String(value);
  } catch {
    return messageOf(value);
  }
}
