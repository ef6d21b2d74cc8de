/*
 * Pins the rules of `decideOperation` with a table of short texts. Two helpers turn each row into
 * the server's, this device's and the last agreed entry, and ask for a decision as device "m" at
 * time 50. The decision is flattened to one string and compared with the row's last column. A
 * separate case looks at the values inside a tombstone, of which the table sees only the field
 * name.
 */
import { expect, it } from 'vitest';
import type { SyncManifestEntry } from '../../../../../common/types/sync/sync';
import { decideOperation } from './decideOperation';

/** The fingerprint and the time, then any of: "gone", "wb", "by:<device>", "title:<title>". */
function entry(text: string): SyncManifestEntry | undefined {
  // No entry at all, unlike "gone", which gives an entry with `d` 1.
  if (text === '-') return undefined;
  const [h = '', t, ...words] = text.split(' ');
  const named = (name: string) => words.find((word) => word.startsWith(`${name}:`))?.split(':')[1];
  const [d, ext] = [words.includes('gone') ? 1 : 0, words.includes('wb') ? '.wb' : '.md'] as const;
  // Without "by:" `dev` stays undefined, which `isLater` reads as '' and so as lower than "m".
  // That is why 'a 3 title:x' against 'a 3 title:y' without a base gives "upload".
  return { v: 1, h, t: Number(t), d, ext, dev: named('by'), meta: { title: named('title') } };
}

function decide(id: string, remote: string, local: string, cached: string) {
  const entries = { remoteEntry: entry(remote), localEntry: entry(local), cachedEntry: entry(cached) };
  // "m" lies between the devices "a" and "z", so a tie can go both ways: 'b 3 by:z' against 'c 3'
  // downloads, with "by:a" it uploads.
  const circumstances = { deviceId: 'm', now: 50, isPurged: id === 'purged', hasLeakedSettings: false };
  return decideOperation(id, entries, circumstances);
}

// The base often settles a row. With 'a 3 gone' there and 'a 4' here, the base 'a 3 gone' gives
// "upload", as 4 is later than both. With the base 'a 4 gone' the note wasn't used since, as 4
// isn't later than 4, and it is deleted here.
it.each([
  // Id, server, here, base, outcome.
  ['note', '-', '-', 'a 2', ''],
  ['note', 'a 2 gone', '-', '-', 'same'],
  ['note', 'a 2', '-', 'a 2', 'download'],
  ['purged', 'a 2', '-', 'a 2', 'upload-delete purged tombstone'],
  ['purged', 'a 2', '-', '-', 'upload-delete purged tombstone'],
  ['purged', 'b 3', '-', 'a 2', 'download purged'],
  ['purged', 'a 3', '-', 'a 2 gone', 'download purged'],
  ['note', '-', 'a 2 gone', '-', 'same'],
  ['note', '-', 'a 2', 'a 2', 'upload'],
  ['note', 'a 3 gone', 'b 4', 'a 2', 'upload'],
  ['note', 'a 3 gone', 'b 4', '-', 'delete-local'],
  ['note', 'a 3 gone', 'a 3', 'a 2', 'delete-local'],
  ['note', 'a 3 gone', 'a 4', 'a 4 gone', 'delete-local'],
  ['note', 'a 3 gone', 'a 4', 'a 3 gone', 'upload'],
  ['note', 'b 9', 'a 3 gone', 'a 2', 'upload-delete'],
  ['note', 'b 9', 'a 3 gone', 'a 3 gone', 'download'],
  ['note', 'b 3', 'a 3 gone', 'a 3 gone', 'upload-delete'],
  ['note', 'a 9', 'a 3 gone', '-', 'download'],
  ['note', 'a 2', 'a 3 gone', '-', 'upload-delete'],
  ['note', 'a 2 gone', 'b 3 gone', '-', 'same'],
  ['note', 'a 2', 'b 3 wb', 'a 2', 'upload'],
  ['note', 'a 2', 'b 2 wb', 'a 2', 'download'],
  ['note', 'c 9 wb', 'b 3 wb', 'a 2', 'upload'],
  ['note', 'a 9', 'a 2 title:x', 'a 2', 'upload'],
  ['note', 'a 2 title:x', 'a 9', 'a 2', 'download'],
  ['note', 'a 4 title:x', 'a 3 title:y', 'a 2', 'join'],
  ['note', 'a 3 title:x', 'a 3 title:y', '-', 'upload'],
  ['note', 'a 2', 'a 9', 'b 2', 'same'],
  ['note', 'b 3', 'a 9', 'a 2', 'download'],
  ['note', 'b 3', 'a 9 title:x', 'a 2', 'join'],
  ['note', 'b 3 title:y', 'a 9 title:x', 'a 2', 'join'],
  ['note', 'a 9', 'b 3', 'a 2', 'upload'],
  ['note', 'a 9 title:x', 'b 3', 'a 2', 'join'],
  ['note', 'a 0', 'b 3 title:x', 'a 2 title:x', 'upload'],
  ['note', 'b 4', 'c 3', 'a 2', 'join isConflict'],
  ['note', 'b 3', 'c 4', '-', 'upload'],
  ['note', 'b 3 by:z', 'c 3', '-', 'download'],
  ['note', 'b 3 by:a', 'c 3', '-', 'upload'],
  ['global_todos', 'b 2', 'a 9', 'a 2', 'download'],
  ['global_todos', 'a 9', 'b 2', 'a 2', 'upload'],
  ['global_todos', 'b 3', 'c 4', 'a 2', 'merge-todos'],
  ['global_todos', 'b 3', 'c 4', '-', 'merge-todos'],
  ['global_settings', 'b 3', 'c 4', 'a 2', 'upload'],
  ['global_settings', 'b 3', 'a 2', 'a 2', 'download'],
  ['global_settings', 'b 3', 'c 3', 'a 2', 'download'],
  ['global_settings', 'b 3', 'c 9', '-', 'download'],
])('%s: server "%s", here "%s", base "%s" gives "%s"', (id, remote, local, cached, outcome) => {
  // A null decision ends up as '', which the first row expects. Of the other fields only the names
  // are compared, in the order in which the decision lists them.
  const { operation = '', ...more } = decide(id, remote, local, cached) ?? {};
  expect([operation, ...Object.keys(more)].join(' ')).toBe(outcome);
});

it("dates the deletion of a purged note after the server's entry, whatever the clocks say", () => {
  // The later of 50 and 70 + 1 is 71. Dated 50, the deletion would look older than the entry it
  // replaces.
  expect(decide('purged', 'a 70', '-', '-')?.tombstone).toMatchObject({ h: 'a', d: 1, t: 71, dev: 'm' });
});
