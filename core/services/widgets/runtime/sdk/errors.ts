/*
 * Tells the page of a widget's errors and of its `console.error` and `console.warn` lines, by way
 * of `post`. Both ways count on the one `lines` counter, so a flood of console lines also uses up
 * the room for errors. What exceeds the limit is dropped, not queued.
 */
import { isRecord } from '../../../../../common/isRecord';
import { PerSecond } from '../../../../../common/PerSecond';
import { TEXT_LIMITS } from '../../../../../common/widgetFrame/messages';
import { post } from './host';

/** Whatever goes wrong in a loop is told in its first lines. */
const MOST_LINES_PER_SECOND = 100;
const lines = new PerSecond();

export function reportError(error: unknown, extra = ''): void {
  if (lines.add() > MOST_LINES_PER_SECOND) return;
  const { message, stack } = isRecord(error) ? error : {};
  post({
    type: 'error',
    message: String(message || error),
    stack: String(stack ?? '').slice(0, TEXT_LIMITS.stack),
    extra,
  });
}

export function forwardErrors(): void {
  addEventListener('error', ({ error, message, filename, lineno }) => {
    // Without an error object the place in the source is all there is, and goes along as `extra`.
    if (error) reportError(error);
    else if (message) reportError({ message }, `${filename}:${lineno}`);
  });
  addEventListener('unhandledrejection', ({ reason }) =>
    reportError(reason ?? { message: '未处理的 Promise 拒绝' }),
  );
}

export function forwardConsole(): void {
  for (const level of ['error', 'warn'] as const) {
    const write = console[level];
    console[level] = (...values: unknown[]) => {
      if (lines.add() <= MOST_LINES_PER_SECOND)
        post({ type: 'console', level, text: values.map(describe).join(' ').slice(0, TEXT_LIMITS.console) });
      // The kept original is called, also when the limit stopped the post. Calling
      // `console[level]` here would run this wrapper again without end.
      write.apply(console, values);
    };
  }
}

function describe(value: unknown): string {
  if (value instanceof Error) return value.message;
  if (typeof value === 'string') return value;
  try {
    // `JSON.stringify` answers undefined for a function or for undefined itself, and `String` then
    // names it.
    return JSON.stringify(value) ?? String(value);
  } catch {
    return String(value); // it refers to itself
  }
}
