import path from 'node:path';
import { isInside } from '../../utils/files/isInside';
import { type ArchiveReader, UnreadableArchive } from './ArchiveReader';
import { DATA_DIRS } from './archiveLayout';
import { isFullDisk } from './room';

interface ArchivedFolder {
  readonly label: string;
  /** The entry for each place on the disk. */
  readonly files: ReadonlyMap<string, string>;
}

/** The user's files in an archive. An entry that would land outside its own folder is not among them. */
export class ArchivedFiles {
  private readonly folders: readonly ArchivedFolder[];
  /** The entry for each place, without those whose files are there already. */
  private missing: readonly (readonly [place: string, name: string])[] = [];

  /** `staging` is where they wait until the notes are replaced, in folders of the same names. */
  constructor(
    private readonly archive: ArchiveReader,
    staging: string,
  ) {
    this.folders = DATA_DIRS.map(({ name, label }) => ({
      label,
      files: findPlaces(archive.names, name, staging),
    })).filter(({ files }) => files.size > 0);
  }

  /** Answers how many bytes are to be written. A backup of this computer has next to nothing that isn't there. */
  async compare(userFolder: string): Promise<number> {
    const missing = [];
    for (const file of this.folders.flatMap(({ files }) => [...files])) {
      if (!(await this.archive.isSame(file[1], path.resolve(userFolder, file[1])))) missing.push(file);
    }
    this.missing = missing;
    return missing.reduce((size, [, name]) => size + this.archive.sizeOf(name), 0);
  }

  /** For the user: "图片(12)". */
  describe(): readonly string[] {
    return this.folders.map(({ label, files }) => `${label}(${files.size})`);
  }

  /**
   * One file that cannot be written must not cost the notes all the others: what failed is answered. Only damage and a full
   * disk end it.
   */
  async stage(): Promise<readonly unknown[]> {
    const failures: unknown[] = [];
    for (const [place, name] of this.missing) {
      await this.archive.extract(name, place).catch((cause: unknown) => {
        if (cause instanceof UnreadableArchive) throw cause;
        if (isFullDisk(cause)) throw new Error('磁盘已满，笔记没有改动', { cause });
        failures.push(cause);
      });
    }
    return failures;
  }
}

function findPlaces(names: readonly string[], folderName: string, staging: string): Map<string, string> {
  const folder = path.resolve(staging, folderName);
  const places = new Map<string, string>();
  for (const name of names) {
    if (!name.startsWith(`${folderName}/`) || name.includes('\0')) continue;
    const place = path.resolve(staging, name);
    if (isInside(folder, path.dirname(place))) places.set(place, name);
  }
  return places;
}
