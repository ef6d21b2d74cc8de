/*
 * Starts the program through npm, finds its window by the debugging port, then ends npm and waits
 * for that window to close.
 */
import { spawn } from 'node:child_process';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { it } from 'vitest';
import { endProcess } from '../support/childProcess';
import { cleanUpOnce, removeFolder } from '../support/cleanUp';
import { findFreePort } from '../support/freePort';
import { findWindowPage } from '../support/program';

it('npm start hands its arguments to the program and takes it along when it is ended', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  const port = await findFreePort();
  // Finding the window at this port shows that the arguments after "--" have arrived.
  const options = [`--user-data-dir=${folder}`, `--remote-debugging-port=${port}`];
  const npm = spawn('npm', ['start', '--', ...options], { stdio: 'ignore' });
  cleanUpOnce(async () => {
    await endProcess(npm);
    await removeFolder(folder);
  });

  const page = await findWindowPage(port);
  await page.waitForLoadState();
  // Listens before npm is ended, as an earlier close event would be missed.
  const windowIsGone = new Promise((resolve) => page.once('close', resolve));
  await endProcess(npm);
  await windowIsGone;
});
