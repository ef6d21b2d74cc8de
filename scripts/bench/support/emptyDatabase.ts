/*
 * Gives a comparison a new database in a temporary folder, and hands over the folder as well for
 * other files.
 */
import { mkdtemp } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { DatabaseManager } from '../../../core/dao/DatabaseManager';
import { cleanUpOnce, removeFolder } from '../../../tests/support/cleanUp';

/** In a folder of its own, which goes with the comparison. */
export async function openEmptyDatabase(): Promise<{ manager: DatabaseManager; folder: string }> {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'zezar-bench-'));
  const manager = new DatabaseManager();
  // Registered before the database opens, so the folder goes even if that fails. The manager
  // closes first, then its files are removed.
  cleanUpOnce(async () => {
    manager.close();
    await removeFolder(folder);
  });
  await manager.initialize(path.join(folder, 'zezar.db'));
  return { manager, folder };
}
