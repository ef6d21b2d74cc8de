const EXTENSIONS: Readonly<Record<string, string>> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
  'image/gif': 'gif',
  'image/svg+xml': 'svg',
  'image/bmp': 'bmp',
  'image/avif': 'avif',
};
const NAMED = /\.(png|jpe?g|webp|gif|svg|bmp|avif)$/i;

/** A new file name for an image that was pasted or dropped. What the file says about its type outweighs its name. */
export function imageFileFromBlob(
  file: { readonly type: string; readonly name?: string },
  prefix = 'paste',
): string {
  const extension = EXTENSIONS[file.type] ?? NAMED.exec(file.name ?? '')?.[1]?.toLowerCase();
  if (!extension) throw new Error('无法识别图片格式，请使用 PNG、JPEG、WebP 或 GIF 图片');
  return `${prefix}_${Date.now()}_${Math.random().toString(36).slice(2, 8)}.${extension}`;
}
