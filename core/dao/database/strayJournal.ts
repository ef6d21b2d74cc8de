import { copyFileSync, existsSync, mkdirSync, mkdtempSync, renameSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { formatFileTime } from '../../utils/time/fileTime';
import { copyUnchanged } from './copyUnchanged';
import { copiesFolder, noteReplacement, removeCopy, removeJournals } from './databaseFiles';
import { isSoundCopy } from './findSoundCopy';
import { identifyJournal, isAnotherFile, readNote } from './lastStart';
import { tryTo } from './tryTo';

/**
 * A program that was killed leaves its journal, and SQLite would write that into whatever file has the name of the database by
 * then. Both together can have been copied, and then belong together. So can the note of the last start.
 */
export function putStrayJournalAside(file: string): void {
  const journal = `${file}-wal`;
  if (!existsSync(journal)) return;
  const isNoted = readNote(file)[1] === identifyJournal(file);
  if (!(isNoted && isAnotherFile(file)) && !tryTo(() => isOverwritten(file))) return;
  const backups = copiesFolder(file);
  mkdirSync(backups, { recursive: true });
  renameSync(journal, path.join(backups, `replaced-${formatFileTime(Date.now())}.db-wal`));
  removeJournals(file);
  noteReplacement(file);
}

/**
 * Whether another database was copied into the very file. That makes it newer than the journal, but so does SQLite when it has
 * moved something there. Only a journal that would spoil a sound file is a stranger to it.
 */
function isOverwritten(file: string): boolean {
  const journal = statSync(`${file}-wal`);
  if (journal.size === 0 || statSync(file).ctimeMs <= journal.mtimeMs) return false;
  // One of its own for each process: several can start at once, and a trial that vanishes looks like a journal that spoils.
  const folder = mkdtempSync(path.join(tmpdir(), `zezar-trial-${process.pid}-`));
  const trial = path.join(folder, 'trial.db');
  try {
    copyUnchanged(file, trial);
    if (isSoundCopy(trial)) return false;
    removeCopy(trial);
    copyFileSync(file, trial);
    return isSoundCopy(trial);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}
