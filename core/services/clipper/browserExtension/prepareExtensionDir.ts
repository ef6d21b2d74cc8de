import { createHash } from 'node:crypto';
import { cpSync, existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import { getShell } from '../../../shell';
import { jsonOrNothing } from '../../../utils/jsonOrNothing';

const MANIFEST = 'manifest.json';
const MARKER = '.zezar-installed-version';

/** Browsers cannot always read the program's own folder, so they get a copy. Answers the folder to load; never fails. */
export function prepareExtensionDir(
  userDataFolder: string,
  programVersion = '',
  source = findSource(),
): string {
  const target = findCopy(userDataFolder);
  try {
    const manifest = jsonOrNothing(readIfThere(source, MANIFEST));
    const marker = `${(isRecord(manifest) && manifest.version) || ''}+${programVersion}+${hashFiles(source)}`;
    if (readIfThere(target, MARKER).trim() !== marker || !existsSync(path.join(target, MANIFEST))) {
      // Over the old copy: a browser drops an extension whose folder vanishes.
      cpSync(source, target, { recursive: true });
      writeFileSync(path.join(target, MARKER), marker);
    }
    return target;
  } catch (error) {
    console.warn('[Clipper] 准备扩展目录失败，改用应用内目录：', errorMessage(error));
    return source;
  }
}

/** For the browsers that have loaded the copy: they take the new one over at their next start. */
export function renewExtensionDir(userDataFolder: string, programVersion: string, source?: string): void {
  if (existsSync(findCopy(userDataFolder))) prepareExtensionDir(userDataFolder, programVersion, source);
}

function findCopy(userDataFolder: string): string {
  return path.join(userDataFolder, 'browser-extension', 'zezar-clipper');
}

function findSource(): string {
  const { resourcesFolder, programFolder } = getShell().program;
  const inside = (root: string) => path.join(root, 'extensions', 'chrome-clipper');
  return inside(existsSync(path.join(inside(resourcesFolder), MANIFEST)) ? resourcesFolder : programFolder);
}

/** Between two versions the files change, too. */
function hashFiles(folder: string): string {
  const hash = createHash('sha256');
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
    const file = path.join(folder, name);
    if (statSync(file).isFile()) hash.update(name).update(readFileSync(file));
  }
  return hash.digest('hex').slice(0, 16);
}

function readIfThere(folder: string, name: string): string {
  const file = path.join(folder, name);
  return existsSync(file) ? readFileSync(file, 'utf8') : '';
}
