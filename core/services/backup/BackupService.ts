import { stat } from 'node:fs/promises';
import path from 'node:path';
import { setImmediate as giveWay } from 'node:timers/promises';
import { errorMessage, NO_BACKUP_CHOSEN } from '../../../common/errorMessage';
import type { LocalBackup, RestoredBackup, RestoreReport } from '../../../common/types/files/backup';
import type { ResultEnvelope } from '../../../common/types/result';
import { getInstance as getDatabaseManager } from '../../dao/DatabaseManager';
import { DatabaseUpkeep } from '../../dao/DatabaseUpkeep';
import { dropSettings } from '../../dao/database/dropSettings';
import { getShell } from '../../shell';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { formatLocalTime } from '../../utils/time/timeText';
import { attempt } from '../attempt';
import { writeZip } from '../exports/writeZip';
import { isPortableSetting } from '../sync/storage/syncableSettings';
import { getInstance as getSyncService } from '../sync/V3SyncService';
import { DATABASE_ENTRY, META_ENTRY } from './archiveLayout';
import { inTemporaryFolder } from './inTemporaryFolder';
import { listUserFiles } from './listUserFiles';
import { type HoldSync, restoreArchive } from './restoreArchive';
import { forgetRestoreReport, readRestoreReport } from './restoreReport';
import { FullDisk, isFullDisk, isLostDisk, LostDisk } from './room';

const CANCELLED = { success: false, error: NO_BACKUP_CHOSEN } as const;
const ZIP_FILES = [{ name: 'ZIP 压缩文件', extensions: ['zip'] }];

/** Puts the database and the user's files into one archive, and brings such an archive back. */
export class BackupService {
  constructor(
    private readonly manager = getDatabaseManager(),
    private readonly holdSync: HoldSync = () => getSyncService().hold(),
  ) {}

  createBackup(): Promise<ResultEnvelope<LocalBackup>> {
    return attempt('创建备份', async () => {
      const { canceled, filePath } = await getShell().dialogs.showSaveDialog({
        title: '选择备份保存位置',
        defaultPath: `Zezar-backup-${formatLocalTime(new Date()).replaceAll(':', '-')}.zip`,
        filters: ZIP_FILES,
      });
      if (canceled || !filePath) return CANCELLED;
      await this.writeArchive(filePath);
      return { success: true, data: { filePath, size: (await stat(filePath)).size } };
    });
  }

  /** A portable archive may leave the computer: it has no secrets, and no settings that belong to this device. */
  writeArchive(filePath: string, { portable = false } = {}): Promise<string> {
    return inTemporaryFolder('zezar-backup-', async (folder) => {
      const snapshot = path.join(folder, DATABASE_ENTRY);
      await this.tidy();
      await this.copyTo(snapshot);
      if (portable) dropSettings(snapshot, isPortableSetting);
      const entries = [
        { name: DATABASE_ENTRY, file: snapshot },
        ...(await listUserFiles(getUserDataPath())),
        { name: META_ENTRY, content: describeArchive() },
      ];
      await writeZip(filePath, entries).catch((cause: unknown) => {
        const folder = path.dirname(filePath);
        if (isFullDisk(cause)) throw new FullDisk(folder, cause);
        throw isLostDisk(cause, folder) ? new LostDisk(folder, cause) : cause;
      });
      return filePath;
    });
  }

  /** Or the archive would hold the words of notes that were deleted for good a moment ago. */
  private async tidy(): Promise<void> {
    try {
      const upkeep = new DatabaseUpkeep(this.manager);
      while (upkeep.step()) await giveWay();
    } catch (error) {
      console.warn('备份前整理数据库失败:', errorMessage(error)); // damage is told once the copy has been checked
    }
  }

  private async copyTo(snapshot: string): Promise<void> {
    const { ok, details, error, code } = await this.manager.copyForOthers(snapshot);
    if (ok) return;
    if (details || this.manager.isCorruptionError(error)) refuseDamage(details ?? error);
    throw code === 'SQLITE_FULL' ? new FullDisk(path.dirname(snapshot)) : new Error(error);
  }

  restoreBackup(): Promise<ResultEnvelope<RestoredBackup>> {
    return attempt('恢复备份', async () => {
      const { canceled, filePaths } = await getShell().dialogs.showOpenDialog({
        title: '选择备份文件',
        filters: ZIP_FILES,
        properties: ['openFile'],
      });
      const [file] = filePaths;
      if (canceled || !file) return CANCELLED;
      return { success: true, data: await restoreArchive(file, this.manager, this.holdSync) };
    });
  }

  /** How the restore went after which the program has restarted; null once the user has read it. */
  getRestoreReport(): RestoreReport | null {
    return readRestoreReport();
  }

  forgetRestoreReport(): void {
    forgetRestoreReport();
  }
}

/** No restore would take such an archive, and it would push out the good ones. */
function refuseDamage(cause: unknown): never {
  const advice = '数据库已损坏，没有创建备份。请退出 Zezar，运行 npm run repair-db 修复后再备份';
  throw new Error(advice, { cause });
}

function describeArchive(): string {
  const { version, platform } = getShell().program;
  return JSON.stringify({ version, createdAt: new Date().toISOString(), platform }, null, 2);
}
