import { randomInt } from 'node:crypto';
import { mkdir, stat } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import type { RestoredBackup, RestoreReport } from '../../../common/types/files/backup';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { copiesFolder } from '../../dao/database/databaseFiles';
import { inStaged, writeStagedDatabase } from '../../dao/database/replaceContent';
import { markStagedDatabase, prepareStagedDatabase } from '../../dao/database/stagedDatabase';
import { getShell } from '../../shell';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { formatFileSecond } from '../../utils/time/fileTime';
import { forgetSyncState } from '../sync/stateFiles';
import { ArchivedFiles } from './ArchivedFiles';
import { ArchiveReader } from './ArchiveReader';
import { DATABASE_ENTRY } from './archiveLayout';
import { inTemporaryFolder } from './inTemporaryFolder';
import { keepDocuments, linkDocuments } from './keepDocuments';
import { keepRights } from './keepRights';
import { writeRestoreReport } from './restoreReport';
import { expectRoom } from './room';
import { settleBesideLive } from './settleBesideLive';
import { dropWaitingFiles, placeWaitingFiles, waitingFolder } from './waitingFiles';

/** Waits for a running sync and keeps the next one back, until the answered function is called. */
export type HoldSync = () => Promise<() => void>;

/** Time for the answer to reach the page. What it says is shown again after the restart, until it has been read. */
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
  let restored: RestoredBackup | undefined;
  const restore = async (archive: ArchiveReader, folder: string): Promise<RestoredBackup> => {
    let switchedOff: RestoredBackup['switchedOff'] = [];
    const staged = await prepareStagedDatabase(
      await stageDatabase(archive, folder),
      manager.getDatabase(),
      (database) => {
        switchedOff = keepRights(database, manager);
      },
    );
    const mark = randomInt(1, 2 ** 31);
    markStagedDatabase(staged, mark);
    const files = new ArchivedFiles(archive, waitingFolder(mark));
    const size = await files.compare(getUserDataPath());
    await expectRoom(getUserDataPath(), size + (await measureDatabases(staged, manager)));
    const failures = [...(await files.stage())];
    const links = await keepDocuments(waitingFolder(mark));
    inStaged(staged, (database) => linkDocuments(database, links));

    const { livePath, safetyCopy } = await closeLiveDatabase(manager, staged, holdSync);
    isClosed = true;
    await writeStagedDatabase(staged, livePath);
    restored = { restoredItems: ['数据库', ...files.describe()], safetyCopy, switchedOff };
    failures.push(...(await placeWaitingFiles(mark)));
    if (failures.length > 0) {
      const message = `数据库已恢复，但有 ${failures.length} 个文件未能写入：${errorMessage(failures[0])}`;
      throw new Error(message, { cause: failures[0] });
    }
    return restored;
  };

  const end = async (result: RestoreReport) => {
    await dropWaitingFiles(); // on a full disk they leave no room for the report
    if (!isClosed) return;
    writeRestoreReport(result);
    setTimeout(() => getShell().program.relaunch(), RESTART_DELAY_MS);
  };
  try {
    const data = await ArchiveReader.use(file, (archive) =>
      inTemporaryFolder('zezar-restore-', (folder) => restore(archive, folder)),
    );
    await end({ success: true, data });
    return data;
  } catch (error) {
    await end({ success: false, error: errorMessage(error), data: restored });
    throw error;
  }
}

/** What the safety copy takes, and the new content: first in the journal, and then in the database. */
async function measureDatabases(staged: string, manager: DatabaseManager): Promise<number> {
  const [next, live] = await Promise.all([staged, manager.getDatabase().name].map((file) => stat(file)));
  return 2 * (next?.size ?? 0) + (live?.size ?? 0);
}

/** With the journals of an archive that was packed by hand: the last changes may stand only there. */
async function stageDatabase(archive: ArchiveReader, folder: string): Promise<string> {
  if (!archive.has(DATABASE_ENTRY)) throw new Error('无效的备份文件：缺少数据库');
  const names = ['', '-wal', '-shm']
    .map((ending) => DATABASE_ENTRY + ending)
    .filter((name) => archive.has(name));
  // A small archive can hold more than the disk does, and nobody could save while that is filled.
  await expectRoom(
    folder,
    names.reduce((size, name) => size + archive.sizeOf(name), 0),
  );
  for (const name of names) await archive.extract(name, path.join(folder, name));
  return path.join(folder, DATABASE_ENTRY);
}

/** The sync stays held from here to the restart, unless this fails. */
async function closeLiveDatabase(manager: DatabaseManager, staged: string, holdSync: HoldSync) {
  const releaseSync = await holdSync();
  try {
    const isSynced = await settleBesideLive(staged, manager);
    const livePath = manager.getDatabase().name;
    const name = `pre-restore-${formatFileSecond(Date.now())}.db`;
    const safetyCopy = path.join(copiesFolder(livePath), name);
    await mkdir(path.dirname(safetyCopy), { recursive: true });
    await manager.backup(safetyCopy);
    // Before the notes change. Beside notes that know nothing of them, the records of the last sync would make all newer ones
    // look deleted here, and the next sync would delete them on every device.
    if (!isSynced) forgetSyncState(getUserDataPath());
    manager.close();
    return { livePath, safetyCopy };
  } catch (error) {
    releaseSync();
    throw error;
  }
}
