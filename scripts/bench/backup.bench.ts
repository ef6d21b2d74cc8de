/*
 * Compares the highest memory of the core after a backup of 2000 pictures and of 200, to show
 * whether it grows with the amount of data. Each measurement fills a new folder, starts a device
 * on it, asks for the backup and reads the peak from `/proc`, so it needs Linux. A peak never
 * falls while a process lives, which is why no program is used twice.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { FakePrograms } from '../../tests/desktop/support/FakePrograms';
import { cleanUpOnce } from '../../tests/support/cleanUp';
import { findProgramIn } from '../../tests/support/programInFolder';
import { startSyncDevice } from '../../tests/support/screens/syncDevice';
import { compare } from './support/compare';
import { makeNoteFolder } from './support/noteFolder';

compare("The core's highest memory during a backup of ten times the pictures", {
  unit: 'MB',
  rounds: 1,
  prepare: async () => ({
    program: { name: '2,000 of 400 KB', measure: () => measureBackup(2000) },
    baseline: { name: '200', measure: () => measureBackup(200) },
  }),
});

async function measureBackup(pictures: number): Promise<number> {
  const folder = await makeNoteFolder(100);
  mkdirSync(path.join(folder, 'images'));
  for (let number = 0; number < pictures; number++) {
    // Random bytes hardly compress, so the archive gets about as large as its pictures: 2000 of
    // them make 800 MB.
    writeFileSync(path.join(folder, 'images', `${number}.jpg`), randomBytes(400_000));
  }
  const dialogs = new FakePrograms();
  cleanUpOnce(async () => dialogs.uninstallAll());
  dialogs.install('zenity', { output: path.join(folder, 'backup.zip') });
  // The folder of the fake `zenity` comes first, so it is found before an installed one and
  // answers with the path of the archive.
  const env = { PATH: `${dialogs.env.PATH}:${process.env.PATH}` };
  const device = await startSyncDevice({ userDataFolder: folder, env });

  const { error } = await device.ask<{ readonly error?: string }>('backup.create');
  if (error) throw new Error(error);
  // Read before the program stops, since the entry in `/proc` goes away with the process.
  const status = readFileSync(`/proc/${findProgramIn(folder)}/status`, 'utf8');
  await device.program.stop();
  // The kernel gives the value in kB, so 524288 becomes 512 MB. Without a match the result is
  // `NaN`.
  return Number(/VmHWM:\s*(\d+)/.exec(status)?.[1]) / 1024;
}
