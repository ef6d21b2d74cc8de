import { errorMessage } from '../../../common/errorMessage';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { createLaterTables } from '../../dao/database/createLaterTables';
import { besideLive } from '../../dao/database/replaceContent';
import { SettingDAO } from '../../dao/SettingDAO';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { countAsChanges } from './countAsChanges';
import { keepReplaced } from './keepReplaced';

/**
 * Lets a database out of a backup take over what the present one alone knows, before it takes its place. Answers whether the
 * records of the sync stay in force. A damaged database tells nothing, and is no reason to refuse the backup.
 */
export async function settleBesideLive(staged: string, live: DatabaseManager): Promise<boolean> {
  try {
    const isSynced = new SettingDAO(live).exists('sync_manifest_mark');
    if (isSynced) createLaterTables(live.getDatabase());
    await besideLive(staged, live.getDatabase(), async (db) => {
      await keepReplaced(db);
      if (isSynced) await countAsChanges(db, getUserDataPath());
    });
    return isSynced;
  } catch (error) {
    console.warn('恢复时无法沿用现有数据库的记录:', errorMessage(error));
    return false;
  }
}
