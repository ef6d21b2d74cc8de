/// <reference types="vite/client" />
import { noteRecord } from '../../common/testRecords';
import type { PageNote } from '../../common/types/notes/note';
import * as selections from '../../src/home/data/noteSelections';
import { findTopWords } from '../../src/home/data/topWords';
import { toPageNote } from '../../src/store/main/notes/noteList';
import { compare } from './support/compare';

const TEXT = 'We discussed the **editor** and `its code`. 会议记录：下周完成设计，然后开始测试。\n\n'.repeat(
  20,
);

compare('The home cards after an edit of one among 10,000 notes', {
  unit: 'µs',
  rounds: 7,
  prepare: async () => {
    // The counter goes into every content, so no two notes made here have the same text, not even
    // two with the same id.
    let version = 0;
    const makeNote = (id: number) => {
      // The days run from 10 to 28, always two digits and valid in January: id 5000 gives 5000 %
      // 19 = 3 and so the 13th.
      const updated_at = `2020-01-${10 + (id % 19)} 08:00:00`;
      return toPageNote(noteRecord({ id, updated_at, tags: `t${id % 50}`, content: `${version++} ${TEXT}` }));
    };
    const makeNotes = (firstId: number) => Array.from({ length: 10_000 }, (_, id) => makeNote(firstId + id));
    const known = makeNotes(0);
    // An untimed pass, so that the edit is measured with 9,999 notes the functions have already
    // seen.
    timeCards(known);
    // with() copies the array and replaces one note, while the others stay the same objects. The
    // baseline gets new objects with new ids each time. Both lists are built before timeCards
    // takes its first reading.
    return {
      program: { name: 'after the edit', measure: async () => timeCards(known.with(5000, makeNote(5000))) },
      baseline: { name: 'first pass', measure: async () => timeCards(makeNotes(10_000)) },
    };
  },
});

function timeCards(notes: readonly PageNote[]): number {
  const before = process.cpuUsage();
  findTopWords(notes);
  selections.countNotes(notes, 0);
  selections.recentNotes(notes);
  selections.recentClips(notes);
  selections.pinnedNotes(notes);
  selections.topTags(notes);
  selections.reviewCandidates(notes, Date.now());
  const { user, system } = process.cpuUsage(before);
  return user + system;
}
