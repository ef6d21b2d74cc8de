import path from 'node:path';
import { unescape as decodePercent } from 'node:querystring';
import { type XmlDocument, xmlDocument } from '../../../utils/xml';
import type { ZipView } from '../containers/zip';
import { type ImageBudget, mimeOfName } from '../textUtils';

export async function xmlEntry(zip: ZipView, name: string): Promise<XmlDocument | null> {
  const text = await zip.text(name);
  return text ? xmlDocument(text) : null;
}

/** The entry that a path names when it stands in the entry `from`. */
export function entryBeside(from: string, target: string): string {
  return target.startsWith('/') ? target.slice(1) : path.posix.join(path.posix.dirname(from), target);
}

/** The same for an address, in which a percent sign that escapes nothing stands for itself. */
export function entryAtAddress(from: string, address: string): string {
  return entryBeside(from, decodePercent(address));
}

/** Whether a picture is one that a page can show. */
export function canInline(zip: ZipView, name: string): boolean {
  return mimeOfName(name) !== null && Boolean(zip.sizes.get(name));
}

/** Null for a picture that is left out. One that is too large is not even unpacked. */
export async function inlineEntry(zip: ZipView, name: string, budget: ImageBudget): Promise<string | null> {
  const mime = mimeOfName(name);
  const size = zip.sizes.get(name);
  return mime && size && budget.admits(size) ? budget.dataUrl(await zip.read(name), mime) : null;
}

/** The picture as a block of Markdown, or what stands in its place. */
export async function pictureBlock(zip: ZipView, name: string, budget: ImageBudget): Promise<string> {
  const address = await inlineEntry(zip, name, budget);
  return address ? `![](${address})` : budget.leaveOut();
}
