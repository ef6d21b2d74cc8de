import { existsSync } from 'node:fs';
import path from 'node:path';
import { stemOf } from '../../../../utils/files/filePaths';

/** What the files of a vault are called, as titles. */
export class FileTitles {
  /**
   * Whether the names are what users know the notes by. Days and meetings often begin with the same heading. A folder
   * that no such program has opened can hold names that nobody ever saw.
   */
  readonly areShown: boolean;
  private readonly repeated = new Set<string>();

  constructor(
    private readonly vaultPath: string,
    files: readonly string[],
  ) {
    this.areShown = isInVault(vaultPath);
    const names = new Set<string>();
    for (const file of files) {
      const name = stemOf(file).toLowerCase();
      (names.has(name) ? this.repeated : names).add(name);
    }
  }

  /** With its folder where several files have the name: a link finds its note by the title. */
  getTitle(file: string): string {
    const name = stemOf(file);
    if (!this.repeated.has(name.toLowerCase())) return name;
    const folder = path.relative(this.vaultPath, path.dirname(file));
    return [...folder.split(path.sep), name].filter(Boolean).join('/');
  }
}

function isInVault(folder: string): boolean {
  if (existsSync(path.join(folder, '.obsidian'))) return true;
  const parent = path.dirname(folder);
  return parent !== folder && isInVault(parent);
}
