import { readFile, stat } from 'node:fs/promises';
import path from 'node:path';
import type { AppAddresses, AppRequest, AppResponse } from '../../shell';
import { getContentType } from '../../shell/contentTypes';
import { fileNotFound, forbidden } from './answers';
import { insideFolder } from './insideFolder';

/** Recordings, attachments and the wallpaper have folders of their own; everything else is an image. */
const FOLDERS = ['audio', 'attachments', 'wallpaper'];

/** Without it the browser runs a file of an unknown type when a page names it as a script. */
const NEVER_A_SCRIPT = { 'X-Content-Type-Options': 'nosniff' };
/** It never changes under its name. */
export const STORED_PICTURE = { ...NEVER_A_SCRIPT, 'Cache-Control': 'public, max-age=31536000' };

interface Storage {
  readonly userDataFolder: string;
  readonly fetchFile: AppAddresses['fetchFile'];
}

/** Serves what the user has stored: images, recordings, attachments, the wallpaper. */
export async function serveStoredFile(
  relativePath: string,
  { headers: requested }: AppRequest,
  { userDataFolder, fetchFile }: Storage,
): Promise<AppResponse> {
  const file = await findFile(relativePath, userDataFolder);
  const type = storedFileType(file);
  if (type.startsWith('audio/')) {
    // Players seek by asking for parts.
    const answer = await fetchFile(file, requested);
    return { ...answer, headers: { ...answer.headers, ...NEVER_A_SCRIPT, 'content-type': type } };
  }
  const isWallpaper = relativePath.startsWith('wallpaper/');
  return {
    status: 200,
    headers: {
      ...STORED_PICTURE,
      'Content-Type': type,
      'Accept-Ranges': 'bytes',
      ...(isWallpaper && { 'Cache-Control': 'no-cache' }),
    },
    body: await readFile(file),
  };
}

async function findFile(relativePath: string, userDataFolder: string): Promise<string> {
  const [first = '', ...rest] = relativePath.split('/');
  const isImage = !FOLDERS.includes(first);
  const folder = path.join(userDataFolder, isImage ? 'images' : first);
  const name = isImage && first !== 'images' ? relativePath : rest.join('/');

  // Notes hold names as they are, and also with escapes for blanks and Chinese letters.
  for (const candidate of new Set([name, decode(name)])) {
    const file = insideFolder(folder, candidate);
    if (!file) throw forbidden();
    if (await stat(file).catch(() => undefined)) return file;
  }
  console.error('[Protocol] 文件不存在:', path.join(folder, name));
  throw fileNotFound();
}

/** Only a picture or a sound: anything else could act as a page of the program. */
function storedFileType(file: string): string {
  const type = getContentType(file);
  return /^(?:image|audio)\//.test(type) ? type : 'application/octet-stream';
}

function decode(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
