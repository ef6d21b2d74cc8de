import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { errorCode } from '../../utils/codedError';
import { isInside } from '../../utils/files/isInside';
import type { ArchiveReader } from './ArchiveReader';
import { DATA_DIRS } from './archiveLayout';

const FULL_DISK = /^(ENOSPC|EDQUOT)$/;

interface ArchivedFolder {
  readonly label: string;
  /** The entry for each place on the disk. */
  readonly files: ReadonlyMap<string, string>;
}

/** The user's files in an archive. An entry that would land outside its own folder is not among them. */
export class ArchivedFiles {
  private readonly folders: readonly ArchivedFolder[];

  constructor(
    private readonly archive: ArchiveReader,
    userDataPath: string,
  ) {
    this.folders = DATA_DIRS.map(({ name, label }) => ({
      label,
      files: findPlaces(archive.names, name, userDataPath),
    })).filter(({ files }) => files.size > 0);
  }

  /** For the user: "图片(12)". */
  describe(): readonly string[] {
    return this.folders.map(({ label, files }) => `${label}(${files.size})`);
  }

  async verify(): Promise<void> {
    for (const [, name] of this.all()) await this.archive.verify(name);
  }

  /**
   * One file that cannot be written must not cost the notes all the others: what failed is answered, for when the notes are
   * replaced. Only a full disk ends it, as hardly any of the rest would fit.
   */
  async restore(): Promise<Error | null> {
    const failures: unknown[] = [];
    for (const [place, name] of this.all()) {
      await this.archive.extract(name, place).catch((cause: unknown) => {
        if (FULL_DISK.test(errorCode(cause) ?? '')) throw new Error('磁盘已满，笔记没有改动', { cause });
        failures.push(cause);
      });
    }
    if (failures.length === 0) return null;
    const [cause] = failures;
    const message = `数据库已恢复，但有 ${failures.length} 个文件未能写入：${errorMessage(cause)}`;
    return new Error(message, { cause });
  }

  private all() {
    return this.folders.flatMap(({ files }) => [...files]);
  }
}

function findPlaces(names: readonly string[], folderName: string, userDataPath: string): Map<string, string> {
  const folder = path.resolve(userDataPath, folderName);
  const places = new Map<string, string>();
  for (const name of names) {
    if (!name.startsWith(`${folderName}/`) || name.includes('\0')) continue;
    const place = path.resolve(userDataPath, name);
    if (isInside(folder, path.dirname(place))) places.set(place, name);
  }
  return places;
}
