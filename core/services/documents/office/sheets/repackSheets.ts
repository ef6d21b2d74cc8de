import type { ZipView } from '../../containers/zip';
import { MAX_ENTRY_BYTES, TOO_LARGE_OR_DAMAGED } from '../../limits';
import { TEXT_ENTRIES } from './markRaisedCells';

/** Pictures and embedded files hold no cells. */
const WANTED = /(\.xml|\.rels|\.vml|^mimetype)$/i;

/**
 * The workbook's XML in an archive without compression. The spreadsheet library unpacks every entry at once and to
 * any length, so it is only handed what has been unpacked within the limit.
 */
export async function repackSheets(zip: ZipView): Promise<Buffer> {
  const wanted = Array.from(zip.sizes).filter(([name]) => WANTED.test(name));
  const total = wanted.reduce((sum, [, size]) => sum + size, 0);
  if (total > MAX_ENTRY_BYTES) throw new Error(TOO_LARGE_OR_DAMAGED);

  const { CFB } = await import('@e965/xlsx');
  const archive: unknown = CFB.utils.cfb_new();
  // "unsafe" only spares sorting all entries anew after each one.
  for (const [name] of wanted) {
    CFB.utils.cfb_add(archive, name, await readEntry(zip, name), { unsafe: true });
  }
  return CFB.write(archive, { fileType: 'zip', type: 'buffer', compression: false });
}

async function readEntry(zip: ZipView, name: string): Promise<Buffer | null> {
  const markRaised = TEXT_ENTRIES.get(name);
  const text = markRaised && (await zip.text(name));
  return text ? Buffer.from(markRaised(text)) : zip.read(name);
}
