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

/** Bounds the images that one document carries inside its Markdown. */
export class ImageBudget {
  total = 0;
  /** Images that were refused for their size. */
  skipped = 0;

  dataUrl(bytes: Uint8Array | null | undefined, mime: string | null | undefined): string | null {
    if (!mime || !bytes?.length || !this.admits(bytes.length)) return null;
    this.total += bytes.length;
    return `data:${mime};base64,${asBuffer(bytes).toString('base64')}`;
  }

  /** Counts a refusal. Whoever knows the size beforehand need not read an image that is too large. */
  admits(size: number): boolean {
    const fits = size <= MAX_IMAGE_BYTES && this.total + size <= MAX_IMAGES_TOTAL;
    if (!fits) this.skipped += 1;
    return fits;
  }
}
