import path from 'node:path';

/** The file that a path names inside a folder; nothing when it leads out of it. */
export function insideFolder(folder: string, relativePath: string): string | undefined {
  const file = path.resolve(folder, relativePath);
  const way = path.relative(folder, file);
  const isInside = way !== '..' && !way.startsWith(`..${path.sep}`) && !path.isAbsolute(way);
  return isInside ? file : undefined;
}
