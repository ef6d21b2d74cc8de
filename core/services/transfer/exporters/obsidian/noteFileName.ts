import type { BaseProcessor } from '../../BaseProcessor';

const MAX_NAME_BYTES = 200;

/** Without extension; empty for a note without title. */
export function toNoteFileName(
  title: string | null,
  processor: Pick<BaseProcessor, 'sanitizeFileName'>,
): string {
  // Nothing else that a file could be called is a sign of its own in links.
  const linkable = (title ?? '').replace(/[#^[\]]/g, '-');
  return unhide(toShortName(processor.sanitizeFileName(linkable)));
}

/** Under its own name a note such as ".NET" would be hidden in the vault, and no import would find it. */
export function unhide(name: string): string {
  return name.replace(/^\./, '-');
}

/** File systems allow 255 bytes, and a number and an extension follow. */
export function toShortName(name: string): string {
  const bytes = Buffer.from(name);
  if (bytes.length <= MAX_NAME_BYTES) return name;
  return bytes
    .subarray(0, MAX_NAME_BYTES)
    .toString()
    .replace(/\ufffd$/, '')
    .trim();
}
