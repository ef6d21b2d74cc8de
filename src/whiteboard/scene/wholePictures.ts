import type { WhiteboardImage } from '../../../common/types/notes/whiteboard';
import { readAsDataUrl } from '../../utils/media/readAsDataUrl';
import { forComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';
import { addFiles } from './photos/componentImages';
import type { LoadedPicture } from './photos/readPhotos';

/** Gives a new picture a file of its own, so that no draft and no save has to carry it. */
export type StorePicture = (picture: WhiteboardImage) => Promise<void>;

/** With every pixel. */
export async function readPicture(file: File, store?: StorePicture): Promise<WhiteboardImage> {
  const [id, dataURL] = await Promise.all([identify(file), readAsDataUrl(file)]);
  const picture = { id, dataURL, mimeType: file.type, created: Date.now() };
  await store?.(picture);
  return picture;
}

export function addPicture(api: DrawingApi, picture: WhiteboardImage): void {
  addPictures(api, [{ picture }]);
}

export function addPictures(api: DrawingApi, pictures: readonly LoadedPicture[]): void {
  const files = Object.fromEntries(pictures.map(({ picture }) => [picture.id, picture]));
  const images = new Map(pictures.map(({ picture, image }) => [picture.id, image]));
  addFiles(api, Object.values(forComponent({ files }).files), images);
}

/**
 * For the component, which asks for the id of a picture before it shrinks it for good or refuses it for its size. It leaves one
 * alone that it already holds, so it gets the whole picture first.
 */
export async function identifyPicture(
  api: DrawingApi | undefined,
  file: File,
  store?: StorePicture,
): Promise<string> {
  const picture = await readPicture(file, store);
  if (api) addPicture(api, picture);
  return picture.id;
}

/** The same picture has the same id, on each board. */
async function identify(file: File): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-1', await file.arrayBuffer()));
  return Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
}
