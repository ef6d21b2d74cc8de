/*
 * Exercises ImageStorageService on real files in a temporary folder made anew for each test, with
 * a fixed clock. The tests also age, damage and list files directly, so the disk is checked along
 * with the answers. The whiteboard folder comes into being only with the service's first
 * operation, so a test must call the service before it touches that folder itself.
 */
import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { WhiteboardImage } from '../../../common/types/notes/whiteboard';
import { ImageStorageService } from './ImageStorageService';

const BASE64 = Buffer.from('a small picture').toString('base64');
/**
 * Taken over the Base64 text, not over the decoded bytes that the file holds.
 */
const DIGEST = createHash('md5').update(BASE64).digest('hex');
const NOW = 1_700_000_000_000;

let userData: string;
let folder: string;
let service: ImageStorageService;

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  userData = mkdtempSync(path.join(tmpdir(), 'zezar-whiteboards-'));
  folder = path.join(userData, 'images', 'whiteboard');
  service = new ImageStorageService(path.join(userData, 'images'), () => NOW);
});

afterEach(() => {
  vi.restoreAllMocks();
  rmSync(userData, { recursive: true, force: true });
});

const picture = (id: string, dataURL: string, mimeType = 'image/png'): WhiteboardImage => ({
  id,
  mimeType,
  dataURL,
  created: 5,
});

// The digest is the same in all cases; only the extension differs. AVIF is no type that gets
// stored under its own extension, so it ends as png, as does a JPEG header without the base64
// mark.
it.each([
  [`data:image/jpeg;base64,${BASE64}`, 'jpg'],
  [`data:IMAGE/SVG+XML;charset=utf-8;base64,${BASE64}`, 'svg'],
  [`data:image/avif;base64,${BASE64}`, 'png'],
  [`data:image/jpeg,${BASE64}`, 'png'],
  [BASE64, 'png'],
])('names %s after its Base64 text', async (dataURL, extension) => {
  expect(await service.saveWhiteboardImage('id', dataURL)).toBe(`${DIGEST}.${extension}`);
  expect(readFileSync(path.join(folder, `${DIGEST}.${extension}`), 'utf8')).toBe('a small picture');
});

it('keeps an SVG that comes as plain text', async () => {
  // The escape %3C must become <, while the percent sign after 100 stays. Decoding the whole text
  // at once would throw on it.
  const fileName = await service.saveWhiteboardImage('id', 'data:image/svg+xml;utf8,%3Csvg width="100%"/>');
  expect(readFileSync(path.join(folder, fileName), 'utf8')).toBe('<svg width="100%"/>');
  expect(path.extname(fileName)).toBe('.svg');
});

it('writes a picture again only when its file is damaged', async () => {
  const dataURL = `data:image/png;base64,${BASE64}`;
  const file = path.join(folder, await service.saveWhiteboardImage('first', dataURL));
  // Seconds here, milliseconds in mtimeMs: 1000 becomes 1,000,000. Had the second save written the
  // file, the time would be the present.
  utimesSync(file, 1000, 1000);
  expect(await service.saveWhiteboardImage('second', dataURL)).toBe(path.basename(file));
  expect(statSync(file).mtimeMs).toBe(1_000_000);

  writeFileSync(file, 'a small');
  await service.saveWhiteboardImage('third', dataURL);
  expect(readFileSync(file, 'utf8')).toBe('a small picture');
  expect(readdirSync(folder)).toHaveLength(1);
});

it('gives a whiteboard back what it stored', async () => {
  const images = {
    one: picture('one', `data:image/png;base64,${BASE64}`),
    same: picture('same', `data:image/png;base64,${BASE64}`),
  };
  const fileMap = await service.saveWhiteboardImages({ ...images, unloaded: picture('unloaded', '') });
  const ref = { fileName: `${DIGEST}.png`, mimeType: 'image/png', created: 5 };
  expect(fileMap).toEqual({ one: ref, same: ref });

  const embedded = picture('old', 'data:image/gif;base64,AAAA', 'image/gif');
  const missing = { ...ref, fileName: 'missing.png' };
  // Resolves to the secret.png written below. As that file exists, its absence from the result
  // shows that the path was refused, not that nothing was found.
  const outside = { ...ref, fileName: '../../secret.png' };
  writeFileSync(path.join(userData, 'secret.png'), 'secret');
  expect(await service.loadWhiteboardImages({ ...fileMap, renamed: embedded, missing, outside })).toEqual({
    ...images,
    renamed: { ...embedded, id: 'renamed' },
  });
});

it('fails as a whole when one picture of a whiteboard is empty, and keeps the others', async () => {
  const save = service.saveWhiteboardImages({
    one: picture('one', `data:image/png;base64,${BASE64}`),
    two: picture('two', 'data:image/png;base64,'),
    three: picture('three', 'data:image/png;base64,BBBB'),
  });
  await expect(save).rejects.toThrow('画布图片保存失败（1 个）：two: 画布图片内容为空');
  // These are one and three. Each save catches its own error, so the batch rejects only after all
  // have ended and the count is settled.
  expect(readdirSync(folder)).toHaveLength(2);
});

it('deletes files of its own folder only, and never fails', async () => {
  const fileName = await service.saveWhiteboardImage('id', BASE64);
  const note = path.join(userData, 'images', 'note.png');
  writeFileSync(note, 'picture of a note');
  const ref = { mimeType: 'image/png', created: 5 };
  // The last two lead to the same note: one by a parent step, one because path.resolve drops the
  // folder before an absolute path. Both errors are logged, not thrown.
  await service.deleteWhiteboardImages({
    stored: { ...ref, fileName },
    gone: { ...ref, fileName: 'gone.png' },
    outside: { ...ref, fileName: '../note.png' },
    absolute: { ...ref, fileName: note },
  });
  expect(readdirSync(folder)).toEqual([]);
  expect(existsSync(note)).toBe(true);
});

it('counts what it holds', async () => {
  const places = { storageDir: path.join(userData, 'images'), whiteboardDir: folder };
  expect(await service.getStorageStats()).toEqual({
    totalFiles: 0,
    totalSize: 0,
    totalSizeMB: '0.00',
    ...places,
  });
  // This is 1.5 times 1,048,576. The ten bytes of the next file show in totalSize but vanish when
  // megabytes are rounded.
  writeFileSync(path.join(folder, 'a.png'), Buffer.alloc(1_572_864));
  writeFileSync(path.join(folder, 'b.png'), Buffer.alloc(10));
  expect(await service.getStorageStats()).toMatchObject({
    totalFiles: 2,
    totalSize: 1_572_874,
    totalSizeMB: '1.50',
  });
});
