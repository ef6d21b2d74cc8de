/*
 * Exercises the queue with a real file in a temporary folder, a recording shell and a fake clock.
 * Tests switch the network through `isConnected` and compare the queue in memory with the file.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { installShell } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { NetworkService } from '../network/NetworkService';
import { OfflineSyncQueue } from './OfflineSyncQueue';

let folder: string;
let recording: RecordingShell;
/**
 * The mock reads this at each call, so a test can change it midway.
 */
let isConnected: boolean;
let network: NetworkService;

const file = () => path.join(folder, 'offline-sync-queue.json');
const stored = () => JSON.parse(readFileSync(file(), 'utf8'));

beforeEach(() => {
  // Comes before `network.start`, so that its timing follows the fake clock.
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-queue-'));
  recording = createRecordingShell(folder);
  isConnected = true;
  vi.spyOn(recording.shell.network, 'isConnected').mockImplementation(() => isConnected);
  installShell(recording.shell);
  network = new NetworkService();
  network.start();
});
afterEach(() => {
  network.stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
  installShell();
  rmSync(folder, { recursive: true });
});

it('replays everything as one sync and keeps what came meanwhile', async () => {
  const queue = new OfflineSyncQueue(network);
  queue.enqueue({ type: 'manual-sync' });
  queue.enqueue({ type: 'manual-sync' });
  // Queues during the sync, after `flush` has noted its batch; 'late' must therefore survive while
  // both earlier entries go.
  const sync = vi.fn(async () => {
    queue.enqueue({ type: 'late' });
    return { success: true };
  });
  queue.setSyncFunction(sync);
  expect(await queue.flush()).toEqual({ success: true });
  expect(sync).toHaveBeenCalledTimes(1);
  expect(stored()).toMatchObject([{ type: 'late' }]);
  // A new queue on the same file stands in for a restart.
  expect(new OfflineSyncQueue(network).length).toBe(1);
});

// A reported failure and a rejection end alike: `flush` answers undefined and removes nothing.
it.each([
  ['reports a failure', async () => ({ success: false })],
  ['fails', async () => Promise.reject(new Error('同步服务未启用'))],
])('keeps the queue when the sync %s', async (_what, sync) => {
  const queue = new OfflineSyncQueue(network);
  queue.enqueue({ type: 'manual-sync' });
  queue.setSyncFunction(sync);
  expect(await queue.flush()).toBeUndefined();
  expect([queue.length, stored().length]).toEqual([1, 1]);
});

it('waits for the network, and tells the windows when it is back', async () => {
  isConnected = false;
  // Lets the service notice the loss first; otherwise `startAutoFlush` would sync at once.
  await vi.advanceTimersByTimeAsync(30_000);
  const queue = new OfflineSyncQueue(network);
  queue.enqueue({ type: 'manual-sync' });
  const sync = vi.fn(async () => ({ success: true }));
  queue.setSyncFunction(sync);
  queue.startAutoFlush();
  // The second call finds the timer set and adds no further listener.
  queue.startAutoFlush();
  expect(sync).not.toHaveBeenCalled();

  recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
  isConnected = true;
  // Half of the queue's 60-second retry interval, so the sync comes from the status change and not
  // from the retry.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(sync).toHaveBeenCalledTimes(1);
  expect(queue.length).toBe(0);
  expect(recording.pages.pushed).toMatchObject([{ channel: 'network:status-changed', payload: true }]);
});

it('leaves a file that it cannot read alone', () => {
  // Valid JSON, but no array. `enqueue` must throw before writing, or the unread content would be
  // lost.
  writeFileSync(file(), '{"old":1}');
  const queue = new OfflineSyncQueue(network);
  expect(queue.length).toBe(0);
  expect(() => queue.enqueue({})).toThrow('无法读取离线同步队列：离线队列格式无效');
  expect(stored()).toEqual({ old: 1 });
});
