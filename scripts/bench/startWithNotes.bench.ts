import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { DatabaseManager } from '../../core/dao/DatabaseManager';
import { NoteDAO } from '../../core/dao/NoteDAO';
import { cleanUpOnce, removeFolder } from '../../tests/support/cleanUp';
import { runProgram } from '../../tests/support/program';
import { compare } from './compare';
import { timeWindow } from './timeWindow';

/** Somebody who has written for years should not wait longer for the window. */
compare('The first window with 10,000 notes', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => ({
    program: { name: 'with 10,000 notes', measure: startIn(await makeFolder(10_000)) },
    baseline: { name: 'with one note', measure: startIn(await makeFolder(1)) },
  }),
});

function startIn(userDataFolder: string): () => Promise<number> {
  return () =>
    timeWindow((port) => runProgram({ userDataFolder, args: [`--remote-debugging-port=${port}`] }).stop);
}

async function makeFolder(count: number): Promise<string> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-bench-'));
  cleanUpOnce(() => removeFolder(folder));
  const manager = new DatabaseManager();
  await manager.initialize(path.join(folder, 'database', 'zezar.db'));
  const notes = new NoteDAO(manager);
  manager.transaction(() => {
    for (let number = 0; number < count; number++) {
      const content = `第 ${number} 篇。\n${'一些文字 '.repeat(200)}`;
      notes.createInTransaction({ title: `笔记 ${number}`, content }, { skipChangeLog: true });
    }
  })();
  manager.close();
  return folder;
}
