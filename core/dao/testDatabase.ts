import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach } from 'vitest';
import { DatabaseManager } from './DatabaseManager';

/** Gives each test of a file a real, prepared database in a folder of its own. Only its background check needs a script. */
export function useTestDatabase(quickCheckScript?: URL): DatabaseManager {
  const manager = new DatabaseManager(quickCheckScript);
  let folder = '';
  beforeEach(async () => {
    folder = mkdtempSync(path.join(tmpdir(), 'zezar-database-'));
    await manager.initialize(path.join(folder, 'zezar.db'));
  });
  afterEach(() => {
    manager.close();
    rmSync(folder, { recursive: true, force: true });
  });
  return manager;
}
