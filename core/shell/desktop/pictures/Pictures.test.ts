/*
 * Draws pictures of a few pixels, sends them through PNG or icon bytes, and compares the pixels
 * that come back after cropping, scaling and reading. Broken files go the same way and must end as
 * empty pictures instead of errors.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PNG } from 'pngjs';
import { afterAll, describe, expect, test } from 'vitest';
import { writeIco } from './icoFile';
import { SystemPictures } from './Pictures';

type Colour = readonly [red: number, green: number, blue: number, alpha: number];

const RED: Colour = [255, 0, 0, 255];
const GREEN: Colour = [0, 255, 0, 255];
const BLUE: Colour = [0, 0, 255, 255];
const CLEAR: Colour = [0, 0, 0, 0];

const folder = mkdtempSync(path.join(tmpdir(), 'pictures-'));
afterAll(() => rmSync(folder, { recursive: true }));

const pictures = new SystemPictures();

/**
 * The height follows from the number of pixels: six at a width of 3 make two rows.
 */
function draw(width: number, ...pixels: readonly Colour[]) {
  const png = new PNG({ width, height: pixels.length / width });
  png.data.set(pixels.flat());
  return pictures.fromPng(PNG.sync.write(png));
}

function readFile(bytes: Uint8Array) {
  // One file serves all calls, each overwriting the last. Earlier pictures are unaffected, as
  // their pixels are already in memory.
  const file = path.join(folder, 'picture');
  writeFileSync(file, bytes);
  return pictures.fromFile(file);
}

test('crops to what lies inside', () => {
  const picture = draw(3, RED, GREEN, BLUE, BLUE, RED, GREEN);
  // The area reaches far beyond the picture, so only two pixels of the second row remain.
  expect([...picture.crop({ x: 1, y: 1, width: 9, height: 9 }).toBitmap()]).toEqual([...RED, ...GREEN]);
  // Column 3 is the first one outside a width of 3, so nothing is left.
  expect(picture.crop({ x: 3, y: 0, width: 1, height: 1 }).isEmpty()).toBe(true);
});

test('scales by the average of each area, and clear pixels give it no colour', () => {
  const black: Colour = [0, 0, 0, 255];
  const white: Colour = [255, 255, 255, 255];
  const thirds = draw(3, white, black, white).resize({ width: 2, height: 1 });
  // Each new pixel covers 1.5 old ones, a whole white and half a black: 255 × 1 / 1.5 = 170.
  expect([...thirds.toBitmap()]).toEqual([170, 170, 170, 255, 170, 170, 170, 255]);

  const clearGreen: Colour = [0, 255, 0, 0];
  const edge = draw(2, RED, clearGreen, clearGreen, RED).resize({ width: 1, height: 1 });
  // Half the area is opaque, so alpha is 127.5, stored as 128. Green weighs nothing because its
  // alpha is 0, and red stays at 255.
  expect([...edge.toBitmap()]).toEqual([255, 0, 0, 128]);
});

test('keeps the template mark, which its source does not get', () => {
  const picture = draw(1, RED);
  const template = picture.asTemplate();
  expect(template.resize({ width: 2, height: 2 }).crop({ x: 0, y: 0, width: 1, height: 1 }).isTemplate).toBe(
    true,
  );
  expect(picture.isTemplate).toBe(false);
});

describe('icon files', () => {
  test('give back their largest picture', () => {
    const large = draw(2, RED, GREEN, BLUE, CLEAR);
    // The largest stands in the middle, so its place in the file cannot decide. Its width is
    // stored as 0, which the reader must take for 256.
    const file = writeIco([draw(1, RED), large.resize({ width: 256, height: 256 }), large]);
    expect(readFile(file).getSize()).toEqual({ width: 256, height: 256 });
    expect(readFile(writeIco([draw(1, RED), large])).toBitmap()).toEqual(large.toBitmap());
  });

  // Two by two, from the bottom row up: blue and nothing, then red and green. Rows of the mask take four bytes.
  const mask = [0b01000000, 0, 0, 0, 0, 0, 0, 0];
  // In the second case each fourth byte is 0, so the mask tells what is clear. With 24 bits, two
  // pixels take 6 bytes and the row is padded to 8.
  test.each([
    ['32 bits', 32, [255, 0, 0, 255, 0, 0, 0, 0, 0, 0, 255, 255, 0, 255, 0, 255]],
    ['32 bits without alpha', 32, [255, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 0, 0, 255, 0, 0]],
    ['24 bits, rows padded', 24, [255, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 0, 255, 0, 0, 0]],
  ])('hold bitmaps of %s', (_name, depth, rows) => {
    const picture = readFile(bitmapIcon(2, depth, [...rows, ...mask]));
    expect([...picture.toBitmap()]).toEqual([RED, GREEN, BLUE, CLEAR].flat());
  });
});

test('a file that is missing, cut short or something else is an empty picture', () => {
  const png = draw(1, RED).toPng();
  // Its header promises two by two pixels, but none follow.
  const icon = bitmapIcon(2, 32, []);
  const unreadable = [new Uint8Array(), Buffer.from('text'), png.subarray(0, 40), icon, icon.subarray(0, 30)];
  for (const bytes of unreadable) {
    const picture = readFile(bytes);
    expect(picture.isEmpty()).toBe(true);
    // Scaling must not turn an empty picture into a clear one of 16 by 16.
    expect(picture.resize({ width: 16, height: 16 }).toPng()).toHaveLength(0);
  }
  expect(pictures.fromFile(path.join(folder, 'missing.png')).getSize()).toEqual({ width: 0, height: 0 });
});

/** An icon file with one square bitmap. */
function bitmapIcon(size: number, depth: number, content: readonly number[]): Buffer {
  // File header, one entry and the bitmap's header; the pixels follow at byte 62.
  const file = Buffer.alloc(6 + 16 + 40);
  file.writeUInt16LE(1, 2);
  file.writeUInt16LE(1, 4);
  file.writeUInt8(size, 6);
  file.writeUInt16LE(depth, 12);
  file.writeUInt32LE(40 + content.length, 14);
  // The bitmap starts behind header and entry: 6 + 16 = 22.
  file.writeUInt32LE(22, 18);

  file.writeUInt32LE(40, 22);
  file.writeInt32LE(size, 26);
  // The mask counts as a second half of the height.
  file.writeInt32LE(size * 2, 30);
  file.writeUInt16LE(1, 34);
  file.writeUInt16LE(depth, 36);
  return Buffer.concat([file, Buffer.from(content)]);
}
