import { mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { removeFolder } from '../support/cleanUp';
import { runProgram, startProgram } from '../support/program';

const patience = { timeout: 20_000 };

function makeFolder(files: Readonly<Record<string, string>>): string {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(path.dirname(path.join(folder, name)), { recursive: true });
    writeFileSync(path.join(folder, name), text);
  }
  return folder;
}

it('ends with an entry in the log when its database is none, and leaves the file alone', async () => {
  const userDataFolder = makeFolder({ 'database/zezar.db': 'no database, but somebody keeps it here' });
  const { exitCode } = runProgram({ userDataFolder });
  expect(await exitCode).toBe(0);
  expect(readFileSync(path.join(userDataFolder, 'zezar.log'), 'utf8')).toContain('服务初始化失败');
  expect(readFileSync(path.join(userDataFolder, 'database/zezar.db'), 'utf8')).toMatch(/^no database/);
  await removeFolder(userDataFolder);
});

it('starts without a tray, with files that it cannot read', async () => {
  const userDataFolder = makeFolder({
    'window-state.json': '{',
    'offline-sync-queue.json': '[',
    'device-id.txt': '',
  });
  const { page, stop } = await startProgram({ userDataFolder });
  await expect.poll(() => page.evaluate('appBridge.window.isVisible()'), patience).toBe(true);
  const notes = await page.evaluate('appBridge.notes.getAll({})');
  expect(notes).toMatchObject({ success: true, data: { notes: [expect.anything(), expect.anything()] } });
  await stop();
  await removeFolder(userDataFolder);
});
