/*
 * Fills a scratch folder with directories that must stay and others that must go, runs the cleanup
 * once and compares what is left.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { makeFolderOfProcess, removeAbandonedFolders } from './temporaryFolders';

test('what killed processes have left goes, and nothing that somebody may still use', async () => {
  const place = mkdtempSync(path.join(os.tmpdir(), 'place-'));
  onTestFinished(() => rmSync(place, { recursive: true }));
  // The parent process is alive during the test, so its number counts as running.
  const running = `zezar-restore-${process.ppid}-abcdef`;
  // The second is too new, the third has an unlisted prefix, and `notes` has five characters where
  // six are needed.
  const kept = [running, 'zezar-backup-Young1', 'zezar-data-abcdef', 'zezar-restore-notes'];
  for (const name of [...kept, 'zezar-restore-4194999-AbCd12', 'zezar-stt-Old123']) {
    mkdirSync(path.join(place, name));
    writeFileSync(path.join(place, name, 'zezar.db'), '');
  }
  // Without a process number only age decides, so it is set back to 1970.
  utimesSync(path.join(place, 'zezar-stt-Old123'), 0, 0);
  await makeFolderOfProcess(place, 'zezar-restore-'); // by a process that had the same number
  await removeAbandonedFolders(place);
  expect(readdirSync(place).sort()).toEqual(kept.sort());
});
