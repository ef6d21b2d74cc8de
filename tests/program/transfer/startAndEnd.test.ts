/*
 * Follows notes through a WebDAV server while the program is closed and started again on the same
 * data folder. A plain test device plays the other computer: it syncs to see what the program sent
 * while ending, and writes a note that the next start has to fetch. At the end the proxy makes
 * uploads hang, and the unsent note has to arrive through the run that follows.
 */
import { existsSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { createDevice } from '../../../core/services/sync/testDevices';
import { removeFolder } from '../../support/cleanUp';
import { useWebDav } from '../../support/peers/useWebDav';
import { type SyncDevice, startSyncDevice } from '../../support/screens/syncDevice';

const dav = useWebDav('apache');

/** Settles when no window is left. */
async function quit({ program: { page } }: SyncDevice): Promise<void> {
  // The listening begins before the close is asked for, as an event that came earlier would be
  // missed.
  const closed = page.waitForEvent('close');
  // The timer lets the evaluation return before the page it runs in goes away.
  await page.evaluate('setTimeout(() => appBridge.window.close())');
  await closed;
}

it('sends the last words without a window, and fetches those of others soon after a start', async () => {
  const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-data-'));
  onTestFinished(() => removeFolder(userDataFolder));
  const other = await createDevice('b', dav.account);
  const first = await startSyncDevice({ userDataFolder });
  await first.ask('settings.set', 'close_to_tray', false);
  await first.connect(dav.account);
  await first.ask('sync.toggleAutoSync', true);
  await first.ask('notes.create', { title: '最后一句', content: '关机前写的' });
  await quit(first);
  expect(await first.program.exitCode).toBe(0);
  await other.sync();
  const titles = () => Object.values(other.state().notes).map(({ title }) => title);
  expect(titles()).toContain('最后一句');

  other.write('n', { title: '另一台写的', content: 'text' });
  await other.sync();
  const second = await startSyncDevice({ userDataFolder });
  await expect.poll(() => second.program.page.getByText('另一台写的').count()).toBeGreaterThan(0);

  // A server that hangs holds up neither the windows nor the next start, and nothing is lost.
  await second.ask('notes.create', { title: '没发完的', content: 'text' });
  dav.proxy.fail({ method: 'PUT', times: Number.POSITIVE_INFINITY }, 'hang');
  await quit(second);
  await expect.poll(() => dav.proxy.writes().some(({ method }) => method === 'PUT')).toBe(true);
  await startSyncDevice({ userDataFolder });
  // The hanging run must be over before the proxy works again, so that the note's arrival is the
  // work of the new run.
  expect(await second.program.exitCode).toBe(0);
  dav.proxy.reset();
  await expect.poll(() => other.sync().then(titles)).toContain('没发完的');
  // The pass that has sent it may not have ended yet.
  await expect.poll(() => existsSync(path.join(userDataFolder, 'sync-manifest.lock'))).toBe(false);
});
