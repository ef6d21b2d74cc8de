/*
 * Checks when a built part counts as stale, against real files in a temporary folder made anew for
 * each case. Each row stamps the output, makes one change and asks again: changed, added or
 * removed sources count, a `.test.ts` file among them does not.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { isStale, leaveStamp, takeStamp } from './staleness.mjs';

let folder: string;
const write = (file: string, text: string) => writeFileSync(path.join(folder, file), text);

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-stale-'));
  for (const place of ['sources/deep', 'built']) mkdirSync(path.join(folder, place), { recursive: true });
  write('sources/deep/a.ts', 'one');
  write('lock.json', '{}');
});
afterEach(() => rmSync(folder, { recursive: true }));

/**
 * A function, because `folder` gets its value only in `beforeEach`, after the table of cases has
 * been read. One source is a folder and the other a single file.
 */
const getPart = () => ({
  name: 'part',
  sources: [path.join(folder, 'sources'), path.join(folder, 'lock.json')],
  output: path.join(folder, 'built'),
});

it.each([
  { change: 'nothing', apply: () => {}, expected: false },
  { change: 'a test', apply: () => write('sources/a.test.ts', ''), expected: false },
  { change: 'a source', apply: () => write('sources/deep/a.ts', 'another'), expected: true },
  { change: 'a new source', apply: () => write('sources/b.ts', ''), expected: true },
  {
    change: 'a source that went',
    // Only the file goes; the emptied `sources/deep` stays, so the stamp must notice a missing
    // file without a missing folder.
    apply: () => rmSync(path.join(folder, 'sources/deep/a.ts')),
    expected: true,
  },
  { change: 'a file by itself', apply: () => write('lock.json', '{ }'), expected: true },
])('after $change the output is stale: $expected', ({ apply, expected }) => {
  const part = getPart();
  // The output folder exists but has no stamp yet, which must already count as stale.
  expect(isStale(part)).toBe(true);
  // Stamped before `apply`, so that the stamp describes the sources as they were; taken
  // afterwards, it would cover the change and the rows expecting `true` would fail.
  leaveStamp(part.output, takeStamp(part));
  apply();
  expect(isStale(part)).toBe(expected);
});
