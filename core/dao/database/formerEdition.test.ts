/*
 * Runs the takeover on real files in a temporary home folder, with a former database that stays
 * open in WAL mode and changes in the middle of the copy. The outcome is judged by the rows, the
 * files and the note of what stayed behind.
 */
import fs from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, it, vi } from 'vitest';
import { noteOfLeftBehind, takeOverFormerDatabase } from './formerEdition';

vi.mock('node:fs', { spy: true });

it('takes over a sound database, and the files that its notes show, while the former edition goes on writing', async () => {
  const home = fs.mkdtempSync(path.join(tmpdir(), 'zezar-former-'));
  const folder = path.join(home, '.config', 'Tesmar', 'database');
  fs.mkdirSync(folder, { recursive: true });
  const former = new Sqlite(path.join(folder, 'tesmar.db'));
  former.pragma('journal_mode = WAL');
  former.exec("CREATE TABLE notes (content TEXT); INSERT INTO notes VALUES ('old')");

  // Hits the copy of the -wal file, which comes first. The write and the checkpoint change the
  // state that copyUnchanged has read, so it has to start again; the inner call already reaches
  // the real function.
  vi.mocked(fs.copyFileSync).mockImplementationOnce((source, target) => {
    fs.copyFileSync(source, target);
    former.exec("UPDATE notes SET content = 'new'");
    former.pragma('wal_checkpoint(TRUNCATE)');
  });
  for (const name of [
    'images/whiteboard/a.png',
    'audio/b.webm',
    'attachments/c.pdf',
    'wallpaper/current.jpg',
  ]) {
    fs.mkdirSync(path.dirname(path.join(folder, '..', name)), { recursive: true });
    fs.writeFileSync(path.join(folder, '..', name), name);
  }
  const target = path.join(home, 'data', 'database', 'zezar.db');
  fs.mkdirSync(path.dirname(target), { recursive: true });
  // The folder lists this link, but stat fails on its missing target, so its path alone goes into
  // the note.
  const gone = path.join(folder, '..', 'images', 'gone.png');
  fs.symlinkSync('nowhere', gone);
  await takeOverFormerDatabase(target, { HOME: home });
  expect(fs.readFileSync(noteOfLeftBehind(target), 'utf8')).toBe(path.resolve(gone));

  const copy = new Sqlite(target);
  expect(copy.prepare('SELECT content FROM notes').pluck().all()).toEqual(['new']);
  copy.close();
  const files = fs.readdirSync(path.join(home, 'data'), { recursive: true, encoding: 'utf8' });
  // Leaves out folders and zezar.db with its journals, but would show a forgotten .partial file.
  const shown = files.map((name) => name.replaceAll(path.sep, '/')).filter((name) => /\.(?!db)/.test(name));
  expect(shown.sort()).toEqual([
    'attachments/c.pdf',
    'audio/b.webm',
    'database/left-behind.txt',
    'images/whiteboard/a.png',
    'wallpaper/current.jpg',
  ]);
  former.close();
  fs.rmSync(home, { recursive: true });
});
