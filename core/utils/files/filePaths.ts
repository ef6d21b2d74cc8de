import { stat } from 'node:fs/promises';
import path from 'node:path';

/** With the dot, in lower case. */
export function extensionOf(file: string): string {
  return path.extname(file).toLowerCase();
}

/** The file's name without its extension. */
export function stemOf(file: string): string {
  return path.parse(file).name;
}

/** Windows would log in there to look for the file. */
export function isOnAnotherComputer(file: string): boolean {
  return /^[\\/]{2}/.test(file);
}

export async function isFile(file: string): Promise<boolean> {
  const status = await stat(file).catch(() => undefined);
  return status?.isFile() === true;
}
