/*
 * Fills a new temporary folder with a database of numbered notes that share one text, then closes
 * the database and returns the folder's path, so that a program can be started in it.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { NoteDAO } from '../../core/dao/NoteDAO';
import { cleanUpOnce, removeFolder } from '../../tests/support/cleanUp';

/** A user-data folder with so many notes. It goes at the end. */
export async function makeNoteFolder(count: number, text = '一些文字 '.repeat(200)): Promise<string> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-bench-'));
  cleanUpOnce(() => removeFolder(folder));
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const notes = new NoteDAO(manager);
  // transaction() returns a function, which the brackets at the end call at once. All notes go in
  // together, without a commit for each.
  manager.transaction(() => {
    for (let number = 0; number < count; number++) {
      const content = `第 ${number} 篇。\n${text}`;
      notes.createInTransaction({ title: `笔记 ${number}`, content }, { skipChangeLog: true });
    }
  })();
  manager.close();
  return folder;
}
