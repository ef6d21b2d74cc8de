import { readFileSync } from 'node:fs';
import path from 'node:path';

const DIRECTORIES = {
  desktop: { key: 'XDG_DESKTOP_DIR', usual: 'Desktop' },
  documents: { key: 'XDG_DOCUMENTS_DIR', usual: 'Documents' },
  downloads: { key: 'XDG_DOWNLOAD_DIR', usual: 'Downloads' },
  pictures: { key: 'XDG_PICTURES_DIR', usual: 'Pictures' },
} as const;

/** Linux: the user's own folders, which have translated names and can be moved. */
export function findUserDirectory(
  name: keyof typeof DIRECTORIES,
  home: string,
  configFolder: string,
): string {
  const { key, usual } = DIRECTORIES[name];
  const configured = readValue(readIfThere(path.join(configFolder, 'user-dirs.dirs')), key);
  if (configured?.startsWith('$HOME')) return path.join(home, configured.slice('$HOME'.length));
  return configured && path.isAbsolute(configured) ? configured : path.join(home, usual);
}

function readIfThere(file: string): string {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return ''; // many systems have none
  }
}

/** The file is written for a shell: `XDG_DESKTOP_DIR="$HOME/桌面"`. */
function readValue(text: string, key: string): string | undefined {
  const lines = text.matchAll(new RegExp(`^\\s*${key}\\s*=\\s*"((?:[^"\\\\]|\\\\.)*)"`, 'gm'));
  const last = [...lines].at(-1)?.[1];
  return last?.replace(/\\(.)/g, '$1');
}
