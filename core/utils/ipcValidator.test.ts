/*
 * Runs the validators against values they must accept and values they must refuse, the latter with
 * part of the message that the user sees. The image checks need real files, so a temporary folder
 * is filled before the first test and removed after the last. The other checks work on the value
 * alone.
 */
import { mkdirSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import {
  validateArray,
  validateImagePath,
  validateObject,
  validateRelativePath,
  validateString,
  validateUrl,
} from './ipcValidator';

let folder: string;
const at = (place: string) => path.join(folder, place);

beforeAll(() => {
  folder = mkdtempSync(path.join(os.tmpdir(), 'zezar-validator-'));
  // A folder with the name of an image: it passes the check of the extension, so that only
  // isFile() can refuse it.
  mkdirSync(at('sub/shot.png'), { recursive: true });
  for (const name of ['PHOTO.JPG', 'note.txt', 'big.png']) writeFileSync(at(name), 'x');
  // Lengthens the file to one byte above the default limit of 10 MiB without writing that much.
  truncateSync(at('big.png'), 10 * 1024 * 1024 + 1);
});
afterAll(() => rmSync(folder, { recursive: true }));

it('limits texts', () => {
  const longest = 'a'.repeat(10_000);
  expect(validateString(longest, '名称')).toBe(longest);
  expect(validateString(' a ', '名称')).toBe(' a ');
  expect(validateString('', '名称', { allowEmpty: true })).toBe('');
  expect(() => validateString(`${longest}a`, '名称')).toThrow('名称 超出最大长度 10000');
  expect(() => validateString(' \n', '名称')).toThrow('名称 不能为空');
  expect(() => validateString(['a'], '名称')).toThrow('名称 必须是字符串');
});

it('checks lists item by item', () => {
  expect(validateArray(['a', 'b'], 'tags', { itemValidator: validateString })).toEqual(['a', 'b']);
  expect(() => validateArray(['a', 2], 'tags', { itemValidator: validateString })).toThrow(
    'tags[1] 必须是字符串',
  );
  // 1001 is the first length above the default of 1000.
  expect(() => validateArray(new Array(1001).fill(1), 'ids')).toThrow('ids 数量超出限制 1000');
  expect(() => validateArray({ length: 1 }, 'ids')).toThrow('ids 必须是数组');
});

it.each([null, [], 'a', undefined])('does not take %j for a record', (value) => {
  expect(() => validateObject(value, 'options')).toThrow('options 必须是对象');
});

it.each([
  ['ftp://example.com/a', '仅支持 http/https/mailto 协议'],
  ['javascript:alert(1)', '仅支持 http/https/mailto 协议'],
  ['file:///etc/passwd', '仅支持 http/https/mailto 协议'],
  ['example.com', 'URL 格式无效'],
  [new URL('https://example.com'), 'URL 必须是字符串'],
])('refuses the address %s', (url, message) => expect(() => validateUrl(url)).toThrow(message));

it('returns a web address unchanged', () => {
  // The scheme is compared after parsing, which puts it in lower case, but the caller gets back
  // its own text, with capitals and space.
  expect(validateUrl('HTTPS://example.com/a b')).toBe('HTTPS://example.com/a b');
});

describe('relative paths', () => {
  it('returns the shortest form', () => {
    expect(validateRelativePath('views/../dist/./index.js')).toBe(path.join('dist', 'index.js'));
  });

  // Windows forms have to be refused on other systems too, where a backslash is an ordinary
  // character and normalize() leaves "dist\..\..\other" as it is.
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
    expect(validateImagePath(at('sub/../PHOTO.JPG'))).toBe(at('PHOTO.JPG'));
    expect(validateImagePath(at('big.png'), { maxSizeBytes: 20 * 1024 * 1024 })).toBe(at('big.png'));
  });

  // The name with a null character ends in ".png" and so passes the extension check. It is
  // statSync that throws on it, which counts as a missing file.
  it.each([
    ['note.txt', '仅支持 jpg/jpeg/png/gif/bmp/webp 图片'],
    ['none.png', '图片文件不存在'],
    ['PHOTO.JPG\0.png', '图片文件不存在'],
    ['sub/shot.png', '目标不是文件'],
    ['big.png', '图片文件过大'],
  ])('must be an image: %j', (place, message) => expect(() => validateImagePath(at(place))).toThrow(message));
});
