import type { Database } from 'better-sqlite3';
import { DatabaseManager } from '../DatabaseManager';
import { createLaterTables } from './createLaterTables';
import { removeCopy } from './databaseFiles';
import { settleStagedDatabase, writeStagedDatabase } from './stagedDatabase';
import { type Loss, takeOverRows } from './takeOverRows';

/** Writes what can be read of a damaged copy into `live`, which it closes. Fails when there is no note to be found. */
export async function rescueDatabase(damaged: string, live: Database): Promise<readonly Loss[]> {
  const rescued = `${live.name}.rescued`;
  removeCopy(rescued); // what a killed run left
  try {
    const losses = await collect(damaged, rescued);
    settleStagedDatabase(rescued, live);
    live.close();
    await writeStagedDatabase(rescued, live.name);
    return losses;
  } finally {
    removeCopy(rescued);
  }
}

async function collect(damaged: string, rescued: string): Promise<readonly Loss[]> {
  const manager = new DatabaseManager();
  try {
    await manager.initialize(rescued);
    createLaterTables(manager.getDatabase());
    const losses = await takeOverRows(manager.getDatabase(), damaged);
    if (!manager.getDatabase().prepare('SELECT 1 FROM notes').get()) throw new Error('读不出任何笔记');
    return losses;
  } finally {
    manager.close();
  }
}
