import { createHash } from 'node:crypto';
import { mkdir } from 'node:fs/promises';
import { homedir, tmpdir } from 'node:os';
import path from 'node:path';
import { makeFolderOfProcess } from '../../temporaryFolders';
import { isConfined } from './findBrowser.mjs';

// The browser must reach what the core puts there, and may write there itself.

/** The only such place for a confined browser: it sees neither hidden folders nor the real folder for temporary files. */
export const confinedPlace = () => path.join(homedir(), 'snap', 'chromium', 'common');

/** For the profile of the browser that shows the windows: with the program's data, if that is allowed. */
export function findProfileFolder(program: string, userDataFolder: string): string {
  if (!isConfined(program)) return path.join(userDataFolder, 'browser');
  // Two data folders may have the same name, but never one profile.
  const mark = createHash('sha256').update(userDataFolder).digest('hex').slice(0, 8);
  return path.join(confinedPlace(), `${path.basename(userDataFolder)}-${mark}`);
}

export async function makeTemporaryFolder(program: string, prefix: string): Promise<string> {
  const place = isConfined(program) ? confinedPlace() : tmpdir();
  await mkdir(place, { recursive: true });
  return makeFolderOfProcess(place, prefix);
}
