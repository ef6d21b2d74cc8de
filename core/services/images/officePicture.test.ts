/*
 * Places small files in a temporary tree and reads them back by their file address, with the Temp
 * folder of that tree as the only one allowed. Pictures in clip folders come back with the
 * extension that their bytes tell; the refused addresses fail with one and the same message.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, expect, it } from 'vitest';
import { readOfficePicture } from './officePicture';

/**
 * Files hold this signature by default, so that a refusal comes from where they lie, not from
 * their content.
 */
const PNG = Buffer.from('89504e470d0a1a0a00', 'hex');
const folder = mkdtempSync(path.join(tmpdir(), 'zezar-office-'));
const temporary = path.join(folder, 'Temp');
afterAll(() => rmSync(folder, { recursive: true, force: true }));

function place(name: string, content: Uint8Array = PNG): string {
  const file = path.join(temporary, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, content);
  return pathToFileURL(file).href;
}

it.each([
  ['msohtmlclip1/01/clip_image002.jpg', 'ffd8ffe000', '.jpg'],
  ['wps-用户/ksohtml3284/wps1.png', PNG.toString('hex'), '.png'],
  ['lu9152najs.tmp/a b.gif', '474946383961', '.gif'],
])('reads what an Office program has copied: %s', async (name, hex, extension) => {
  const bytes = Buffer.from(hex, 'hex');
  const address = place(name, bytes);
  // The same file by its escaped address, by the unescaped one and with a fourth slash.
  for (const written of [address, decodeURI(address), address.replace('file:///', 'file:////')]) {
    expect(await readOfficePicture(written, [temporary])).toEqual({ bytes, extension });
  }
});

it.each([
  ['what is no picture', () => place('msohtmlclip1/a.png', Buffer.from('secret'))],
  ['what lies elsewhere in the folder', () => place('a.png')],
  ['what lies outside', () => place('../msohtmlclip1/a.png')],
  [
    'what a way leads to',
    () => place('../b.png').replace('/b.png', '/Temp/msohtmlclip1/%2e%2e/%2e%2e/b.png'),
  ],
  [
    'what a link leads to',
    () => {
      // Written first to create the folder and get the address; the link then takes its place. Its
      // target is a recognisable picture, so only the real path gives it away.
      const link = place('msohtmlclip1/link.png');
      place('../c.png');
      rmSync(path.join(temporary, 'msohtmlclip1/link.png'));
      symlinkSync(path.join(folder, 'c.png'), path.join(temporary, 'msohtmlclip1/link.png'));
      return link;
    },
  ],
  ['another computer', () => place('msohtmlclip1/d.png').replace('file:///', 'file://server/')],
  ['a web address', () => 'https://example.org/msohtmlclip1/a.png'],
  ['no address', () => 'file:///%ff'],
])('keeps off %s', async (_, make) => {
  await expect(readOfficePicture(make(), [temporary])).rejects.toThrow('图片文件不存在');
});
