import type { Database } from 'better-sqlite3';
import { removeCopy } from './databaseFiles';
import { copyForeign, createOwnSchema, dropForeignSchema, findComputedColumn } from './foreignSchema';
import { openDatabase } from './openDatabase';
import { settleStagedDatabase, writeStagedDatabase } from './replaceContent';
import { dbLog } from './startupLog';
import { type Loss, takeOverRows } from './takeOverRows';

/** Writes what can be read of a damaged copy into `live`, which it closes. Fails when there is no note to be found. */
export async function rescueDatabase(damaged: string, live: Database): Promise<readonly Loss[]> {
  return renewDatabase(damaged, live, (rescued) => {
    if (!rescued.prepare('SELECT 1 FROM notes').get()) throw new Error('读不出任何笔记');
  });
}

/** Takes out what the program has not made, and answers the connection to go on with. */
export async function withoutForeignSchema(db: Database): Promise<Database> {
  await dropForeignSchema(db);
  return findComputedColumn(db) === undefined ? db : renewTables(db);
}

/** Puts the rows into tables as the program makes them. Answers a new connection. */
export async function renewTables(db: Database): Promise<Database> {
  dbLog('数据库的表不是 Zezar 创建的，正在重建');
  const losses = await renewDatabase(await copyForeign(db), db);
  for (const { table, reason } of losses) dbLog(`表 ${table} 未能完整取出:`, reason);
  return openDatabase(db.name);
}

/** Writes the rows of a copy into `live`, which it closes, in tables as the program makes them. */
async function renewDatabase(
  copy: string,
  live: Database,
  check: (renewed: Database) => void = () => {},
): Promise<readonly Loss[]> {
  const renewed = `${live.name}.renewed`;
  removeCopy(renewed); // what a killed run left
  try {
    const losses = await collect(copy, renewed, check);
    settleStagedDatabase(renewed, live);
    live.close();
    await writeStagedDatabase(renewed, live.name);
    return losses;
  } finally {
    removeCopy(renewed);
  }
}

async function collect(
  copy: string,
  renewed: string,
  check: (renewed: Database) => void,
): Promise<readonly Loss[]> {
  const db = openDatabase(renewed);
  try {
    createOwnSchema(db);
    const losses = await takeOverRows(db, copy);
    check(db);
    return losses;
  } finally {
    db.close();
  }
}
