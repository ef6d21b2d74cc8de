import { lstat, readdir } from 'node:fs/promises';
import path from 'node:path';

/** The file itself, or all files below a folder. */
export async function listFiles(place: string): Promise<{ readonly file: string; readonly size: number }[]> {
  const stats = await lstat(place);
  if (!stats.isDirectory()) return [{ file: place, size: stats.size }];
  const names = await readdir(place);
  return (await Promise.all(names.map((name) => listFiles(path.join(place, name))))).flat();
}
