import type { PixelPicture } from '../../thread/protocol';
import type { Picture } from '../../types';
import { readPng } from './pngFile';

const HEADER_SIZE = 6;
const ENTRY_SIZE = 16;
const ICON = 1;
const BITMAP_HEADER_SIZE = 40;

export function isIco(file: Buffer): boolean {
  return file.length > HEADER_SIZE && file.readUInt16LE(0) === 0 && file.readUInt16LE(2) === ICON;
}

/** The largest picture of a Windows icon that is a PNG or a bitmap in true colour. Throws when there is none. */
export function readIco(file: Buffer): PixelPicture {
  const entries = Array.from({ length: file.readUInt16LE(4) }, (_, index) => {
    const place = HEADER_SIZE + index * ENTRY_SIZE;
    const start = file.readUInt32LE(place + 12);
    return {
      width: file.readUInt8(place) || 256,
      depth: file.readUInt16LE(place + 6),
      data: file.subarray(start, start + file.readUInt32LE(place + 8)),
    };
  });
  entries.sort((one, other) => other.width - one.width || other.depth - one.depth);
  for (const { data } of entries) {
    const picture = data.readUInt32LE(0) === BITMAP_HEADER_SIZE ? readBitmap(data) : readPng(data);
    if (picture) return picture;
  }
  throw new Error('No readable picture in the icon file');
}

/** Puts several sizes of a picture, each up to 256 pixels wide and high, into one Windows icon. */
export function writeIco(pictures: readonly Pick<Picture, 'getSize' | 'toPng'>[]): Uint8Array {
  const entries = pictures.map((picture) => ({ ...picture.getSize(), png: picture.toPng() }));
  const header = Buffer.alloc(HEADER_SIZE + ENTRY_SIZE * entries.length);
  header.writeUInt16LE(ICON, 2);
  header.writeUInt16LE(entries.length, 4);

  let start = header.length;
  for (const [index, { width, height, png }] of entries.entries()) {
    const place = HEADER_SIZE + index * ENTRY_SIZE;
    header.writeUInt8(width % 256, place); // 256 is written as 0
    header.writeUInt8(height % 256, place + 1);
    header.writeUInt16LE(1, place + 4);
    header.writeUInt16LE(32, place + 6);
    header.writeUInt32LE(png.length, place + 8);
    header.writeUInt32LE(start, place + 12);
    start += png.length;
  }
  return Buffer.concat([header, ...entries.map(({ png }) => png)]);
}

/** A bitmap as icons hold it: rows from the bottom up in blue, green, red, then a mask with a bit for each pixel. */
function readBitmap(data: Buffer): PixelPicture | undefined {
  const width = data.readUInt32LE(4);
  const height = data.readUInt32LE(8) / 2; // the mask counts as a second half
  const depth = data.readUInt16LE(14);
  const isCompressed = data.readUInt32LE(16) !== 0;
  if (isCompressed || (depth !== 32 && depth !== 24)) return undefined;

  const rowSize = Math.ceil((width * depth) / 32) * 4;
  const mask = BITMAP_HEADER_SIZE + rowSize * height;
  const maskRowSize = Math.ceil(width / 32) * 4;
  if (mask > data.length) throw new Error('The picture is cut short');

  // Old icons leave the fourth byte empty and tell by the mask alone what is transparent.
  const hasAlpha =
    depth === 32 &&
    data.subarray(BITMAP_HEADER_SIZE, mask).some((byte, index) => index % 4 === 3 && byte > 0);
  const isMasked = (x: number, row: number) =>
    (data.readUInt8(mask + row * maskRowSize + (x >> 3)) & (0x80 >> (x & 7))) !== 0;

  const pixels = Buffer.alloc(width * height * 4);
  let target = 0;
  for (let row = height - 1; row >= 0; row--) {
    for (let x = 0; x < width; x++) {
      const place = BITMAP_HEADER_SIZE + row * rowSize + (x * depth) / 8;
      pixels.writeUInt8(data.readUInt8(place + 2), target);
      pixels.writeUInt8(data.readUInt8(place + 1), target + 1);
      pixels.writeUInt8(data.readUInt8(place), target + 2);
      const alpha = hasAlpha ? data.readUInt8(place + 3) : isMasked(x, row) ? 0 : 255;
      pixels.writeUInt8(alpha, target + 3);
      target += 4;
    }
  }
  return { width, height, pixels };
}
