import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import { identify, readBirth, readNumber } from './databaseFiles';
import { tryTo } from './tryTo';

const OPENING = 'database_opening';

const notePath = (file: string) => path.join(path.dirname(file), 'opened.txt');

/** For the next start: which file was open, with which content, and which journal belongs to it. */
export function noteOpenedFile(file: string, opening = ''): void {
  const parts = [identify(file), identifyJournal(file), readBirth(file), opening];
  try {
    writeFileSync(notePath(file), parts.join(' '));
  } catch (error) {
    console.warn('记录数据库文件失败:', errorMessage(error)); // a full disk must not keep the program from starting
  }
}

/**
 * Whether it is another file than at the last start, such as an older copy that somebody has put back. A disk can get another
 * device number with each start, and some give their files new numbers then; the first moment of a file stays. A new file can
 * have the number of one that was deleted.
 */
export function isAnotherFile(file: string): boolean {
  const [formerFile, , formerBirth = '0'] = readNote(file);
  const birth = readBirth(file);
  if (formerFile === undefined) return false;
  // Windows gives the first moment of a file to the next one of that name.
  if (process.platform !== 'win32' && formerBirth !== '0' && birth !== '0') return formerBirth !== birth;
  return readNumber(formerFile) !== readNumber(identify(file));
}

/** Whether another content has come into the file since the last start, as by copying over it. */
export function hasOtherContent(db: Database): boolean {
  const [, , , opening] = readNote(db.name);
  return opening !== undefined && opening !== readOpening(db);
}

/** Gives this start a name, which older copies don't know. */
export function nameOpening(db: Database): void {
  tryTo(() => db.prepare('REPLACE INTO settings (key, value) VALUES (?, ?)').run(OPENING, randomUUID()));
  noteOpenedFile(db.name, readOpening(db));
}

export function readOpening(db: Database): string {
  return String(db.prepare('SELECT value FROM settings WHERE key = ?').pluck().get(OPENING) ?? '');
}

export function readNote(file: string): string[] {
  return existsSync(notePath(file)) ? readFileSync(notePath(file), 'utf8').split(' ') : [];
}

/** With its first moment: a new file can get the number of one that was deleted. */
export function identifyJournal(file: string): string {
  const journal = `${file}-wal`;
  return `${identify(journal)}:${readBirth(journal)}`;
}
