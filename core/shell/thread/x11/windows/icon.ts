import { SystemPictures } from '../../../desktop/pictures/Pictures';
import { numberProperty, type Property } from '../properties';

/** Task bars make it smaller themselves. A large logo would be too much for one request to the X server. */
const LARGEST_SIZE = 128;

const known = new Map<string, Property | undefined>();

/** Read once: most windows have the same. Nothing when the file holds no picture. */
export function iconProperty(path: string): Property | undefined {
  if (!known.has(path)) known.set(path, readIcon(path));
  return known.get(path);
}

function readIcon(path: string): Property | undefined {
  const picture = new SystemPictures().fromFile(path);
  if (picture.isEmpty()) return undefined;
  const original = picture.getSize();
  const shrink = Math.min(1, LARGEST_SIZE / Math.max(original.width, original.height));
  const width = Math.max(1, Math.round(original.width * shrink));
  const height = Math.max(1, Math.round(original.height * shrink));
  const pixels = Buffer.from(picture.resize({ width, height }).toBitmap());

  const colours = Array.from({ length: width * height }, (_, index) => {
    const colour = pixels.readUInt32BE(index * 4); // red, green, blue, alpha
    return (colour >>> 8) | (colour << 24);
  });
  return numberProperty('_NET_WM_ICON', 'CARDINAL', [width, height, ...colours]);
}
