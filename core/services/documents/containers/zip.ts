import { buffer } from 'node:stream/consumers';
import { listZipFiles } from '../../../utils/files/listZipFiles';
import { MAX_ENTRY_BYTES, TOO_LARGE_OR_DAMAGED } from '../limits';
import { asBuffer } from './bytes';
import { failAsDamaged } from './failAsDamaged';

/** Names match exactly. An entry is unpacked only when it is read. */
export interface ZipView {
  /** How long each entry is when unpacked. */
  readonly sizes: ReadonlyMap<string, number>;
  has(name: string): boolean;
  read(name: string): Promise<Buffer | null>;
  text(name: string): Promise<string | null>;
}

/** The record at the end of an archive, which tells how long the remark behind it is. */
const END = Buffer.from('PK\x05\x06');
const END_BYTES = 22;

export async function zipOf(bytes: Uint8Array): Promise<ZipView> {
  const { default: yauzl } = await import('yauzl');
  const zip = await yauzl
    .fromBufferPromise(withoutRest(asBuffer(bytes)), { decodeStrings: false })
    .catch(failAsDamaged);
  const entries = await listZipFiles(zip).catch(failAsDamaged);

  async function read(name: string): Promise<Buffer | null> {
    const entry = entries.get(name);
    if (!entry) return null;
    // The reader sees to it that an entry is no longer than it claims.
    if (entry.uncompressedSize > MAX_ENTRY_BYTES) throw new Error(TOO_LARGE_OR_DAMAGED);
    return zip.openReadStreamPromise(entry).then(buffer).catch(failAsDamaged);
  }

  return {
    sizes: new Map(Array.from(entries, ([name, entry]) => [name, entry.uncompressedSize])),
    has: (name) => entries.has(name),
    read,
    async text(name) {
      const contents = await read(name);
      return contents && new TextDecoder(findEncoding(contents)).decode(contents);
    },
  };
}

/** Some web sites send a line break behind a file, which the reader takes for damage. */
function withoutRest(file: Buffer): Buffer {
  const end = file.lastIndexOf(END) + END_BYTES;
  return end < END_BYTES || end > file.length ? file : file.subarray(0, end + file.readUInt16LE(end - 2));
}

/** Some e-books hold XML in UTF-16, which always begins with a mark. */
function findEncoding(contents: Buffer): string {
  const mark = contents.toString('hex', 0, 2);
  if (mark === 'fffe') return 'utf-16le';
  return mark === 'feff' ? 'utf-16be' : 'utf-8';
}
