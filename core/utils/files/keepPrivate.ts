import { chmodSync, lstatSync, mkdirSync, readdirSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';

/** Where the program keeps what the user wrote. */
const OWN_FOLDERS =
  'attachments audio backups database external-file-drafts images logs unfinished-recordings wallpaper'.split(
    ' ',
  );

/**
 * Makes the data folder, and closes it to other users also when it was there before: that covers all that is ever written in
 * it. Where others keep files in it too, they don't lose their way to them: then the program's own folders are closed.
 */
export function keepPrivate(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Windows keeps others out of the user's folders by itself.
  if (process.platform === 'win32') return;
  const closed = isShared(folder) ? OWN_FOLDERS.map((name) => path.join(folder, name)) : [folder];
  for (const place of closed) close(place);
}

function isShared(folder: string): boolean {
  const places = [folder, ...readdirSync(folder).map((name) => path.join(folder, name))];
  const user = process.getuid?.();
  return places.some((place) => (lstatSync(place, { throwIfNoEntry: false })?.uid ?? user) !== user);
}

function close(folder: string): void {
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    if (lstatSync(folder).mode & 0o077) chmodSync(folder, 0o700);
  } catch (error) {
    console.warn(`${folder} 的权限无法收紧:`, errorMessage(error));
  }
}
