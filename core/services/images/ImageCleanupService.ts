import { existsSync, unlinkSync } from 'node:fs';
import path from 'node:path';
import { DAY_MS } from '../../../common/durations';
import { getInstance } from '../../dao/DatabaseManager';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { readUnsentFiles } from '../unsentWords/UnsentWordsFile';
import { collectReferencedImageNames, isImageReferenced } from './imageReferences';
import { type ImageFileInfo, listImageFiles } from './listImageFiles';
import { toMegabytes } from './megabytes';
import { readReferencingTexts } from './referencingTexts';

interface UnusedImages {
  readonly unusedCount: number;
  /** Bytes. */
  readonly totalSize: number;
  readonly totalSizeMB: number;
  readonly files: readonly ImageFileInfo[];
}

interface ImageCleanupReport {
  readonly deletedCount: number;
  readonly failedCount: number;
  /** Freed bytes. */
  readonly totalSize: number;
  readonly totalSizeMB: number;
}

/** Finds and deletes the pictures that nothing shows any more. Nothing else runs during a scan or a clean-up. */
export class ImageCleanupService {
  constructor(
    private readonly databaseManager = getInstance(),
    private readonly imagesFolder = path.join(getUserDataPath(), 'images'),
    private readonly now = Date.now,
  ) {}

  /** Fails while the database is closed. A scan needs no call of it. */
  initialize(): void {
    this.databaseManager.getDatabase();
  }

  /** Young pictures are spared: the note that will show them may not be saved yet. */
  scanUnusedImages(retentionDays = 30): UnusedImages {
    console.log(`[ImageCleanup] 开始扫描未使用的图片，保留天数: ${retentionDays}`);
    const images = listImageFiles(this.imagesFolder);
    console.log(`[ImageCleanup] 本地图片总数: ${images.length}`);

    const references = collectReferencedImageNames([
      ...readReferencingTexts(this.databaseManager.getDatabase()),
      ...readUnsentFiles(path.dirname(this.imagesFolder)),
    ]);
    const newest = retentionDays > 0 ? this.now() - retentionDays * DAY_MS : Number.POSITIVE_INFINITY;
    const files = images.filter(({ name, mtime }) => mtime <= newest && !isImageReferenced(name, references));
    const totalSize = files.reduce((total, { size }) => total + size, 0);
    const totalSizeMB = toMegabytes(totalSize);
    console.log(`[ImageCleanup] 未使用图片: ${files.length} 个，总大小: ${totalSizeMB} MB`);
    return { unusedCount: files.length, totalSize, totalSizeMB, files };
  }

  /** Takes the files of a scan. Those that have gone meanwhile count nowhere. */
  cleanupImages(files: readonly ImageFileInfo[]): ImageCleanupReport {
    let deletedCount = 0;
    let failedCount = 0;
    let totalSize = 0;
    for (const file of files) {
      try {
        if (!existsSync(file.path)) continue;
        unlinkSync(file.path);
        deletedCount += 1;
        totalSize += file.size;
        console.log(`[ImageCleanup] 已删除: ${file.relativePath}`);
      } catch (error) {
        failedCount += 1;
        console.error(`[ImageCleanup] 删除失败: ${file.relativePath}`, error);
      }
    }
    const totalSizeMB = toMegabytes(totalSize);
    console.log(
      `[ImageCleanup] 清理完成，成功: ${deletedCount}，失败: ${failedCount}，释放空间: ${totalSizeMB} MB`,
    );
    return { deletedCount, failedCount, totalSize, totalSizeMB };
  }
}
