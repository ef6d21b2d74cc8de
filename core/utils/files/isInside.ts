import path from 'node:path';

/** Whether a path is the folder or lies below it. Links are not followed: where they matter, hand in real paths. */
export function isInside(folder: string, file: string): boolean {
  const way = path.relative(folder, file);
  return way !== '..' && !way.startsWith(`..${path.sep}`) && !path.isAbsolute(way);
}
