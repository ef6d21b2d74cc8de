import { randomUUID } from 'node:crypto';
import { appendFileSync } from 'node:fs';
import { setImmediate as giveWay } from 'node:timers/promises';
import { getInstance } from '../../../core/dao/DatabaseManager';

// Opens the database and writes notes until it is told to stop, or killed. Each note whose transaction has returned is
// entered in the file of answers.
const [answers = '', databasePath] = process.argv.slice(2);

let isStopped = false;
process.once('message', () => {
  isStopped = true;
});
// Also when the test that started it has gone.
process.once('disconnect', () => process.exit());
const tell = (text: string) => new Promise((resolve) => process.send?.(text, resolve));

await tell('starting');
const manager = getInstance();
await manager.initialize(databasePath);
await tell('writing');

const db = manager.getDatabase();
const readCount = db.prepare<[], string>("SELECT value FROM settings WHERE key = 'count'").pluck();
const writeCount = db.prepare("INSERT OR REPLACE INTO settings (key, value) VALUES ('count', ?)");
const insert = db.prepare('INSERT INTO notes (sync_id, content) VALUES (?, ?)');
const update = db.prepare('UPDATE notes SET title = content WHERE sync_id = ?');

const write = manager.transaction((id: string) => {
  writeCount.run(String(Number(readCount.get() ?? 0) + 1));
  insert.run(id, `笔记 ${id} `.repeat(50));
  update.run(id);
});
while (!isStopped) {
  const id = randomUUID();
  write(id);
  appendFileSync(answers, `${id}\n`);
  await giveWay();
}
manager.close();
process.disconnect();
