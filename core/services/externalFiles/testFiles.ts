import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect } from 'vitest';
import { ExternalFileService, FILE_TYPES, setEnabledFileTypes } from './ExternalFileService';

/** Each test gets a folder of its own, and a service whose drafts lie in it. */
class TestFiles {
  folder = '';
  service = new ExternalFileService();

  get drafts(): string {
    return path.join(this.folder, 'drafts');
  }

  place(name: string, content: string | Uint8Array = ''): string {
    const file = path.join(this.folder, name);
    writeFileSync(file, content);
    return file;
  }

  /** A file that the user opened. */
  open(name: string, content?: string | Uint8Array): string {
    const file = this.place(name, content);
    expect(this.service.open(file)).toBe(true);
    return file;
  }

  /** The texts in the folder by their names. */
  readAll(): Record<string, string> {
    const names = readdirSync(this.folder);
    return Object.fromEntries(
      names.map((name) => [name, readFileSync(path.join(this.folder, name), 'utf8')]),
    );
  }
}

export function useTestFiles(): TestFiles {
  const files = new TestFiles();
  beforeEach(() => {
    files.folder = mkdtempSync(path.join(tmpdir(), 'zezar-outside-'));
    files.service = new ExternalFileService(files.drafts);
  });
  afterEach(() => {
    setEnabledFileTypes(FILE_TYPES.map(({ id }) => id));
    rmSync(files.folder, { recursive: true, force: true });
  });
  return files;
}
