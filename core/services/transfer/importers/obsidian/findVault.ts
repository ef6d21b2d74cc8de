import { existsSync } from 'node:fs';
import path from 'node:path';

/** The vault that a folder is, or that it is a part of. */
export function findVault(folder: string): string | undefined {
  if (existsSync(path.join(folder, '.obsidian'))) return folder;
  const parent = path.dirname(folder);
  return parent === folder ? undefined : findVault(parent);
}
