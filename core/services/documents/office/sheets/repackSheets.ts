import type { ZipView } from '../../containers/zip';
import { MAX_ENTRY_BYTES, TOO_LARGE_OR_DAMAGED } from '../../limits';
import { LEFT_OUT } from '../../textUtils';
import { TEXT_ENTRIES } from './markRaisedCells';

/** Pictures and embedded files hold no cells. */
const WANTED = /(\.xml|\.rels|\.vml|^mimetype)$/i;

const SHEET = /^xl\/worksheets\//;
/** Excel writes a picture that lies in a cell as an error, for programs that don't know the data behind it. */
const DATA = ' vm="';
const ERROR = /(<c\s[^<>]*)>(<v>)#VALUE!(?=<\/v>)/g;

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
  if (text) return Buffer.from(markRaised(text));
  const contents = await zip.read(name);
  return SHEET.test(name) && contents?.includes(DATA) ? Buffer.from(markPictures(`${contents}`)) : contents;
}

function markPictures(xml: string): string {
  return xml.replace(ERROR, (error, cell: string, value: string) =>
    cell.includes(DATA) ? `${cell.replace(' t="e"', ' t="str"')}>${value}${LEFT_OUT}` : error,
  );
}
