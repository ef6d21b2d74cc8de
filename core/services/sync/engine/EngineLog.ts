import { appendFileSync, writeFileSync } from 'node:fs';

/** Writes to the console and, where a file is given, to that too. */
export class EngineLog {
  constructor(
    private readonly file: string | null,
    private readonly now: () => number,
  ) {}

  info(...parts: readonly unknown[]): void {
    const message = parts.join(' ');
    console.log('[SyncEngine]', message);
    this.write(appendFileSync, () => `[${this.time()}] ${message}\n`);
  }

  error(message: string, error?: unknown): void {
    console.error('[SyncEngine]', message, error ?? '');
    const details = error instanceof Error ? error.stack || error.message : (error ?? '');
    this.write(appendFileSync, () => `[${this.time()}] ERROR: ${message}\n${details}\n`);
  }

  restart(): void {
    this.write(writeFileSync, () => `=== Zezar v3.0 Sync Engine Debug Log ===\n启动时间: ${this.time()}\n\n`);
  }

  private write(write: (file: string, text: string) => void, text: () => string): void {
    try {
      if (this.file) write(this.file, text());
    } catch {
      // The console has the line, and no synchronisation fails for its log.
    }
  }

  private time(): string {
    return new Date(this.now()).toISOString();
  }
}
