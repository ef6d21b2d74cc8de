import fs from 'node:fs';
import path from 'node:path';

const MAX_BYTES = 5 * 1024 * 1024;

type Level = 'ERROR' | 'WARN';

let file: string | undefined;
/** Entries from before the file is known, in order. */
const waiting: string[] = [];

/** Keeps a warning or an error for the file that users can send in. */
export function _fileLog(level: Level, args: readonly unknown[]): void {
  const entry = `[${new Date().toISOString()}] [${level}] ${args.map(toText).join(' ')}\n`;
  if (file) append(file, entry);
  else waiting.push(entry);
}

/** Opens `zezar.log` in the user-data folder. A log that cannot be written never stops the program. */
export function setupFileLogging(userDataFolder: string): void {
  const log = path.join(userDataFolder, 'zezar.log');
  rotate(log);
  append(log, `\n=== Zezar 启动 ${new Date().toISOString()} (isDev=false) ===\n${waiting.join('')}`);
  waiting.length = 0;
  file = log;
}

/** In production warnings and errors also go to the file, and the quieter levels are off. */
export function quietConsole(): void {
  const { error, warn } = console;
  console.error = (...args: unknown[]) => {
    error(...args);
    _fileLog('ERROR', args);
  };
  console.warn = (...args: unknown[]) => {
    warn(...args);
    _fileLog('WARN', args);
  };
  const silent = () => {};
  Object.assign(console, { log: silent, info: silent, debug: silent });
}

function rotate(log: string): void {
  try {
    if (fs.statSync(log).size > MAX_BYTES) fs.renameSync(log, `${log}.old`);
  } catch {
    // There is no log yet, or it cannot be moved: then it simply goes on.
  }
}

function append(log: string, text: string): void {
  try {
    fs.appendFileSync(log, text);
  } catch {
    // The console has it all the same.
  }
}

function toText(value: unknown): string {
  if (value instanceof Error) return `${value.message}\n${value.stack}`;
  if (typeof value !== 'object' || value === null) return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return String(value);
  }
}
