import { asBuffer } from '../containers/bytes';

const PICTURE = /\/Subtype\s*\/Image(?![A-Za-z])/g;
/** One that only tells where another is transparent. */
const MASK = /\/S?Mask\s+(\d+)\s+\d+\s+R/g;

/**
 * How many pictures a file holds. What describes them is never compressed; to have the extractor look for them, it
 * would have to decode them all.
 */
export function countPictures(bytes: Uint8Array): number {
  const source = asBuffer(bytes).toString('latin1');
  const masks = new Set(Array.from(source.matchAll(MASK), ([, number]) => number));
  return Math.max(0, Array.from(source.matchAll(PICTURE)).length - masks.size);
}
