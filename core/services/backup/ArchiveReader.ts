import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { crc32 } from 'node:zlib';
import type { Entry, ZipFile } from 'yauzl';
import { errorMessage } from '../../../common/errorMessage';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { listZipFiles } from '../../utils/files/listZipFiles';

/** What failed is the archive, and not the place where its files go. */
export class UnreadableArchive extends Error {}

/** Its end is missing, or it never was an archive. */
export class IncompleteArchive extends Error {}

/** An open archive. Its files are streamed, whatever their size, and none that is damaged gets through. */
export class ArchiveReader {
  private constructor(
    private readonly zip: ZipFile,
    private readonly files: ReadonlyMap<string, Entry>,
  ) {}

  static async use<Result>(file: string, work: (archive: ArchiveReader) => Promise<Result>): Promise<Result> {
    const zip = await orRefuse(openZip(file));
    try {
      return await work(new ArchiveReader(zip, await orRefuse(listZipFiles(zip))));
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

  /** In bytes. An entry that holds more than it says is refused when it is read. */
  sizeOf(name: string): number {
    return this.files.get(name)?.uncompressedSize ?? 0;
  }

  /** Whether a file has the content of the entry. One that can't be read has not. */
  async isSame(name: string, file: string): Promise<boolean> {
    const entry = this.files.get(name);
    try {
      const status = await stat(file);
      if (!status.isFile() || status.size !== entry?.uncompressedSize) return false;
      let checksum = 0;
      for await (const chunk of createReadStream(file)) checksum = crc32(chunk, checksum);
      return checksum === entry.crc32;
    } catch {
      return false;
    }
  }

  /** Always as a plain file, so that no entry can be a link that leads a later one outside. */
  extract(name: string, place: string): Promise<void> {
    return writeFileAtomic(place, this.read(name));
  }

  private async *read(name: string): AsyncGenerator<Uint8Array> {
    const entry = this.files.get(name);
    if (!entry) throw new Error(`备份里没有 ${name}`);
    const damaged = `备份里的文件已损坏（${name}）`;
    // The library compares only the length.
    let checksum = 0;
    try {
      for await (const chunk of await this.zip.openReadStreamPromise(entry)) {
        checksum = crc32(chunk, checksum);
        yield chunk;
      }
    } catch (cause) {
      throw new UnreadableArchive(isFromSystem(cause) ? errorMessage(cause) : damaged, { cause });
    }
    if (checksum !== entry.crc32) throw new UnreadableArchive(damaged);
  }
}

async function openZip(file: string): Promise<ZipFile> {
  const { default: yauzl } = await import('yauzl');
  return yauzl.openPromise(file, { autoClose: false, decodeStrings: false });
}

async function orRefuse<Result>(reading: Promise<Result>): Promise<Result> {
  try {
    return await reading;
  } catch (cause) {
    if (isFromSystem(cause)) throw cause;
    throw new IncompleteArchive('无效的备份文件：不是完整的 ZIP 压缩文件', { cause });
  }
}

/** Its reasons (no such file, no right to read it) help the user; a library's don't. */
function isFromSystem(error: unknown): boolean {
  return error instanceof Error && 'syscall' in error;
}
