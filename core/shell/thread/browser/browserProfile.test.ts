/*
 * Runs `prepareProfile` on a new temporary folder for each test. The locks are links made here,
 * leading to `<host name>-<process id>`, so no real browser is needed.
 */
import { spawn } from 'node:child_process';
import {
  existsSync,
  lstatSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { hostname, tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { prepareProfile } from './browserProfile';

let folder: string;
let lock: string;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-profile-'));
  lock = path.join(folder, 'SingletonLock');
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * Looks at the link itself. `existsSync` would follow it to a target that does not exist, and
 * answer false even with the lock in place.
 */
const isLocked = () => Boolean(lstatSync(lock, { throwIfNoEntry: false }));

it('removes the lock that a dead browser or another computer has left', async () => {
  for (const owner of ['other-host-1', `${hostname()}-999999999`]) {
    symlinkSync(owner, lock);
    await prepareProfile(folder);
    expect(isLocked()).toBe(false);
  }
});

it('waits until the previous browser has ended', async () => {
  // Ends well within the 3 seconds of patience. Had it been killed instead, its exit code would be
  // null and not 0.
  const previous = spawn('sleep', ['0.3']);
  symlinkSync(`${hostname()}-${previous.pid}`, lock);
  await prepareProfile(folder);
  expect(previous.exitCode).toBe(0);
  expect(isLocked()).toBe(false);
});

it('keeps what the browser has written to its preferences, and stops it from connecting ahead', async () => {
  await prepareProfile(folder);
  const file = path.join(folder, 'Default', 'Preferences');
  expect(existsSync(file)).toBe(true);
  writeFileSync(file, '{"changed":true,"net":{"other":1}}');
  await prepareProfile(folder);
  // The text is compared, so order counts: stored keys keep their places, and the new one is added
  // last within `net`.
  expect(readFileSync(file, 'utf8')).toBe(
    '{"changed":true,"net":{"other":1,"network_prediction_options":2}}',
  );
});
