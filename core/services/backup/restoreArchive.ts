import { mkdir } from 'node:fs/promises';
import path from 'node:path';
import type { RestoredBackup } from '../../../common/types/files/backup';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { prepareStagedDatabase, writeStagedDatabase } from '../../dao/database/stagedDatabase';
import { getShell } from '../../shell';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { forgetSyncState } from '../sync/stateFiles';
import { ArchivedFiles } from './ArchivedFiles';
import { ArchiveReader } from './ArchiveReader';
import { DATABASE_ENTRY, formatFileSecond } from './archiveLayout';
import { inTemporaryFolder } from './inTemporaryFolder';

/** Waits for a running sync and keeps the next one back, until the answered function is called. */
export type HoldSync = () => Promise<() => void>;

/** Time for the answer to reach the page, and to be read. */
const RESTART_DELAY_MS = 1500;

/**
 * Puts an archive in place of the live data, in an order that bears a kill at any point. Once the database is closed
 * the program restarts, whether the rest succeeds or not.
 */
export async function restoreArchive(
  file: string,
  manager: DatabaseManager,
  holdSync: HoldSync,
): Promise<RestoredBackup> {
  let isClosed = false;
  const restore = async (archive: ArchiveReader, folder: string) => {
    const staged = await stageDatabase(archive, folder);
    await prepareStagedDatabase(staged, manager.getDatabase());
    const files = new ArchivedFiles(archive, getUserDataPath());
    await files.verify();

    const { livePath, safetyCopy } = await closeLiveDatabase(manager, holdSync);
    isClosed = true;
    // The files first: notes without their pictures are worse than pictures without a note.
    const failure = await files.restore();
    await writeStagedDatabase(staged, livePath);
    if (failure) throw failure;
    return { restoredItems: ['数据库', ...files.describe()], safetyCopy };
  };
  try {
    return await ArchiveReader.use(file, (archive) =>
      inTemporaryFolder('zezar-restore-', (folder) => restore(archive, folder)),
    );
  } finally {
    if (isClosed) setTimeout(() => getShell().program.relaunch(), RESTART_DELAY_MS);
  }
}

/** With the journals of an archive that was packed by hand: the last changes may stand only there. */
async function stageDatabase(archive: ArchiveReader, folder: string): Promise<string> {
  if (!archive.has(DATABASE_ENTRY)) throw new Error('无效的备份文件：缺少数据库');
  for (const name of [DATABASE_ENTRY, `${DATABASE_ENTRY}-wal`, `${DATABASE_ENTRY}-shm`]) {
    if (archive.has(name)) await archive.extract(name, path.join(folder, name));
  }
  return path.join(folder, DATABASE_ENTRY);
}

/** The sync stays held from here to the restart, unless this fails. */
async function closeLiveDatabase(manager: DatabaseManager, holdSync: HoldSync) {
  const releaseSync = await holdSync();
  try {
    const livePath = manager.getDatabase().name;
    const name = `pre-restore-${formatFileSecond(Date.now())}.db`;
    const safetyCopy = path.join(path.dirname(livePath), 'backups', name);
    await mkdir(path.dirname(safetyCopy), { recursive: true });
    await manager.backup(safetyCopy);
    // Before the notes change. Beside older notes, the records of the last sync would make all newer ones look deleted
    // here, and the next sync would delete them on every device.
    forgetSyncState(getUserDataPath());
    manager.close();
    return { livePath, safetyCopy };
  } catch (error) {
    releaseSync();
    throw error;
  }
}
