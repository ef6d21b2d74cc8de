import { appendFileSync, existsSync, mkdirSync, renameSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import { getUserDataPath } from '../utils/files/userDataPath';

const LEVELS = ['debug', 'info', 'warn', 'error'] as const;
type Level = (typeof LEVELS)[number];

const MAX_BYTES = 5 * 1024 * 1024;
const OLDER_FILES = 3;

/** What a service needs of the log. */
export type Logger = Pick<LoggerService, 'info' | 'warn' | 'error'>;

/** The levelled log of the core: to the console, and to files that take turns. It never fails its caller. */
export class LoggerService {
  private readonly folder = path.join(getUserDataPath(), 'logs');
  private readonly file = path.join(this.folder, 'app.log');
  private level: Level = 'info';

  constructor() {
    ignoreFailure(() => mkdirSync(this.folder, { recursive: true }));
  }

  debug(tag: string, message: string, detail?: unknown): void {
    this.write('debug', tag, message, detail);
  }

  info(tag: string, message: string, detail?: unknown): void {
    this.write('info', tag, message, detail);
  }

  warn(tag: string, message: string, detail?: unknown): void {
    this.write('warn', tag, message, detail);
  }

  error(tag: string, message: string, detail?: unknown): void {
    this.write('error', tag, message, detail);
  }

  setLevel(name: string): void {
    this.level = LEVELS.find((level) => level === name) ?? this.level;
  }

  /** The folder, not the file. */
  getLogPath(): string {
    return this.folder;
  }

  private write(level: Level, tag: string, message: string, detail: unknown): void {
    if (LEVELS.indexOf(level) < LEVELS.indexOf(this.level)) return;
    const echo = level === 'error' || level === 'warn' ? console[level] : console.log;
    echo(`[${tag}]`, message, detail || '');

    const end = detail ? ` ${describe(detail)}` : '';
    const line = `[${new Date().toISOString()}] [${level.toUpperCase()}] [${tag}] ${message}${end}\n`;
    ignoreFailure(() => this.rotate());
    ignoreFailure(() => appendFileSync(this.file, line));
  }

  /** Each file takes the next one's place, the oldest goes. */
  private rotate(): void {
    if (!existsSync(this.file) || statSync(this.file).size < MAX_BYTES) return;
    const older = (age: number) => (age === 0 ? this.file : `${this.file}.${age}`);
    rmSync(older(OLDER_FILES), { force: true });
    for (let age = OLDER_FILES - 1; age >= 0; age--) {
      if (existsSync(older(age))) renameSync(older(age), older(age + 1));
    }
  }
}

let instance: LoggerService | undefined;

/** The log of this process. */
export function getInstance(): LoggerService {
  instance ??= new LoggerService();
  return instance;
}

function describe(detail: unknown): string {
  if (detail instanceof Error) return detail.stack ?? detail.message;
  if (typeof detail !== 'object') return String(detail);
  try {
    return JSON.stringify(detail);
  } catch {
    return String(detail); // it refers to itself
  }
}

function ignoreFailure(work: () => void): void {
  try {
    work();
  } catch {
    // The console has the entry.
  }
}
