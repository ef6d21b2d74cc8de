import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';

interface FakeAnswer {
  readonly exitCode?: number;
  readonly output?: string;
  readonly errors?: string;
}

/** Programs of the system that only note how they were called. `env` leads to them and to no others. */
export class FakePrograms {
  private readonly folder = mkdtempSync(path.join(os.tmpdir(), 'fake-programs-'));
  readonly env: NodeJS.ProcessEnv = { PATH: this.folder, HOME: this.folder };

  install(name: string, { exitCode = 0, output = '', errors = '' }: FakeAnswer = {}): void {
    const script = `#!/bin/sh
      for argument; do printf '%s\\0' "$argument"; done > ${quote(this.noteOf(name))}
      printf %s ${quote(output)}
      printf %s ${quote(errors)} >&2
      exit ${exitCode}
    `;
    writeFileSync(path.join(this.folder, name), script, { mode: 0o700 });
  }

  /** What a program was last called with; undefined when it was not called since the last question. */
  takeArguments(name: string): readonly string[] | undefined {
    const note = this.noteOf(name);
    if (!existsSync(note)) return undefined;
    const args = readFileSync(note, 'utf8').split('\0');
    rmSync(note);
    return args.slice(0, -1);
  }

  uninstallAll(): void {
    rmSync(this.folder, { recursive: true, force: true });
  }

  private noteOf(name: string): string {
    return path.join(this.folder, `${name}.called`);
  }
}

const quote = (text: string) => `'${text.replaceAll("'", "'\\''")}'`;
