/// <reference types="vite/client" />
import { noteRecord } from '../../common/testRecords';
import { toPageNote } from '../../src/store/main/notes/noteList';
import { compare } from './support/compare';

// Not by a literal path: the module needs the types of a page, which scripts are checked without.
const MODULE = '../../src/ai/context/buildContextPackage';
const { buildContextPackage } = await import(MODULE);

/**
 * Each text stands twenty times in a note, and id % 3 chooses which, so neighbouring notes differ
 * in subject.
 */
const TEXTS = [
  'We discussed the editor and its code. 会议记录：下周完成设计，然后开始测试。',
  'Flights, hotels and a rail pass. 京都的行程还没有定下来，先订酒店。',
  'Flour, water, salt and patience. 面团要在冰箱里发酵一整夜。',
].map((line) => `${line}\n\n`.repeat(20));

compare('The context of a question among 10,000 notes against 1,000', {
  unit: 'µs',
  rounds: 15,
  prepare: async () => ({ program: makeSide(10_000), baseline: makeSide(1000) }),
});

function makeSide(count: number) {
  // The tags repeat every 50 ids, so a tag is on 200 notes of 10,000 and on 20 of 1,000.
  const notes = Array.from({ length: count }, (_, id) =>
    toPageNote(
      noteRecord({ id, title: `第 ${id} 篇`, content: `${id} ${TEXTS[id % 3]}`, tags: `标签${id % 50}` }),
    ),
  );
  const contextEnabled = { currentNote: true, relatedNotes: true };
  // process.cpuUsage counts in microseconds, and given an earlier reading it returns the
  // difference. Processor time leaves out the moments in which the machine runs other processes.
  const measure = async () => {
    const before = process.cpuUsage();
    buildContextPackage({ notes, selectedNoteId: 1, query: '这篇笔记还缺什么', contextEnabled });
    const { user, system } = process.cpuUsage(before);
    return user + system;
  };
  return { name: `${count}:`, measure };
}
