import {
  chmodSync,
  chownSync,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { ExternalScene } from '../../../common/types/files/externalFile';
import { setEnabledFileTypes } from './fileTypes';
import { useTestFiles } from './testFiles';

const disk = vi.hoisted(() => ({
  /** Runs when new bytes are written but not yet in their place. */
  beforeFlush: () => {},
  /** Permission bits don't stop a test that runs as root. */
  readOnly: new Set<unknown>(),
}));

vi.mock('node:fs', async (importOriginal) => {
  const fs = await importOriginal<typeof import('node:fs')>();
  return {
    ...fs,
    fsyncSync(descriptor: number) {
      disk.beforeFlush();
      fs.fsyncSync(descriptor);
    },
    accessSync(file: string, mode: number) {
      if (disk.readOnly.has(file) && mode === fs.constants.W_OK) throw new Error('EACCES');
      fs.accessSync(file, mode);
    },
  };
});

const files = useTestFiles();
const hex = (digits: string) => Buffer.from(digits.replaceAll(' ', ''), 'hex');
const elsewhere = () => path.join(files.folder, 'b.txt');

afterEach(() => {
  disk.beforeFlush = () => {};
  disk.readOnly.clear();
  vi.unstubAllGlobals();
});

describe('the encoding and the line ends of the file', () => {
  it.each([
    ['UTF-8', '\n', 'e4b8ad 0a 41', 'e4b8ad e69687 0a 42'],
    ['UTF-8 (BOM)', '\r\n', 'efbbbf e4b8ad 0d0a 41 0a', 'efbbbf e4b8ad e69687 0d0a 42'],
    ['UTF-16 LE', '\r\n', 'fffe 2d4e 0d00 0a00', 'fffe 2d4e 8765 0d00 0a00 4200'],
    ['UTF-16 BE', '\n', 'feff 4e2d 000a', 'feff 4e2d 6587 000a 0042'],
    // Without a mark, UTF-16 looks like UTF-8 with many zeros. Carriage returns alone count as line feeds.
    ['UTF-8', '\n', '4100 0d 4200', 'e4b8ad e69687 0a 42'],
    // What can't be told for sure next time becomes UTF-8.
    ['GB18030', '\r\n', 'd6d0 0d0a', 'e4b8ad e69687 0d0a 42'],
  ])('are kept: %s with %j, %s', (encoding, eol, before, after) => {
    const file = files.open('a.txt', hex(before));
    const read = files.service.readFile(file);
    expect(read).toMatchObject({
      encoding,
      eol,
      writable: true,
      raw: expect.stringMatching(/^[中A\0B\n]+$/),
    });

    const written = files.service.write(file, '中文\r\nB', { expectedRevision: read.revision });
    const kept = { encoding, convertedFrom: null };
    expect(written).toMatchObject(
      encoding === 'GB18030' ? { encoding: 'UTF-8', convertedFrom: encoding } : kept,
    );
    expect(readFileSync(file)).toEqual(hex(after));
  });

  it('are those that it has now, when the user overwrites what another program made of it', () => {
    const file = files.open('a.txt', 'a\nb');
    writeFileSync(file, hex('efbbbf 61 0d0a 62'));
    files.service.write(file, 'c\nd', { force: true });
    expect(readFileSync(file)).toEqual(hex('efbbbf 63 0d0a 64'));
  });

  it.each([
    ['neither UTF-8 nor GB18030', 'e4b8ad ff 41'],
    ['half a character of UTF-16', 'fffe 4100 42'],
    ['damaged UTF-8 behind a mark', 'efbbbf 41 ff'],
  ])('protect a file from saving when they are unclear: %s', (_, bytes) => {
    const file = files.open('a.txt', hex(bytes));
    expect(files.service.read(file)).toMatchObject({
      writable: false,
      raw: expect.stringContaining('\ufffd'),
    });
    expect(() => files.service.write(file, 'text')).toThrow('文件含有无法识别的内容，保存会损坏它');
    expect(readFileSync(file)).toEqual(hex(bytes));
    files.service.write(file, 'the user gave that file up', { force: true });
    expect(files.service.read(file)).toMatchObject({ writable: true, raw: 'the user gave that file up' });
  });

  it.each([
    ['UTF-8 that was cut in its last character', hex('e4bc9a e8aeae e8aeb0 e5bd'), '会议记\ufffd'],
    ['UTF-8 that was cut in its only such character', hex('61 e4bc'), 'a\ufffd'],
    ['UTF-8 with a stray byte', hex('e4bc9a e8aeae ff e8aeb0 e5bd95'), '会议\ufffd记录'],
    // What follows means something in GB18030 too.
    ['"Grüße" of an old Windows', hex('47 72 fc df 65'), undefined],
    ['Big5', hex('b77c c4b3 b04f bffd a141 a455 b667 a7b9 a6a8'), undefined],
    [
      'Korean',
      hex('c8b8 c0c7 20 b1e2 b7cf 3a 20 b4d9 c0bd 20 c1d6 bfa1 20 bcb3 b0e8 b8a6 20 bfcf b7e1'),
      undefined,
    ],
  ])('keep a file as it is whose text is not sure: %s', (_, bytes, text) => {
    const file = files.open('a.txt', bytes);
    const read = files.service.readFile(file);
    expect(read.writable).toBe(false);
    if (text) expect(read).toMatchObject({ encoding: 'UTF-8 (有损)', raw: text });
    expect(() => files.service.write(file, 'text')).toThrow('文件含有无法识别的内容，保存会损坏它');
    expect(readFileSync(file)).toEqual(bytes);
  });

  it('are guessed where the system knows no GB18030', () => {
    const file = files.open('a.txt', hex('d6d0 41'));
    vi.stubGlobal(
      'TextDecoder',
      class extends TextDecoder {
        constructor(...options: ConstructorParameters<typeof TextDecoder>) {
          if (options[0] === 'gb18030') throw new RangeError('unsupported');
          super(...options);
        }
      },
    );
    expect(files.service.read(file)).toMatchObject({
      encoding: 'UTF-8 (有损)',
      raw: '\ufffd\ufffdA',
      writable: false,
    });
  });
});

describe('saving', () => {
  it('reports a file that another program changed, until the user wants it overwritten', () => {
    const file = files.open('a.md', 'old');
    const { revision, modifiedAt } = files.service.readFile(file);
    writeFileSync(file, 'of another program');
    utimesSync(file, 3000, 3000);
    const conflict = { conflict: true, modifiedAt: 3_000_000 };
    expect(files.service.write(file, 'mine', { expectedRevision: revision })).toEqual(conflict);
    expect(files.service.write(file, 'mine', { expectedMtime: modifiedAt })).toEqual(conflict);
    expect(readFileSync(file, 'utf8')).toBe('of another program');

    const saved = files.service.write(file, 'mine', { expectedRevision: revision, force: true });
    const now = files.service.readFile(file);
    expect(now).toMatchObject({ raw: 'mine', size: 4 });
    expect(saved).toMatchObject({ revision: now.revision, modifiedAt: now.modifiedAt, size: 4 });
  });

  it.each([
    ['the same content at another time', 'revision', 5000, false],
    ['a time that is off by rounding', 'mtime', 1, false],
    ['a time that is off by more', 'mtime', 2, true],
    ['no expectation', 'none', 5000, false],
  ])('with %s', (_, expectation, milliseconds, isConflict) => {
    const file = files.open('a.txt', 'old');
    const { revision } = files.service.readFile(file);
    utimesSync(file, 2000, 2000);
    const expectedMtime = 2_000_000 - milliseconds;
    const options = {
      revision: { expectedRevision: revision, expectedMtime },
      mtime: { expectedMtime },
      none: {},
    }[expectation];
    expect('conflict' in files.service.write(file, 'new', options)).toBe(isConflict);
    expect(readFileSync(file, 'utf8')).toBe(isConflict ? 'old' : 'new');
  });

  it.skipIf(process.platform === 'win32')('keeps links and permissions', () => {
    mkdirSync(path.join(files.folder, 'real'));
    const target = files.place('real/b.txt', 'old');
    chmodSync(target, 0o640);
    const link = path.join(files.folder, 'a.txt');
    symlinkSync('real/b.txt', link);
    files.service.open(link);
    files.service.write(link, 'new');
    expect(readlinkSync(link)).toBe('real/b.txt');
    expect(readFileSync(target, 'utf8')).toBe('new');
    expect(statSync(target).mode & 0o777).toBe(0o640);
    expect(readdirSync(path.join(files.folder, 'real'))).toEqual(['b.txt']);
  });

  it.runIf(process.getuid?.() === 0)('keeps owner and group', () => {
    const file = files.open('a.txt', 'old');
    chownSync(file, 1234, 2345);
    files.service.write(file, 'new');
    expect(statSync(file)).toMatchObject({ uid: 1234, gid: 2345 });
  });

  describe('leaves the file as it is', () => {
    it('when it has another name on the disk', () => {
      const file = files.open('a.txt', 'old');
      linkSync(file, elsewhere());
      expect(() => files.service.write(file, 'new', { force: true })).toThrow(
        '文件有多个硬链接，无法安全替换；请另存为独立文件后编辑',
      );
      expect(readFileSync(file, 'utf8')).toBe('old');
    });

    it('when it is read-only', () => {
      const file = files.open('a.txt', 'old');
      disk.readOnly.add(file);
      expect(files.service.read(file)).toMatchObject({ writable: false });
      expect(() => files.service.write(file, 'new', { force: true })).toThrow('文件是只读的，无法保存');
      expect(readFileSync(file, 'utf8')).toBe('old');
    });

    it('when the disk is full', () => {
      const file = files.open('a.txt', 'old');
      disk.beforeFlush = () => {
        throw new Error('ENOSPC: no space left on device');
      };
      expect(() => files.service.write(file, 'new')).toThrow('ENOSPC');
      expect(files.readAll()).toEqual({ 'a.txt': 'old' });
    });

    const expectFailureWhen = (interfere: (file: string) => void) => {
      const file = files.open('a.txt', 'old');
      disk.beforeFlush = () => interfere(file);
      expect(() => files.service.write(file, 'new', { force: true })).toThrow(
        '文件在保存期间被其他程序修改，请重新载入或重试',
      );
    };

    it('when another program writes to it, replaces it or deletes it in the middle of saving', () => {
      expectFailureWhen((file) => writeFileSync(file, 'OLD'));
      expect(files.readAll()).toEqual({ 'a.txt': 'OLD' });

      expectFailureWhen((file) => {
        writeFileSync(elsewhere(), 'old');
        renameSync(elsewhere(), file);
      });
      expect(files.readAll()).toEqual({ 'a.txt': 'old' });

      expectFailureWhen((file) => rmSync(file));
      expect(files.readAll()).toEqual({});
    });

    it.skipIf(process.platform === 'win32')('when another program moves it and leaves a link', () => {
      expectFailureWhen((file) => {
        renameSync(file, elsewhere());
        symlinkSync(elsewhere(), file);
      });
      expect(files.readAll()).toEqual({ 'a.txt': 'old', 'b.txt': 'old' });
    });
  });

  it('goes on for a window whose type of file was switched off meanwhile', () => {
    const file = files.open('a.md', 'old');
    setEnabledFileTypes('text');
    expect(() => files.service.read(file)).toThrow('不支持的文件格式');
    files.service.stageDraft(file, { token: 't', baseRevision: '', format: 'markdown', text: 'new' });
    files.service.write(file, 'new');
    expect(readFileSync(file, 'utf8')).toBe('new');
  });

  it('writes no file of another kind', () => {
    const scene = { elements: [], files: {} };
    expect(() => files.service.write(files.open('a.html', 'old'), 'new')).toThrow('不支持的文件格式');
    expect(() => files.service.write(files.open('a.excalidraw', 'old'), 'new')).toThrow('不支持的文件格式');
    expect(() => files.service.writeWhiteboard(files.open('a.md', 'old'), scene)).toThrow('不是白板文件');
  });
});

describe('saving a whiteboard', () => {
  const scene: ExternalScene = {
    elements: [{ id: 'b', type: 'line' }],
    appState: { viewBackgroundColor: '#000000' },
    files: {},
  };

  it('changes the drawing and keeps what else the file holds', () => {
    const old = {
      mine: [1],
      source: 'x',
      elements: [{ id: 'a' }],
      appState: { viewBackgroundColor: '#fff', grid: 5 },
    };
    const file = files.open('a.excalidraw', Buffer.concat([hex('efbbbf'), Buffer.from(JSON.stringify(old))]));
    const { revision } = files.service.readFile(file);
    const saved = files.service.writeWhiteboard(file, scene, { expectedRevision: revision });
    const expected = {
      mine: [1],
      source: 'x',
      elements: scene.elements,
      appState: { viewBackgroundColor: '#000000', grid: 5 },
      type: 'excalidraw',
      version: 2,
      files: {},
    };
    expect(readFileSync(file, 'utf8')).toBe(JSON.stringify(expected, null, 2));
    expect(saved).toEqual({
      modifiedAt: statSync(file).mtimeMs,
      size: statSync(file).size,
      revision: files.service.readFile(file).revision,
    });
    expect(files.service.writeWhiteboard(file, scene, { expectedRevision: revision })).toMatchObject({
      conflict: true,
    });
  });

  it.each(['{"elements":[]}', '{"files":{}}', '{"elements":[],"files":[]}', 'null'])('refuses %s', (sent) => {
    const file = files.open('a.excalidraw', '{"elements":[]}');
    expect(() => files.service.writeWhiteboard(file, JSON.parse(sent))).toThrow('白板保存数据不完整');
    expect(readFileSync(file, 'utf8')).toBe('{"elements":[]}');
  });
});
