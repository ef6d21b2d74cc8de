/*
 * Runs the program and the picture export with a browser that may use only one folder, and looks
 * at what remains in that folder. The first test leaves the profile folders of two data folders
 * behind, and the second leaves these out when it checks that the export has removed its own.
 * Where such confinement is not possible, the group is skipped.
 */
import { mkdtempSync, readdirSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import path from 'node:path';
import { PNG } from 'pngjs';
import { describe, expect, it, vi } from 'vitest';
import { ExportBrowser } from '../../core/shell/thread/browser/exportBrowser';
import { removeFolder } from '../support/cleanUp';
import { canConfine, writeConfinedBrowser } from '../support/confinedBrowser';
import { startProgram } from '../support/program';

describe.runIf(canConfine)('with a browser that may only use a folder of its own', () => {
  // This body runs while tests are collected, even for a skipped group, so canConfine is asked
  // again here.
  vi.stubEnv('ZEZAR_BROWSER', canConfine ? writeConfinedBrowser() : '');
  const listFolders = () => readdirSync(path.join(homedir(), 'snap/chromium/common'));

  it('shows the windows, and keeps what their pages store for each data folder', async () => {
    const parent = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
    for (const word of ['one', 'other']) {
      // Both data folders are called Notes and differ only in their parent, so the name alone
      // cannot keep their stored pages apart.
      const userDataFolder = path.join(parent, word, 'Notes');
      const { page, stop } = await startProgram({ userDataFolder });
      await expect.poll(() => page.evaluate('appBridge.window.isVisible()')).toBe(true);
      // In the second round a value here would mean that it sees what the first has stored.
      expect(await page.evaluate(`localStorage.getItem('word')`)).toBe(null);
      await page.evaluate(`localStorage.setItem('word', 'kept')`);
      await stop();
    }
    expect(listFolders()).toEqual([
      expect.stringMatching(/^Notes-\w+$/),
      expect.stringMatching(/^Notes-\w+$/),
    ]);
    await removeFolder(parent);
  });

  it('makes pictures of documents', async () => {
    const exporter = new ExportBrowser();
    const picture = PNG.sync.read(
      Buffer.from((await exporter.toPng('<body style="background: rgb(1, 2, 3)">')).file),
    );
    // The first three bytes are the red, green and blue of the top left pixel.
    expect([...picture.data.subarray(0, 3)]).toEqual([1, 2, 3]);
    await exporter.close();
    expect(listFolders().filter((name) => !name.startsWith('Notes-'))).toEqual([]);
  });
});
