/*
 * Makes a temporary folder with a database of numbered notes, which differ only in their title and
 * first line. Other benchmarks start programs on it or add to it.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { DatabaseManager } from '../../../core/dao/DatabaseManager';
import { NoteDAO } from '../../../core/dao/NoteDAO';
import { toStoredTime } from '../../../core/utils/files/fileTimes';
import { cleanUpOnce, removeFolder } from '../../../tests/support/cleanUp';

/** A user-data folder with so many notes, the last of them written now. It goes at the end. */
export async function makeNoteFolder(
  count: number,
  text = '一些文字 '.repeat(200),
  { hoursApart = 0 } = {},
): Promise<string> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-bench-'));
  cleanUpOnce(() => removeFolder(folder));
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const notes = new NoteDAO(manager);
  // One transaction holds all the notes, which spares a commit for each of 10,000. The call
  // returns a function, and the notes are written when that is run.
  manager.transaction(() => {
    for (let number = 0; number < count; number++) {
      const content = `第 ${number} 篇。\n${text}`;
      // Three notes two hours apart are dated four hours ago, two hours ago and now.
      const time = toStoredTime(new Date(Date.now() - (count - 1 - number) * hoursApart * 3_600_000));
      // With no hours between them this is false, which spreads to nothing, so no times are passed
      // on.
      const times = hoursApart > 0 && { created_at: time, updated_at: time };
      notes.createInTransaction({ title: `笔记 ${number}`, content, ...times }, { skipChangeLog: true });
    }
  })();
  manager.close();
  return folder;
}
