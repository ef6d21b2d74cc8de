import { existsSync, readdirSync, statSync } from 'node:fs';
import path from 'node:path';
import { isSupportedImageType } from './imageTypes';

/** A stored picture. */
export interface ImageFileInfo {
  readonly name: string;
  readonly path: string;
  /** `images/<name>` or `images/whiteboard/<name>`, as on the server. */
  readonly relativePath: string;
  /** Bytes. */
  readonly size: number;
  /** Milliseconds since the epoch. */
  readonly mtime: number;
  readonly directory: 'images' | 'whiteboard';
}

/** The pictures of notes and those of whiteboards, without the previews. */
export function listImageFiles(imagesFolder: string): readonly ImageFileInfo[] {
  return [
    ...listFolder(imagesFolder, 'images', 'images'),
    ...listFolder(path.join(imagesFolder, 'whiteboard'), 'whiteboard', 'images/whiteboard'),
  ];
}

function listFolder(
  folder: string,
  directory: ImageFileInfo['directory'],
  relativeFolder: string,
): ImageFileInfo[] {
  if (!existsSync(folder)) return [];
  return readdirSync(folder)
    .filter(isSupportedImageType)
    .flatMap((name) => {
      const file = path.join(folder, name);
      const status = statSync(file, { throwIfNoEntry: false });
      if (!status?.isFile()) return [];
      const { size, mtimeMs: mtime } = status;
      return [{ name, path: file, relativePath: `${relativeFolder}/${name}`, size, mtime, directory }];
    });
}
