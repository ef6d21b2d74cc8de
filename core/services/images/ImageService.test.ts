/*
 * Checks how ImageService stores, finds, reads and deletes pictures, with real files in a
 * temporary folder. Pictures are known by paths relative to userData, such as images/a.png, and a
 * path that leaves the images folder must be refused by each method that takes one. No test
 * creates the images folder, though some write into it directly, so they rely on the constructor
 * for it.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ImageService } from './ImageService';

/**
 * The byte 0xff can't occur in UTF-8, so a detour through text would change the data and fail the
 * comparisons.
 */
const BYTES = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0xff]);

let userData: string;
let folder: string;
let service: ImageService;

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  userData = mkdtempSync(path.join(tmpdir(), 'zezar-images-'));
  folder = path.join(userData, 'images');
  // The clock stands still, so the time in the names of two saved files is the same.
  service = new ImageService(folder, () => 1_700_000_000_000);
});

afterEach(() => {
  vi.restoreAllMocks();
  rmSync(userData, { recursive: true, force: true });
});

describe('saving', () => {
  it.each([
    ['照片.PNG', /^images\/1700000000000_[0-9a-f]{32}\.png$/],
    ['clipboard', /^images\/1700000000000_[0-9a-f]{32}$/],
  ])('stores %s under a name of its own', async (fileName, expected) => {
    // Same bytes, name and millisecond: just the 32 hex digits can keep the second file from
    // replacing the first.
    const first = await service.saveImage(BYTES, fileName);
    const second = await service.saveImage(BYTES, fileName);
    expect(first).toMatch(expected);
    expect(second).not.toBe(first);
    expect(readFileSync(path.join(userData, first))).toEqual(BYTES);
  });

  it('copies a file from anywhere', async () => {
    const source = path.join(userData, 'source.bin');
    writeFileSync(source, BYTES);
    const stored = await service.saveImageFromPath(source, 'holiday.jpeg');
    expect(stored).toMatch(/\.jpeg$/);
    expect(readFileSync(path.join(userData, stored))).toEqual(BYTES);
  });

  it('fails in words for the user and leaves nothing behind', async () => {
    await expect(service.saveImage(new Uint8Array(), 'a.png')).rejects.toThrow('保存图片失败');
    const missing = path.join(userData, 'missing.png');
    await expect(service.saveImageFromPath(missing, 'a.png')).rejects.toThrow('保存图片失败');
    expect(readdirSync(folder)).toEqual(['whiteboard']);
  });
});

describe('paths from pages', () => {
  it.each([
    ['images/a.png', 'a.png'],
    ['/images/a.png', 'a.png'],
    ['//images/a.png', 'a.png'],
    ['a.png', 'a.png'],
    ['images//a.png', 'a.png'],
    ['whiteboard/x.png', 'whiteboard/x.png'],
    ['images/whiteboard-preview/../b.png', 'b.png'],
  ])('finds %s', (relativePath, expected) => {
    // None of these files exists, so getImagePath judges the path alone. Dots are allowed as long
    // as the result stays inside: whiteboard-preview/../b.png ends as b.png.
    expect(service.getImagePath(relativePath)).toBe(path.join(folder, expected));
  });

  // The last folder only begins with the same letters.
  it.each([
    '../secret.key',
    'images/../../secret.key',
    '/images/whiteboard/../../secret.key',
    '../images-old/a.png',
  ])('refuses %s, which leaves the folder', async (relativePath) => {
    // The file really exists, so a path that leads to it is refused for where it leads, not
    // because nothing was found.
    const outside = path.join(userData, 'secret.key');
    writeFileSync(outside, 'secret');
    expect(() => service.getImagePath(relativePath)).toThrow('图片文件不存在');
    await expect(service.getBase64(relativePath)).rejects.toThrow('图片文件不存在');
    expect(await service.deleteImage(relativePath)).toBe(false);
    expect(existsSync(outside)).toBe(true);
  });
});

it.each([
  ['a.JPG', 'image/jpeg'],
  ['a.svg', 'image/svg+xml'],
  ['a.heic', 'image/png'],
])('gives %s out as %s', async (name, mimeType) => {
  // The ending decides the type in either case of letters, and .heic shows the fallback to
  // image/png.
  writeFileSync(path.join(folder, name), BYTES);
  expect(await service.getBase64(`images/${name}`)).toBe(
    `data:${mimeType};base64,${BYTES.toString('base64')}`,
  );
});

it('tells a missing picture when reading, and whether it deleted one', async () => {
  const stored = await service.saveImage(BYTES, 'a.png');
  expect(await service.deleteImage(stored)).toBe(true);
  expect(await service.deleteImage(stored)).toBe(false);
  await expect(service.getBase64(stored)).rejects.toThrow('图片文件不存在');
  // A folder is no picture: the answer is false and it stays.
  expect(await service.deleteImage('images/whiteboard')).toBe(false);
  expect(existsSync(path.join(folder, 'whiteboard'))).toBe(true);
});

it('knows the types that the user may choose', () => {
  // The last ending counts, so a.png.exe is refused, as is png without a dot.
  const names = ['a.WebP', 'a.bmp', 'a.tiff', 'a.avif', 'png', 'a.png.exe'];
  expect(names.filter((name) => service.isSupportedImageType(name))).toEqual(['a.WebP', 'a.bmp']);
});
