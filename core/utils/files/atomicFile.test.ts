import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { rename } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { writeFileAtomic, writeFileAtomicSync } from './atomicFile';

vi.mock('node:fs', { spy: true });
vi.mock('node:fs/promises', { spy: true });

let folder: string;
let target: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-atomic-'));
  target = path.join(folder, 'queue.json');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

describe.each([
  ['waiting', writeFileAtomic],
  ['blocking', async (file: string, data: string | Uint8Array) => writeFileAtomicSync(file, data)],
])('a %s write', (_, write) => {
  it('replaces the whole file and leaves nothing beside it', async () => {
    writeFileSync(target, 'an old text that was longer');
    await write(target, '新的');
    expect(readFileSync(target, 'utf8')).toBe('新的');
    await write(target, new Uint8Array([0, 255]));
    expect([...readFileSync(target)]).toEqual([0, 255]);
    expect(readdirSync(folder)).toEqual(['queue.json']);
  });

  it('creates the folders on the way', async () => {
    const deep = path.join(folder, 'a', 'b', 'queue.json');
    await write(deep, 'text');
    expect(readFileSync(deep, 'utf8')).toBe('text');
  });

  it('removes its temporary file when the target cannot be replaced', async () => {
    mkdirSync(path.join(target, 'in use'), { recursive: true });
    await expect(write(target, 'text')).rejects.toThrow(/EISDIR|ENOTEMPTY|EPERM|EEXIST/);
    expect(readdirSync(folder)).toEqual(['queue.json']);
  });

  it('saves a file whose name is as long as names can be', async () => {
    const name = `${'记'.repeat(84)}.md`;
    await write(path.join(folder, name), 'text');
    expect(readdirSync(folder)).toEqual([name]);
  });

  it('keeps writes to the same file apart', async () => {
    const texts = ['a', 'b', 'c'].map((letter) => letter.repeat(100_000));
    await Promise.all(texts.map((text) => write(target, text)));
    expect(texts).toContain(readFileSync(target, 'utf8'));
    expect(readdirSync(folder)).toEqual(['queue.json']);
  });
});

it('makes the last check when the new file is complete, and obeys it', () => {
  writeFileSync(target, 'old');
  let prepared: string | undefined;
  const refuse = () => {
    const temporary = readdirSync(folder).find((name) => /^\.queue\.json\.[0-9a-f-]{36}\.tmp$/.test(name));
    prepared = readFileSync(path.join(folder, temporary ?? 'missing'), 'utf8');
    throw new Error('changed meanwhile');
  };
  expect(() => writeFileAtomicSync(target, 'new', { beforeCommit: refuse })).toThrow('changed meanwhile');
  expect(prepared).toBe('new');
  expect(readFileSync(target, 'utf8')).toBe('old');
  expect(readdirSync(folder)).toEqual(['queue.json']);
});

it('tries again on Windows while another program has the file open', async () => {
  const { platform } = process;
  const inUse = Object.assign(new Error('operation not permitted, rename'), { code: 'EPERM' });
  const refuse = () => {
    throw inUse;
  };
  try {
    Object.defineProperty(process, 'platform', { value: 'win32' });
    vi.mocked(rename).mockRejectedValueOnce(inUse).mockRejectedValueOnce(inUse);
    await writeFileAtomic(target, 'one');
    expect(readFileSync(target, 'utf8')).toBe('one');
    vi.mocked(renameSync).mockImplementationOnce(refuse).mockImplementationOnce(refuse);
    writeFileAtomicSync(target, 'two');
    expect(readFileSync(target, 'utf8')).toBe('two');
  } finally {
    Object.defineProperty(process, 'platform', { value: platform });
  }
});

it.skipIf(process.platform === 'win32')('gives the new file the permission bits that are asked for', () => {
  writeFileSync(target, 'old');
  chmodSync(target, 0o644);
  const mask = process.umask(0o077);
  try {
    writeFileAtomicSync(target, 'secret', { mode: 0o600 });
    expect(statSync(target).mode & 0o777).toBe(0o600);
    writeFileAtomicSync(target, 'shared', { mode: 0o664 });
    expect(statSync(target).mode & 0o777).toBe(0o664);
  } finally {
    process.umask(mask);
  }
});
