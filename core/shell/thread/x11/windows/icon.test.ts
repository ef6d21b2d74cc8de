/*
 * Writes a real PNG to a temporary folder, checks the size and the first pixel of the property
 * made from it, and then asks for a file that does not exist.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { PNG } from 'pngjs';
import { expect, it } from 'vitest';
import { iconProperty } from './icon';

it('gives an icon as the window manager reads it: small, and alpha before red, green and blue', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-icon-'));
  const file = path.join(folder, 'icon.png');
  const png = new PNG({ width: 512, height: 256 });
  png.data.fill(Buffer.from([0x11, 0x22, 0x33, 0xff]));
  writeFileSync(file, PNG.sync.write(png));

  const { data } = iconProperty(file) ?? {};
  const numbers = Array.from({ length: 3 }, (_, index) => data?.readUInt32LE(index * 4));
  // The factor 128 / 512 makes 512 × 256 into 128 × 64.
  expect(numbers).toEqual([128, 64, 0xff112233]);
  expect(data).toHaveLength((2 + 128 * 64) * 4);
  expect(iconProperty(path.join(folder, 'missing.png'))).toBeUndefined();
  rmSync(folder, { recursive: true });
});
