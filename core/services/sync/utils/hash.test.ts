/*
 * Compares fingerprints with the MD5 of the exact text that has to be hashed, so that a change of
 * a single byte in how a value is written out fails here.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { matchesNoteHash } from '../engine/manifest/manifest';
import {
  calculateMarkdownHash,
  calculateSettingsHash,
  calculateTodosHash,
  calculateWhiteboardHash,
} from './hash';

const md5 = (text: string) => createHash('md5').update(text).digest('hex');

// In the first row the indented `updated_at:` line goes, `updated_at_local:` stays, and `----`
// ends the front matter. With `\r\n` no front matter is recognised. Integer keys come in numeric
// order, 9 before 10, however they were sorted.
it.each([
  [
    calculateMarkdownHash('---\na: 1\n  updated_at: 5\nupdated_at_local: 1\n----\n文'),
    '---\na: 1\nupdated_at_local: 1\n----\n文',
  ],
  [calculateMarkdownHash('---\r\nupdated_at: 5\r\n---'), '---\r\nupdated_at: 5\r\n---'],
  [calculateMarkdownHash('---\nupdated_at: 5\n---'), '---\n\n---'],
  [calculateMarkdownHash(undefined), ''],
  [calculateWhiteboardHash('画', '{"a":"<"}'), '{"content":"{\\"a\\":\\"<\\"}","title":"画"}'],
  [
    calculateTodosHash([
      { id: 'b', updated_at: 1, db_id: 2 },
      { id: 'a', done: true },
    ]),
    '[{"done":true,"id":"a"},{"id":"b"}]',
  ],
  [calculateTodosHash(null), '[]'],
  [
    calculateSettingsHash({ b: [{ z: 1, Z: 1e21 }], 10: null, 9: -0 }),
    '{"9":0,"10":null,"b":[{"Z":1e+21,"z":1}]}',
  ],
])('%s is the fingerprint of %j', (hash, text) => {
  expect(hash).toBe(md5(text));
});

it('accepts the fingerprint that older phones gave a whiteboard', () => {
  // Here `<`, `&` and `=` are hashed as escapes, which `calculateWhiteboardHash` does not write.
  const h = md5('{"content":"\\u003c\\u0026","title":"a\\u003db"}');
  const entry = { v: 1, t: 1, d: 0, h, ext: '.wb', meta: { title: 'a=b' } } as const;
  expect([matchesNoteHash('<&', entry), matchesNoteHash('<', entry)]).toEqual([true, false]);
});
