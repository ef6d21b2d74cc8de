import { expect, it } from 'vitest';
import { noteRecord } from '../../../../common/testRecords';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { startFakeCore } from '../../../api/fakeCore';
import { AllNotes } from './AllNotes';

it('puts the list together from what it knows and what has changed', async () => {
  const allNotes = new AllNotes();
  const fetchFrom = async (version: string, ids: readonly number[], ...notes: readonly NoteRecord[]) => {
    const pagination = { page: 1, limit: 100_000, total: ids.length, totalPages: 1 };
    const core = startFakeCore({
      'note:get-all': () => ({ success: true, data: { notes, pagination, listed: { version, ids } } }),
    });
    const fetched = await allNotes.fetch();
    return { fetched, question: core.asked('note:get-all')[0] };
  };
  const titles = (notes: readonly { readonly title: string }[]) => notes.map(({ title }) => title);

  const first = await fetchFrom(
    '1',
    [1, 2],
    noteRecord({ id: 1, title: 'a' }),
    noteRecord({ id: 2, title: 'b' }),
  );
  expect(titles(first.fetched)).toEqual(['a', 'b']);

  const edited = await fetchFrom('2', [2, 1], noteRecord({ id: 2, title: 'B' }));
  expect(JSON.stringify(edited.question)).toContain('"since":"1"');
  expect(titles(edited.fetched)).toEqual(['B', 'a']);
  expect(edited.fetched[1]).toBe(first.fetched[0]);

  expect(titles((await fetchFrom('3', [1])).fetched)).toEqual(['a']);
});
