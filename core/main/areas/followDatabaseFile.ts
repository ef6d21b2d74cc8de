import { existsSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { describeState, noteOfReplacement } from '../../dao/database/databaseFiles';
import { writeSameAgain } from '../../dao/database/deletedTexts';
import type { Shell } from '../../shell';
import { saveAllWindows } from '../../utils/windows/saveWindows';

/** A look costs microseconds. */
const INTERVAL_MS = 2000;

/**
 * Starts the program anew when another file has taken the place of the database, as when a backup of the system is put back.
 * What was written until then is kept beside it.
 */
export function followDatabaseFile(manager: DatabaseManager, { program, windows }: Shell): void {
  let [isBusy, wasReplaced] = [false, false];
  const isTold = () => existsSync(noteOfReplacement(manager.getDatabase().name));
  // An MCP server can leave the note as well, and sooner.
  const wasTold = isTold();
  const look = async () => {
    if (isBusy || program.isQuiting || !manager.getInfo()) return;
    const isFirstLook = !wasReplaced;
    wasReplaced = manager.isReplaced();
    if (!wasReplaced) {
      manager.emptyIdleJournal();
      return;
    }
    if (isFirstLook) return; // the new file may still be on its way
    isBusy = true;
    // That must not start the program again and again while nobody reads of it.
    if (wasTold && isTold() && (await isOnlyRenumbered(manager))) {
      isBusy = false;
      return;
    }
    await saveAllWindows(windows.getAll()).catch((error: unknown) => {
      console.error('[Database] 保存没有完成:', errorMessage(error));
    });
    manager.close();
    program.relaunch();
  };
  const lookSafely = () =>
    look().catch((error: unknown) => {
      console.error('[Database] 无法换用新的数据库文件:', errorMessage(error));
      isBusy = false;
    });
  setInterval(lookSafely, INTERVAL_MS).unref();
}

/**
 * Some network drives give a file another number now and then. Such a file still changes with what is written here, though not
 * at once for who asks.
 */
async function isOnlyRenumbered(manager: DatabaseManager): Promise<boolean> {
  if (manager.isOverwritten()) return false;
  const { name } = manager.getDatabase();
  const before = describeState(name);
  await manager.whenWritable(() => manager.transaction(writeSameAgain)(manager.getDatabase()));
  if (!manager.emptyJournal()) return true; // Somebody reads. The next look asks again.
  await sleep(INTERVAL_MS);
  return describeState(name) !== before;
}
