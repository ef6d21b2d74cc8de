import { MB } from '../../../../common/byteSizes';
import { asBuffer } from '../containers/bytes';

export const MAX_IMAGE_BYTES = 15 * MB;
export const MAX_IMAGES_TOTAL = 60 * MB;

/** What a page can show, by extension. The drawings of office files (EMF, WMF) are not among it. */
export const IMAGE_MIME: ReadonlyMap<string, string> = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['gif', 'image/gif'],
  ['webp', 'image/webp'],
  ['bmp', 'image/bmp'],
  ['svg', 'image/svg+xml'],
  ['avif', 'image/avif'],
]);

export function mimeOfName(name: string): string | null {
  return IMAGE_MIME.get(name.slice(name.lastIndexOf('.') + 1).toLowerCase()) ?? null;
}

/** Stands where an image was left out: without it, "已知 x，求 y 的值" would lose its formulas and still look whole. */
export const LEFT_OUT = '［图片］';

/** Bounds the images that one document carries inside its Markdown, and counts those that it has lost. */
export class ImageBudget {
  total = 0;
  /** Images that were left out, for whatever reason. */
  skipped = 0;

  /** Null for an image that can't be shown. */
  dataUrl(bytes: Uint8Array | null | undefined, mime: string | null | undefined): string | null {
    if (!mime || !bytes?.length || !this.admits(bytes.length)) return null;
    this.total += bytes.length;
    return `data:${mime};base64,${asBuffer(bytes).toString('base64')}`;
  }

  /** Whoever knows the size beforehand need not read an image that is too large. */
  admits(size: number): boolean {
    return size <= MAX_IMAGE_BYTES && this.total + size <= MAX_IMAGES_TOTAL;
  }

  /** Counts an image that is not shown, and answers what the text has in its place. */
  leaveOut(): string {
    this.skipped += 1;
    return LEFT_OUT;
  }
}
