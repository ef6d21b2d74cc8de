import fs from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, it, vi } from 'vitest';
import { takeOverFormerDatabase } from './formerEdition';

vi.mock('node:fs', { spy: true });

it('takes over a sound database while the former edition goes on writing', () => {
  const home = fs.mkdtempSync(path.join(tmpdir(), 'zezar-former-'));
  const folder = path.join(home, '.config', 'Tesmar', 'database');
  fs.mkdirSync(folder, { recursive: true });
  const former = new Sqlite(path.join(folder, 'tesmar.db'));
  former.pragma('journal_mode = WAL');
  former.exec("CREATE TABLE notes (content TEXT); INSERT INTO notes VALUES ('old')");

  vi.mocked(fs.copyFileSync).mockImplementationOnce((source, target) => {
    fs.copyFileSync(source, target);
    former.exec("UPDATE notes SET content = 'new'");
    former.pragma('wal_checkpoint(TRUNCATE)');
  });
  const target = path.join(home, 'zezar.db');
  takeOverFormerDatabase(target, { HOME: home });

  const copy = new Sqlite(target);
  expect(copy.prepare('SELECT content FROM notes').pluck().all()).toEqual(['new']);
  copy.close();
  former.close();
  fs.rmSync(home, { recursive: true });
});
