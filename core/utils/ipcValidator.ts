import { type Stats, statSync } from 'node:fs';
import path from 'node:path';
import { isRecord } from '../../common/isRecord';

// Each check returns the accepted value, or throws a message that the user sees as it is.

export function validateString(
  value: unknown,
  name: string,
  { maxLength = 10_000, allowEmpty = false } = {},
): string {
  if (typeof value !== 'string') throw new Error(`${name} 必须是字符串`);
  if (!allowEmpty && value.trim() === '') throw new Error(`${name} 不能为空`);
  if (value.length > maxLength) throw new Error(`${name} 超出最大长度 ${maxLength}`);
  return value;
}

const IMAGE_EXTENSIONS = ['.jpg', '.jpeg', '.png', '.gif', '.bmp', '.webp'];

/** For an image that the user picked: it may lie anywhere. */
export function validateImagePath(value: unknown, { maxSizeBytes = 10 * 1024 * 1024 } = {}): string {
  const imagePath = path.resolve(readPath(value));
  if (!IMAGE_EXTENSIONS.includes(path.extname(imagePath).toLowerCase())) {
    throw new Error('仅支持 jpg/jpeg/png/gif/bmp/webp 图片');
  }
  const status = readStatus(imagePath);
  if (!status) throw new Error('图片文件不存在');
  if (!status.isFile()) throw new Error('目标不是文件');
  if (status.size > maxSizeBytes) throw new Error('图片文件过大');
  return imagePath;
}

/** For a path inside a folder that the caller joins it to. */
export function validateRelativePath(value: unknown): string {
  const text = readPath(value);
  // "C:a" is not absolute, and yet it leaves the folder on Windows.
  if (path.isAbsolute(text) || path.win32.isAbsolute(text) || /^[a-z]:/i.test(text)) {
    throw new Error('不允许绝对路径');
  }
  const relativePath = path.normalize(text);
  if (relativePath.startsWith('..') || /\.\.[\\/]/.test(relativePath) || relativePath.includes('\0')) {
    throw new Error('不允许路径遍历');
  }
  return relativePath;
}

export function validateUrl(value: unknown): string {
  if (typeof value !== 'string') throw new Error('URL 必须是字符串');
  if (!URL.canParse(value)) throw new Error('URL 格式无效');
  if (!['http:', 'https:', 'mailto:'].includes(new URL(value).protocol)) {
    throw new Error('仅支持 http/https/mailto 协议');
  }
  return value;
}

interface ArrayOptions {
  readonly maxLength?: number;
}

interface ItemOptions<Item> extends ArrayOptions {
  /** Gets each item with its name for messages, such as "ids[2]". */
  readonly itemValidator: (item: unknown, name: string) => Item;
}

export function validateArray(value: unknown, name: string, options?: ArrayOptions): readonly unknown[];
export function validateArray<Item>(
  value: unknown,
  name: string,
  options: ItemOptions<Item>,
): readonly Item[];
export function validateArray(
  value: unknown,
  name: string,
  { maxLength = 1000, itemValidator }: Partial<ItemOptions<unknown>> = {},
): readonly unknown[] {
  if (!Array.isArray(value)) throw new Error(`${name} 必须是数组`);
  if (value.length > maxLength) throw new Error(`${name} 数量超出限制 ${maxLength}`);
  return itemValidator ? value.map((item, index) => itemValidator(item, `${name}[${index}]`)) : value;
}

export function validateObject(value: unknown, name: string): Readonly<Record<string, unknown>> {
  if (!isRecord(value)) throw new Error(`${name} 必须是对象`);
  return value;
}

function readPath(value: unknown): string {
  if (typeof value !== 'string' || value === '') throw new Error('路径不能为空');
  return value;
}

function readStatus(filePath: string): Stats | undefined {
  try {
    return statSync(filePath);
  } catch {
    return undefined; // Missing, unreadable or no possible name at all: there is no file to use.
  }
}
