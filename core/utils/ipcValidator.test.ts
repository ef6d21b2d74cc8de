import { mkdirSync, mkdtempSync, rmSync, symlinkSync, truncateSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import {
  validateArray,
  validateId,
  validateImagePath,
  validateObject,
  validatePath,
  validateRelativePath,
  validateString,
  validateUrl,
} from './ipcValidator';

/** Holds `data`, the user-data folder, and `outside`, which no page may reach. */
let folder: string;
const at = (place: string) => path.join(folder, place);

beforeAll(() => {
  folder = mkdtempSync(path.join(os.tmpdir(), 'zezar-validator-'));
  for (const name of ['data/images/sub', 'data/images-old', 'outside/disk', 'outside/shot.png']) {
    mkdirSync(at(name), { recursive: true });
  }
  for (const name of ['data/images/a.png', 'outside/PHOTO.JPG', 'outside/note.txt', 'outside/big.png']) {
    writeFileSync(at(name), 'x');
  }
  truncateSync(at('outside/big.png'), 10 * 1024 * 1024 + 1);
  symlinkSync(at('outside'), at('data/images/out'));
  symlinkSync(at('outside/new.png'), at('data/images/nowhere.png'));
  symlinkSync(at('data/images/loop'), at('data/images/loop'));
  symlinkSync(at('outside/disk'), at('data/audio'));
  installShell(createRecordingShell(at('data')).shell);
});
afterAll(() => {
  installShell();
  rmSync(folder, { recursive: true });
});

describe('texts and ids', () => {
  it.each<[unknown, number | string]>([
    ['42', 42],
    ['007', 7],
    ['0', 0],
    [3.9, 3],
    ['9007199254740991', Number.MAX_SAFE_INTEGER],
    ['0f8fad5b-d9cb-469f-a165-70867728950e', '0f8fad5b-d9cb-469f-a165-70867728950e'],
    ['-1', '-1'],
  ])('reads the id %j as %j', (value, id) => expect(validateId(value)).toBe(id));

  it.each([
    0,
    -1,
    Number.NaN,
    Number.POSITIVE_INFINITY,
    '',
    '9007199254740993',
    '9'.repeat(400),
    'a'.repeat(201),
    null,
  ])('refuses the id %j', (value) => expect(() => validateId(value, 'noteId')).toThrow('noteId 格式无效'));

  it('limits texts', () => {
    const longest = 'a'.repeat(10_000);
    expect(validateString(longest, '名称')).toBe(longest);
    expect(validateString(' a ', '名称')).toBe(' a ');
    expect(validateString('', '名称', { allowEmpty: true })).toBe('');
    expect(() => validateString(`${longest}a`, '名称')).toThrow('名称 超出最大长度 10000');
    expect(() => validateString(' \n', '名称')).toThrow('名称 不能为空');
    expect(() => validateString(['a'], '名称')).toThrow('名称 必须是字符串');
  });
});

it('checks lists item by item', () => {
  expect(validateArray(['1', 2], 'ids', { itemValidator: validateId })).toEqual([1, 2]);
  expect(() => validateArray([1, -2], 'ids', { itemValidator: validateId })).toThrow('ids[1] 格式无效');
  expect(() => validateArray(new Array(1001).fill(1), 'ids')).toThrow('ids 数量超出限制 1000');
  expect(() => validateArray({ length: 1 }, 'ids')).toThrow('ids 必须是数组');
});

it.each([null, [], 'a', undefined])('does not take %j for a record', (value) => {
  expect(() => validateObject(value, 'options')).toThrow('options 必须是对象');
});

it.each([
  ['ftp://example.com/a', '仅支持 http/https 协议'],
  ['javascript:alert(1)', '仅支持 http/https 协议'],
  ['file:///etc/passwd', '仅支持 http/https 协议'],
  ['example.com', 'URL 格式无效'],
  [new URL('https://example.com'), 'URL 必须是字符串'],
])('refuses the address %s', (url, message) => expect(() => validateUrl(url)).toThrow(message));

it('returns a web address unchanged', () => {
  expect(validateUrl('HTTPS://example.com/a b')).toBe('HTTPS://example.com/a b');
});

describe('relative paths', () => {
  it('returns the shortest form', () => {
    expect(validateRelativePath('views/../dist/./index.js')).toBe(path.join('dist', 'index.js'));
  });

  it.each([
    ['', '路径不能为空'],
    [7, '路径不能为空'],
    ['/etc/passwd', '不允许绝对路径'],
    ['C:\\Windows\\win.ini', '不允许绝对路径'],
    ['c:win.ini', '不允许绝对路径'],
    ['\\\\server\\share', '不允许绝对路径'],
    ['dist/../../other', '不允许路径遍历'],
    ['dist\\..\\..\\other', '不允许路径遍历'],
    ['..', '不允许路径遍历'],
    ['index.js\0.png', '不允许路径遍历'],
  ])('refuses %j', (value, message) => expect(() => validateRelativePath(value)).toThrow(message));
});

describe('picked images', () => {
  it('may lie anywhere', () => {
    expect(validateImagePath(at('outside/sub/../PHOTO.JPG'))).toBe(at('outside/PHOTO.JPG'));
    expect(validateImagePath(at('outside/big.png'), { maxSizeBytes: 20 * 1024 * 1024 })).toBe(
      at('outside/big.png'),
    );
  });

  it.each([
    ['outside/note.txt', '仅支持 jpg/jpeg/png/gif/bmp/webp 图片'],
    ['outside/none.png', '图片文件不存在'],
    ['outside/PHOTO.JPG\0.png', '图片文件不存在'],
    ['outside/shot.png', '目标不是文件'],
    ['outside/big.png', '图片文件过大'],
  ])('must be an image: %j', (place, message) => expect(() => validateImagePath(at(place))).toThrow(message));
});

describe('paths of stored files', () => {
  it.each(['data/images', 'data/images/a.png', 'data/images/sub/new.png', 'data/audio/new.webm'])(
    'may be %s',
    (place) => expect(validatePath(at(place))).toBe(at(place)),
  );

  it.each([
    'data/zezar.log',
    'data/images-old/a.png',
    'data/images/../../outside/note.txt',
    'data/images/out/note.txt',
    'data/images/nowhere.png',
    'data/images/loop',
    'data/images/a\0.png',
  ])('may not be %j', (place) => expect(() => validatePath(at(place))).toThrow('路径不在允许范围内'));
});
