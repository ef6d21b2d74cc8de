const EXTENSIONS: Readonly<Record<string, string>> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/pjpeg': 'jpg',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/svg+xml': 'svg',
  'image/bmp': 'bmp',
  'image/avif': 'avif',
  'image/x-icon': 'ico',
};
const NAMED = /\.(png|jpe?g|webp|gif|svg|bmp|avif|ico)$/i;
/** As some browsers and programs call a JPEG. */
const OTHER_JPEG = /\.(?:jfif|jpe|pjpeg|pjp)$/i;

interface NamedFile {
  readonly type: string;
  readonly name?: string;
}

/** Whether notes can show it as a picture. Others, such as those of some phones, can only be opened by programs of the system. */
export function isShownPicture(file: NamedFile): boolean {
  return findExtension(file) !== undefined;
}

/** A new file name for an image that was pasted or dropped. What the file says about its type outweighs its name. */
export function imageFileFromBlob(file: NamedFile, prefix = 'paste'): string {
  const extension = findExtension(file);
  if (!extension) throw new Error('无法识别图片格式，请使用 PNG、JPEG、WebP 或 GIF 图片');
  return `${prefix}_${Date.now()}_${Math.random().toString(36).slice(2, 8)}.${extension}`;
}

function findExtension({ type, name = '' }: NamedFile): string | undefined {
  if (OTHER_JPEG.test(name)) return 'jpg';
  return EXTENSIONS[type] ?? NAMED.exec(name)?.[1]?.toLowerCase();
}
