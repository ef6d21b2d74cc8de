/*
 * Tests the file of unsent words on a real disk, in a fresh folder for each test. A second
 * UnsentWordsFile over the same path plays the next run of the program, because the file is read
 * only on construction.
 */
import { mkdirSync, mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { UnsentWordsFile } from './UnsentWordsFile';

let folder: string;
let file: string;
beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'unsent-words-'));
  file = path.join(folder, 'unsent-words.json');
});
afterEach(() => rmSync(folder, { recursive: true }));

it('gives the next run the latest words of each place, until a page has changed them', async () => {
  const words = new UnsentWordsFile(file);
  const typed = ['b', 'bu', 'buy'].map((text, at) => words.keep({ key: 'todo', text, at }));
  await Promise.all([...typed, words.keep({ key: 'note', text: '想法', at: 5 })]);
  // Its time of 4 is older than the 5 already known, so "想法" must stay.
  await words.keep({ key: 'note', text: 'late', at: 4 });
  expect(words.getFormer()).toEqual([]);

  const next = new UnsentWordsFile(file);
  const note = { key: 'note', text: '想法', at: 5 };
  expect(next.getFormer()).toEqual([{ key: 'todo', text: 'buy', at: 2 }, note]);
  await next.keep({ key: 'todo', text: '', at: 6 });
  expect(next.getFormer()).toEqual([note]);
  expect(new UnsentWordsFile(file).getFormer()).toEqual([note, { key: 'todo', text: '', at: 6 }]);
  // The mask picks the permissions of group and others, and none may be set.
  if (process.platform !== 'win32') expect(statSync(file).mode & 0o077).toBe(0);
});

it('tells when it could not write, and writes all with the next words', async () => {
  const words = new UnsentWordsFile(file);
  mkdirSync(file); // No file can take its place.
  await expect(words.keep({ key: 'todo', text: 'buy', at: 1 })).rejects.toThrow();
  rmSync(file, { recursive: true });
  // The failed words stayed in memory, so this write holds both places.
  await words.keep({ key: 'note', text: 'idea', at: 2 });
  expect(new UnsentWordsFile(file).getFormer()).toHaveLength(2);
});
