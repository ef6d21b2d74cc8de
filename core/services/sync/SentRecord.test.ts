/*
 * Takes one record file through a torn line, fresh instances, a confirmation and a final flush.
 * Each new `SentRecord(file)` reads the disk again, so these checks rest on what was appended and
 * not on memory.
 */
import { appendFileSync, existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { SentRecord } from './SentRecord';

it('knows its own texts and their beginnings after a crash, and nothing else', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-sent-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'sent');
  new SentRecord(file).record([{ path: '/a', text: 'first' }]);
  appendFileSync(file, '\n{"path":"/a","text":"torn');
  new SentRecord(file).record([{ path: '/a', text: '第二稿' }, { path: '/picture' }]);

  const sent = new SentRecord(file);
  // The three letters take nine bytes. Five leave the first whole and two bytes of the second,
  // which decode to U+FFFD.
  const cutInALetter = Buffer.from('第二稿').subarray(0, 5).toString();
  const texts = ['first', 'fir', cutInALetter, 'first and more', 'torn'];
  expect(texts.map((text) => sent.isOwn('/a', text))).toEqual([true, true, true, false, false]);
  expect([sent.isOwn('/b', 'first'), sent.isOwn('/picture', ''), sent.has('/picture')]).toEqual([
    false,
    false,
    true,
  ]);

  const hasArrived = () =>
    ['first', '第二稿'].map((text) => new SentRecord(file).hasArrived({ path: '/a', text }));
  sent.confirm({ path: '/a', text: 'first' });
  expect(hasArrived()).toEqual([true, false]);
  // The text is known already, but a confirmation stands, so it is appended again and clears
  // `arrived`.
  sent.record([{ path: '/a', text: '第二稿' }]);
  expect(hasArrived()).toEqual([false, false]);

  sent.forget(['/a', '/picture']);
  sent.flush();
  expect(existsSync(file)).toBe(false);
});
