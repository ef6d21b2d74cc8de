/*
 * Turns console calls, exceptions and the browser's own log entries into one shape of level and
 * text. The readers keep no state and leave out the event's `id`, which the caller has to add.
 */
import type { DesktopEvents } from '../../protocol';

export type ConsoleMessage = Omit<DesktopEvents['consoleMessage'], 'id'>;

interface RemoteValue {
  readonly type: string;
  readonly value?: unknown;
  readonly description?: string;
}

const levels: Readonly<Record<string, ConsoleMessage['level']>> = {
  debug: 'debug',
  verbose: 'debug',
  warning: 'warning',
  error: 'error',
  assert: 'error',
};

export function readConsoleCall({
  type,
  args,
}: {
  type: string;
  args: readonly RemoteValue[];
}): ConsoleMessage {
  return { level: toLevel(type), text: args.map(toText).join(' ') };
}

export function readException({
  exceptionDetails: { text, exception },
}: {
  exceptionDetails: { text: string; exception?: RemoteValue };
}): ConsoleMessage {
  return { level: 'error', text: exception ? `${text} ${toText(exception)}` : text };
}

/** What the browser itself says about a page, such as a picture that is missing. */
export function readLogEntry({
  entry: { level, text, url },
}: {
  entry: { level: string; text: string; url?: string };
}): ConsoleMessage {
  return { level: toLevel(level), text: url ? `${text} (${url})` : text };
}

function toLevel(name: string): ConsoleMessage['level'] {
  // A name without an entry in the table, such as `log`, becomes 'info'.
  return levels[name] ?? 'info';
}

function toText({ type, value, description }: RemoteValue): string {
  if (type === 'string') return String(value);
  // Without a description, `true` gives "true" and `null` gives "null". For `undefined`,
  // `JSON.stringify` returns no text either, so the type's name is used.
  return description ?? JSON.stringify(value) ?? type;
}
