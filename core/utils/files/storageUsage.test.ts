/*
 * Measures small folders written for each test and checks the sizes by category, the total and the
 * share of the disk. The disk reader is replaced by fixed block counts where exact numbers matter.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { getLocalUsageStats } from './storageUsage';

let folder: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-usage-'));
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

function write(name: string, bytes: number): void {
  const file = path.join(folder, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, Buffer.alloc(bytes));
}

/**
 * Flattens the categories into one record of sizes by id, with the total last. The default folder
 * is read at each call, so it is the one that beforeEach has just made.
 */
async function measure(userData = folder): Promise<Record<string, number>> {
  const { categories, totalBytes } = await getLocalUsageStats(userData);
  return { ...Object.fromEntries(categories.map(({ id, sizeBytes }) => [id, sizeBytes])), totalBytes };
}

// The sizes are powers of two, so a sum shows exactly which files went into it: 7 is 1 + 2 + 4,
// and 768 is 256 + 512, the two files that no category lists. Comparing entries also fixes the
// order of the categories.
it('sorts the bytes into the categories', async () => {
  write('database/zezar.db', 1);
  write('database/backups/pre-migration-2026-05-08.db', 2);
  write('zezar.db-wal', 4);
  write('images/whiteboard/a.png', 8);
  write('wallpaper/current.jpg', 16);
  write('plugins/clock/index.js', 32);
  write('sync-manifest.json', 64);
  write('zezar.log.old', 128);
  write('logs/app.log', 256);
  write('secret.key', 512);
  expect(Object.entries(await measure())).toEqual([
    ['database', 7],
    ['images', 24],
    ['audio', 0],
    ['plugins', 32],
    ['sync', 64],
    ['appFiles', 128],
    ['other', 768],
    ['totalBytes', 1023],
  ]);
});

it('counts a category that was moved elsewhere, but not in the total', async () => {
  write('elsewhere/song.mp3', 100);
  const userData = path.join(folder, 'data');
  mkdirSync(userData);
  // The category path is handed to stat, which follows the link and finds 100 bytes. The walk for
  // the total meets the same link as a folder entry and skips it, so the total is 0, and "other"
  // is held at 0 instead of becoming -100. The type 'junction' has an effect on Windows only.
  symlinkSync(path.join(folder, 'elsewhere'), path.join(userData, 'audio'), 'junction');
  expect(await measure(userData)).toMatchObject({ audio: 100, other: 0, totalBytes: 0 });
});

it('compares the data with the disk', async () => {
  write('a', 1000);
  // 100 × 200 blocks make 20,000 bytes, of which 100 × 50 are available; 1,000 bytes of data are
  // 0.05 of the whole.
  const disk = { bsize: 100, blocks: 200, bavail: 50 };
  expect(await getLocalUsageStats(folder, async () => disk)).toMatchObject({
    diskTotalBytes: 20_000,
    diskAvailableBytes: 5_000,
    usageRatio: 0.05,
  });
  // Ten blocks are free but none is available to the user, so the answer must be 0 and not 1,000.
  const full = { ...disk, bavail: 0, bfree: 10 };
  expect(await getLocalUsageStats(folder, async () => full)).toMatchObject({ diskAvailableBytes: 0 });
  const unreadable = async () => Promise.reject(new Error('ENOSYS'));
  expect(await getLocalUsageStats(folder, unreadable)).toMatchObject({
    totalBytes: 1000,
    diskTotalBytes: null,
    diskAvailableBytes: null,
    usageRatio: null,
  });
});

// With an empty path, the joined category paths would be relative and measure the working
// directory.
it('refuses to measure nothing', async () => {
  await expect(getLocalUsageStats('')).rejects.toThrow('userDataPath is required');
});
