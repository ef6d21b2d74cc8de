import { appendFileSync } from 'node:fs';
import path from 'node:path';
import { getUserDataPath } from '../../utils/files/userDataPath';

/** Writes a line to the log of the database's start, which users send when the program does not open. */
export function dbLog(...args: unknown[]): void {
  console.log('[DB]', ...args);
  try {
    const line = `[${new Date().toISOString()}] [DB] ${args.map(toText).join(' ')}\n`;
    appendFileSync(path.join(getUserDataPath(), 'startup-debug.log'), line);
  } catch {
    // A log that cannot be written must not keep the user from the notes. The console has the line.
  }
}

const toText = (value: unknown) =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value);
