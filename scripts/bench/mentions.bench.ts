/// <reference types="vite/client" />
import { noteRecord } from '../../common/testRecords';
import { listUnlinkedMentions } from '../../src/editor/links/referringNotes';
import { toPageNote } from '../../src/store/main/notes/noteList';
import { findLinkingIds } from '../../src/utils/links/linkIndex';
import { compare } from './support/compare';

const TEXT = 'We discussed the [[Editor]] and `its code`. 会议记录：下周完成设计，然后开始测试。\n\n'.repeat(
  20,
);

compare('Finding the mentions of a title that 10 of 10,000 notes hold', {
  unit: 'µs',
  rounds: 15,
  prepare: async () => {
    // The ids 1, 1001 and so on up to 9001 hold the word, ten in all. The current note, 0, is not
    // among them. The only link written in the texts leads to Editor, so the ten mentions are
    // unlinked.
    const notes = Array.from({ length: 10_000 }, (_, id) =>
      toPageNote(noteRecord({ id, content: `${id} ${TEXT}${id % 1000 === 1 ? 'See the roadmap.' : ''}` })),
    );
    const findMentions = () => {
      const linkingIds = findLinkingIds(notes, 'Roadmap');
      return listUnlinkedMentions({ noteTitle: 'Roadmap', currentNoteId: 0, notes, linkingIds });
    };
    // The bare search puts every content into lower case anew on each call.
    const search = () => notes.filter(({ content }) => content.toLowerCase().includes('roadmap'));
    return {
      program: { name: 'mentions', measure: async () => timeOf(findMentions) },
      baseline: { name: 'bare search', measure: async () => timeOf(search) },
    };
  },
});

/**
 * The work has to be synchronous: whatever it did after an await would fall outside the two
 * readings.
 */
function timeOf(work: () => unknown): number {
  const before = process.cpuUsage();
  work();
  const { user, system } = process.cpuUsage(before);
  return user + system;
}
