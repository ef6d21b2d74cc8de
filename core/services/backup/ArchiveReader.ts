import { crc32 } from 'node:zlib';
import type { Entry, ZipFile } from 'yauzl';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { listZipFiles } from '../../utils/files/listZipFiles';

/** An open archive. Its files are streamed, whatever their size, and none that is damaged gets through. */
export class ArchiveReader {
  private constructor(
    private readonly zip: ZipFile,
    private readonly files: ReadonlyMap<string, Entry>,
  ) {}

  static async use<Result>(file: string, work: (archive: ArchiveReader) => Promise<Result>): Promise<Result> {
    const zip = await openZip(file);
    try {
      return await work(new ArchiveReader(zip, await listZipFiles(zip)));
    } finally {
      zip.close();
    }
  }

  /** As whoever made the archive chose them. */
  get names(): readonly string[] {
    return [...this.files.keys()];
  }

  has(name: string): boolean {
    return this.files.has(name);
  }

  async verify(name: string): Promise<void> {
    for await (const _ of this.read(name));
  }

  /** Always as a plain file, so that no entry can be a link that leads a later one outside. */
  extract(name: string, place: string): Promise<void> {
    return writeFileAtomic(place, this.read(name));
  }

  private async *read(name: string): AsyncGenerator<Uint8Array> {
    const entry = this.files.get(name);
    if (!entry) throw new Error(`备份里没有 ${name}`);
    // The library compares only the length.
    let checksum = 0;
    for await (const chunk of await this.zip.openReadStreamPromise(entry)) {
      checksum = crc32(chunk, checksum);
      yield chunk;
    }
    if (checksum !== entry.crc32) throw new Error(`备份里的文件已损坏（${name}）`);
  }
}

async function openZip(file: string): Promise<ZipFile> {
  const { default: yauzl } = await import('yauzl');
  try {
    return await yauzl.openPromise(file, { autoClose: false, decodeStrings: false });
  } catch (cause) {
    // The system's reasons (no such file, no right to read it) help the user; the library's don't.
    if (cause instanceof Error && 'syscall' in cause) throw cause;
    throw new Error('无效的备份文件：不是完整的 ZIP 压缩文件', { cause });
  }
}
