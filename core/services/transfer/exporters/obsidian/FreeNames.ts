import { lstat } from 'node:fs/promises';
import path from 'node:path';

/** Gives out paths at which no file lies, each once: "Plan.md", then "Plan-1.md" and so on. */
export class FreeNames {
  /** Many disks take two names for one that differ only in their case, or in how an accent is written. */
  private readonly usedFileNames = new Set<string>();
  /** Where to go on counting: thousands of notes can have one title. */
  private readonly nextNumbers = new Map<string, number>();

  async claim(folder: string, stem: string, extension: string): Promise<string> {
    const wanted = toKey(numberedPath(folder, stem, extension, 0));
    for (let number = this.nextNumbers.get(wanted) ?? 0; ; number++) {
      const file = numberedPath(folder, stem, extension, number);
      if (this.usedFileNames.has(toKey(file)) || (await exists(file))) continue;
      this.usedFileNames.add(toKey(file));
      this.nextNumbers.set(wanted, number + 1);
      return file;
    }
  }
}

function toKey(file: string): string {
  return file.normalize('NFC').toLowerCase();
}

export function numberedPath(folder: string, stem: string, extension: string, number: number): string {
  return path.join(folder, `${stem}${number === 0 ? '' : `-${number}`}${extension}`);
}

/** A link counts, wherever it leads. */
export async function exists(place: string): Promise<boolean> {
  return (await lstat(place).catch(() => undefined)) !== undefined;
}
