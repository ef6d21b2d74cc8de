import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseManager } from '../../dao/DatabaseManager';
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
  const look = async () => {
    if (isBusy || program.isQuiting) return;
    const isFirstLook = !wasReplaced;
    wasReplaced = manager.isReplaced();
    if (!wasReplaced || isFirstLook) return; // the new file may still be on its way
    isBusy = true;
    try {
      await saveAllWindows(windows.getAll()).catch((error: unknown) => {
        console.error('[Database] 保存没有完成:', errorMessage(error));
      });
      manager.close();
      program.relaunch();
    } catch (error) {
      console.error('[Database] 无法保存被替换的数据库:', errorMessage(error));
      isBusy = false;
    }
  };
  setInterval(look, INTERVAL_MS).unref();
}
