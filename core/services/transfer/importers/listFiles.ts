import { readdir } from 'node:fs/promises';
import path from 'node:path';

interface ListOptions {
  readonly recursive?: boolean;
  /** A folder that can't be listed counts as empty. */
  readonly skipUnreadable?: boolean;
}

/** The files of a folder, depth first. Hidden entries and installed packages are left out; links are not followed. */
export async function listFiles(folder: string, options: ListOptions = {}): Promise<string[]> {
  const { recursive = true, skipUnreadable = false } = options;
  const entries = await readdir(folder, { withFileTypes: true }).catch((error: unknown) => {
    if (skipUnreadable) return [];
    throw error;
  });
  const found: (string | string[])[] = [];
  for (const entry of entries) {
    if (entry.name.startsWith('.') || entry.name === 'node_modules') continue;
    const place = path.join(folder, entry.name);
    if (entry.isFile()) found.push(place);
    else if (entry.isDirectory() && recursive) found.push(await listFiles(place, options));
  }
  return found.flat();
}
