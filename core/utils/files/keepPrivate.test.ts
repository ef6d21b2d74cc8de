/*
 * Checks the rights that keepPrivate leaves on real folders. They are closed as a whole when
 * everything directly in them belongs to the current user; otherwise only the program's own
 * subfolders are closed. Windows is skipped, as keepPrivate sets no rights there.
 */
import { chmodSync, chownSync, mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { keepPrivate } from './keepPrivate';

describe.skipIf(process.platform === 'win32')('the data folder', () => {
  let home = '';
  beforeEach(() => {
    home = mkdtempSync(path.join(os.tmpdir(), 'private-'));
  });
  afterEach(() => rmSync(home, { recursive: true }));
  const modeOf = (name: string) => (statSync(path.join(home, name)).mode & 0o777).toString(8);

  test('is closed to others, whether it is new or was open before', () => {
    mkdirSync(path.join(home, 'open', 'database'), { recursive: true });
    chmodSync(path.join(home, 'open'), 0o755);
    for (const name of ['open', 'deep/new']) keepPrivate(path.join(home, name));
    expect([modeOf('open'), modeOf('deep/new')]).toEqual(['700', '700']);
  });

  // Only root can give a file away, so the test needs uid 0. One foreign owner directly in the
  // folder makes it shared: home stays at 755, while images is tightened and the absent database
  // is created with 700.
  test.runIf(process.getuid?.() === 0)('leaves others the way to files of their own in it', () => {
    chmodSync(home, 0o755);
    mkdirSync(path.join(home, 'images'));
    writeFileSync(path.join(home, 'theirs.txt'), '');
    chownSync(path.join(home, 'theirs.txt'), 65534, 65534);
    keepPrivate(home);
    expect([modeOf('.'), modeOf('images'), modeOf('database')]).toEqual(['755', '700', '700']);
  });
});
