/*
 * Tests how `AllNotes` fills itself from a fake core that answers in tiny portions. Each test sets
 * `stored`, and the fake lists the ids with their revisions from it, so changing `stored` between
 * or during requests plays the part of notes being written. `beforeAnswer` lets a test step in
 * while texts are on their way.
 */
import { expect, it } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import type { PageNote } from '../../../../common/types/notes/note';
import { startFakeCore } from '../../../api/fakeCore';
import { AllNotes } from './AllNotes';

/** What the core holds, by the notes' ids: the title, and how often the note was written. */
let stored: Record<number, [title: string, revision: number]>;
const titles = (notes: readonly PageNote[]) => notes.map(({ title }) => title);

function startCore(beforeAnswer = () => {}) {
  const read = (id: number) => (stored[id] ? noteRecord({ id, title: stored[id][0] }) : null);
  return startFakeCore({
    'note:get-all': ({ records = 0 } = {}) => {
      const ids = Object.keys(stored).map(Number);
      const notes = ids
        .slice(0, Math.min(records, 1))
        .map((id) => noteRecord({ id, title: stored[id]?.[0] }));
      const pagination = { page: 1, limit: 100_000, total: ids.length, totalPages: 1 };
      const listed = ids.map((id) => [id, stored[id]?.[1] ?? 0] as const);
      return { success: true, data: { notes, pagination, listed } };
    },
    'note:get-some': (ids) => {
      // At most two notes to an answer, so the page has to ask again for the rest. They are read
      // before `beforeAnswer` runs: what a test changes there comes too late for this answer.
      const data = ids.slice(0, 2).map(read);
      beforeAnswer();
      return { success: true, data };
    },
  });
}

it('shows the first notes at once, and asks for each text only once', async () => {
  stored = { 1: ['a', 1], 2: ['b', 1], 3: ['c', 1], 4: ['d', 1] };
  const core = startCore();
  const allNotes = new AllNotes();
  const shown: string[][] = [];
  const fetched = await Promise.all([allNotes.fetch((first) => shown.push(titles(first))), allNotes.fetch()]);
  expect(shown).toEqual([['a']]);
  expect(fetched.map(titles)).toEqual([
    ['a', 'b', 'c', 'd'],
    ['a', 'b', 'c', 'd'],
  ]);
  // The first list brings 'a' whole. One filling then asks for 2, 3 and 4, gets two of them, and
  // asks for 4 again. The other call waits and finds nothing left to ask for.
  expect(core.asked('note:get-some')).toHaveLength(2);

  stored = { 1: ['a', 1], 3: ['C', 2] };
  const next = await allNotes.fetch();
  expect(titles(next)).toEqual(['a', 'C']);
  // Note 1 still has revision 1, so the very same object comes back, while note 3 went from 1 to 2
  // and is fetched alone.
  expect(next[0]).toBe(fetched[0][0]);
  expect(core.asked('note:get-some').at(-1)).toEqual([[3]]);
});

it('shows the first notes also to who asks second', async () => {
  stored = { 1: ['a', 1], 2: ['b', 1], 3: ['c', 1] };
  const allNotes = new AllNotes();
  const shown: string[][] = [];
  let second: Promise<unknown> | undefined;
  startCore(() => {
    // Note 'a' is known by now, so this call asks for no whole records. What it shows comes from
    // what the first call has kept.
    second ??= allNotes.fetch((first) => shown.push(titles(first)));
  });
  await allNotes.fetch();
  await second;
  expect(shown).toEqual([['a']]);
});

it('answers what was written while the texts were on their way', async () => {
  stored = { 1: ['a', 1], 2: ['b', 1], 3: ['c', 1] };
  startCore(() => {
    // Notes 2 and 3 have just been read with their old texts. The list that `fetch` reads
    // afterwards has new revisions for 1 and 2, a new note 4 and no 3, so it fills once more and
    // forgets 3.
    stored = { 1: ['A', 2], 2: ['B', 2], 4: ['d', 1] };
  });
  expect(titles(await new AllNotes().fetch())).toEqual(['A', 'B', 'd']);
});
