/*
 * Converts between PNG bytes and plain pixels of four bytes each, by means of pngjs.
 */
import { PNG } from 'pngjs';
import type { PixelPicture } from '../../thread/protocol';

/** Throws when the bytes are no PNG. */
export function readPng(bytes: Uint8Array): PixelPicture {
  const { width, height, data } = PNG.sync.read(Buffer.from(bytes));
  return { width, height, pixels: data };
}

export function writePng({ width, height, pixels }: PixelPicture): Uint8Array {
  const png = new PNG({ width, height });
  // Throws if there are more bytes than width × height × 4.
  png.data.set(pixels);
  return PNG.sync.write(png);
}
