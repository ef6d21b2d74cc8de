import { extensionOf } from '../../utils/files/filePaths';

/** Every extension by which a text may name a picture. */
export const IMAGE_EXTENSIONS: readonly string[] = [
  '.png',
  '.jpg',
  '.jpeg',
  '.gif',
  '.bmp',
  '.webp',
  '.svg',
  '.avif',
  '.heic',
  '.ico',
  '.tif',
  '.tiff',
];

/** The types that the program stores as images. Of two extensions for one type, new files get the first. */
const MIME_TYPES: Readonly<Record<string, string>> = {
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.bmp': 'image/bmp',
  '.webp': 'image/webp',
  '.svg': 'image/svg+xml',
};

/** Browsers and some programs have other names for a JPEG. */
export function withUsualName(fileName: string): string {
  return fileName.replace(/\.(?:jfif|jpe|pjpeg|pjp)$/i, '.jpg');
}

export function isSupportedImageType(fileName: string): boolean {
  return extensionOf(fileName) in MIME_TYPES;
}

/** PNG for every other extension: browsers recognise a bitmap by its bytes. */
export function getMimeType(fileName: string): string {
  return MIME_TYPES[extensionOf(fileName)] ?? 'image/png';
}

export function findExtension(mimeType: string): string | undefined {
  return Object.keys(MIME_TYPES).find((extension) => MIME_TYPES[extension] === mimeType);
}

/** By the first bytes, in hexadecimal. */
const STARTS: readonly (readonly [start: RegExp, extension: string])[] = [
  [/^89504e470d0a1a0a/, '.png'],
  [/^ffd8ff/, '.jpg'],
  [/^47494638/, '.gif'],
  [/^424d/, '.bmp'],
  [/^52494646.{8}57454250/, '.webp'],
  [/^.{8}6674797061766966/, '.avif'],
];

/** The extension, with its dot, that fits what a file holds, whatever its name says. Nothing for what is no picture. */
export function recognisePicture(bytes: Buffer): string | undefined {
  const start = bytes.toString('hex', 0, 12);
  return STARTS.find(([pattern]) => pattern.test(start))?.[1];
}

export function toDataUrl(fileName: string, bytes: Buffer): string {
  return `data:${getMimeType(fileName)};base64,${bytes.toString('base64')}`;
}
