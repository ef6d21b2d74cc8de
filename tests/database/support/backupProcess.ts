/*
 * Runs one backup or restore as a separate process that can die halfway. The database is opened
 * and a waiting restore finished first; only then are Sqlite's `backup` and `ArchiveReader`'s
 * `extract` wrapped, so work done while starting passes no step. The wrappers call the originals
 * and report to `reach`, which compares each step with the one from the command line.
 */
import Sqlite from 'better-sqlite3';
import { DatabaseManager } from '../../../core/dao/DatabaseManager';
import { ArchiveReader } from '../../../core/services/backup/ArchiveReader';
import { BackupService } from '../../../core/services/backup/BackupService';
import { finishRestore } from '../../../core/services/backup/waitingFiles';
import { installShell } from '../../../core/shell';
import { createRecordingShell } from '../../../core/shell/recording/RecordingShell';

// Writes or restores an archive and prints the answer, unless it kills itself at the named step. "start" does what the
// program's next start does about it.
const [task, folder = '', archive = '', lastStep] = process.argv.slice(2);

function reach(step: string): void {
  if (step === lastStep) process.kill(process.pid, 'SIGKILL');
}

// Standard output carries the JSON answer, so log lines must not mix with it.
console.log = () => {};
const { shell, dialogs } = createRecordingShell(folder);
installShell(shell);
dialogs.openAnswers.push([archive]);
dialogs.saveAnswers.push(archive);
const manager = new DatabaseManager(new URL(process.env.QUICK_CHECK_SCRIPT ?? ''));
await manager.initialize(`${folder}/zezar.db`);
await finishRestore(manager);
if (task === 'start') process.exit();

const { backup } = Sqlite.prototype;
Sqlite.prototype.backup = async function (this: Sqlite.Database, file: string, options) {
  const what = file === manager.getDatabasePath() ? 'the database' : 'the copy';
  const progress = ({ totalPages, remainingPages }: Sqlite.BackupMetadata) => {
    if (remainingPages < totalPages) reach(`in ${what}`);
    // The result is the number of pages to copy next. Of 10 pages 5 are asked for, so the
    // following call finds 5 remaining and the process ends with half a file written.
    return Math.ceil(totalPages / 2);
  };
  reach(`before ${what}`);
  const outcome = await backup.call(this, file, lastStep === `in ${what}` ? { progress } : options);
  if (outcome.totalPages > 0) reach(`after ${what}`);
  return outcome;
};
const { extract } = ArchiveReader.prototype;
ArchiveReader.prototype.extract = async function (this: ArchiveReader, name, place) {
  await extract.call(this, name, place);
  reach(`after ${name}`);
};

const service = new BackupService(manager, async () => () => {});
const answer = await (task === 'restore' ? service.restoreBackup() : service.createBackup());
// Exits from the callback, since an earlier exit could cut the answer off.
process.stdout.write(JSON.stringify(answer), () => process.exit());
