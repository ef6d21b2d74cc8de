import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import { identify, nameTime, noteOfReplacement, removeJournals } from './databaseFiles';

const notePath = (file: string) => path.join(path.dirname(file), 'opened.txt');

/** For the next start: which journal belongs to which file. */
export function noteJournal(file: string): void {
  try {
    writeFileSync(notePath(file), `${identify(file)} ${identify(`${file}-wal`)}`);
  } catch (error) {
    console.warn('记录数据库文件失败:', errorMessage(error)); // a full disk must not keep the program from starting
  }
}

/** An orderly end leaves no journal. */
export function forgetJournal(file: string): void {
  rmSync(notePath(file), { force: true });
}

/**
 * A program that was killed leaves its journal, and SQLite would write that into whatever file has the name of the database by
 * then. Both together can have been copied, and then belong together.
 */
export function putStrayJournalAside(file: string): void {
  const journal = `${file}-wal`;
  if (!existsSync(journal) || !existsSync(notePath(file))) return;
  const [formerFile, formerJournal] = readFileSync(notePath(file), 'utf8').split(' ');
  if (identify(file) === formerFile || identify(journal) !== formerJournal) return;
  const backups = path.join(path.dirname(file), 'backups');
  mkdirSync(backups, { recursive: true });
  renameSync(journal, path.join(backups, `replaced-${nameTime()}.db-wal`));
  removeJournals(file);
  writeFileSync(noteOfReplacement(file), '');
}
