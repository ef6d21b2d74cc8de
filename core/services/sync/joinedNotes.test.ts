/*
 * Two simulated devices share one WebDAV account, and the tests check that what each writes apart
 * ends up joined on both. A first sync gives both the same note, so that later writes have a
 * common base. The tests then write on one or both sides and let expectAgreement sync the devices,
 * compare their notes and look for needless writes to the server. The conflict handler records its
 * question and then throws, so a test can count the questions and see what becomes of a note
 * without an answer.
 */
import { cpSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it, onTestFinished } from 'vitest';
import { textDigest } from '../../../common/textDigest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import type { NoteColumnChanges } from '../../dao/notes/noteColumns';
import { NoteService } from '../notes/NoteService';
import type { ConflictQuestion } from './records';
import { createDevice, syncInTurn, type TestDevice, whileClosed } from './testDevices';

/**
 * The extra fields come last and so replace the defaults: shape('2', { x: 9, version: 2 }) stands
 * at 9, not at 0.
 */
const shape = (id: string, more: object = {}) => ({ id, type: 'rectangle', x: 0, version: 1, ...more });
/**
 * The content of a whiteboard is compared as a string, so the order of the keys here counts as
 * well as their values.
 */
const board = (...elements: object[]) => JSON.stringify({ elements, appState: { scrollX: 0 }, fileMap: {} });

describe.each(WEBDAV_SERVERS)('two devices and %s', (kind) => {
  const dav = useWebDav(kind);

  // The given columns replace the default ones, so a case names only what it needs to differ.
  async function twoDevices(note: NoteColumnChanges) {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.write('n', { title: '计划', tags: '工作', content: 'one\ntwo\nthree', ...note });
    // Both must hold the note before they part. Without this pass there would be no common state
    // from which to tell what each has changed.
    await syncInTurn(a, b);
    const questions: ConflictQuestion[] = [];
    const requestConflictResolution = async (question: ConflictQuestion) => {
      // Recorded before the throw, so a question that gets no answer is counted too. Both devices
      // push into the same list.
      questions.push(question);
      throw new Error('no answer');
    };
    for (const device of [a, b]) device.restart({ syncIPCHandler: { requestConflictResolution } });
    return { a, b, questions };
  }

  // The devices sync in the order given, which decides who meets the changes of the other first.
  async function expectAgreement(...devices: readonly TestDevice[]) {
    await syncInTurn(...devices);
    for (const device of devices) expect(device.state().notes).toEqual(devices[0]?.state().notes);
    // Forgets the writes of the first round, so that the check below sees those of the second
    // alone. A device that sent a joined note again without need would fail here, even with equal
    // notes.
    dav.proxy.reset();
    await syncInTurn(...devices);
    expect(dav.proxy.writes()).toEqual([]);
  }

  const whiteboard = { note_type: 'whiteboard', content: board(shape('1'), shape('2')) } as const;
  // Each row has a name, the note at the start, the changes of either side and what both must hold
  // in the end. In "other shapes" one side moves shape 1 to x 5 while the other deletes 2 and adds
  // 3. The result has 1 at 5 and 3, and 2 stays away because nobody touched it. In the numbered
  // list the deleted pear is gone and the numbers run on from 1 to 3.
  it.each<[string, NoteColumnChanges, NoteColumnChanges, NoteColumnChanges, NoteColumnChanges]>([
    ['a title and a tag', {}, { title: 'new' }, { tags: '工作,x' }, { title: 'new', tags: '工作,x' }],
    ['a tag on each', {}, { tags: '工作,x' }, { tags: 'y,工作' }, { tags: '工作,x,y' }],
    [
      'a pin and a category',
      {},
      { is_pinned: 1, is_favorite: 1 },
      { category: 'c' },
      { is_pinned: 1, is_favorite: 1, category: 'c' },
    ],
    [
      'names, and a text',
      {},
      { title: 'new', tags: '' },
      { content: 'one', is_pinned: 1 },
      { title: 'new', tags: '', content: 'one', is_pinned: 1 },
    ],
    [
      'several lines',
      {},
      { content: 'ONE\ntwo\nthree', title: 'new' },
      { content: 'one\ntwo\nthree\nfour', tags: 'x' },
      { content: 'ONE\ntwo\nthree\nfour', title: 'new', tags: 'x' },
    ],
    [
      'items of a numbered list',
      { content: '1. 苹果\n2. 梨\n3. 橘子' },
      { content: '1. 米\n2. 苹果\n3. 梨\n4. 橘子' },
      { content: '1. 苹果\n2. 大橘子' },
      { content: '1. 米\n2. 苹果\n3. 大橘子' },
    ],
    [
      'a title of a whiteboard, and a shape',
      whiteboard,
      { title: 'new' },
      { content: board(shape('1'), shape('2', { x: 9, version: 2 }), shape('3')) },
      { title: 'new', content: board(shape('1'), shape('2', { x: 9, version: 2 }), shape('3')) },
    ],
    [
      'other shapes',
      whiteboard,
      { content: board(shape('1', { x: 5, version: 2 }), shape('2')) },
      { content: board(shape('1'), shape('3')) },
      { content: board(shape('1', { x: 5, version: 2 }), shape('3')) },
    ],
  ])('keep what each has changed: %s', async (_, base, first, second, joined) => {
    // Each pair runs both ways round, as the result must not depend on which device wrote first.
    for (const [before, after] of [
      [first, second],
      [second, first],
    ] as const) {
      const { a, b, questions } = await twoDevices(base);
      a.write('n', before);
      b.write('n', after);
      await expectAgreement(a, b);
      // The order of joined tags may differ between the two runs, so both sides of the comparison
      // are sorted: "工作,x" becomes "x,工作".
      const tags = (note: NoteColumnChanges) => ({ ...note, tags: note.tags?.split(',').sort().join() });
      // For a row without tags the helper would add tags: undefined, which does not match the real
      // string. Such a row is therefore compared as it is.
      expect(tags(a.note('n'))).toMatchObject(tags(joined).tags === undefined ? joined : tags(joined));
      expect(questions).toEqual([]);
      dav.reset();
    }
  });

  it('keep the tags of both where the server has let one index be written over the other', async () => {
    const { a, b } = await twoDevices({});
    const index = dav.read('/Zezar/manifest.json') ?? '';
    a.write('n', { tags: '工作,a' });
    await a.sync();
    // Puts back the index from before a's pass. The server now says nothing of a's tags, though a
    // has already sent them, and b syncs against that.
    dav.write('/Zezar/manifest.json', index);
    b.write('n', { tags: '工作,b' });
    await b.sync();
    await expectAgreement(a, b);
    expect(a.note('n').tags.split(',').sort()).toEqual(['a', 'b', '工作']);
  });

  it('ask about the same line, and keep both without an answer', async () => {
    const { a, b, questions } = await twoDevices({});
    a.write('n', { content: 'one\nfrom a\nthree' });
    b.write('n', { content: 'one\nfrom b\nthree\nfour' });
    await expectAgreement(a, b);
    expect(questions).toHaveLength(1);
    // Line two differs on both sides, so both forms stay, the one from a first. The line "four"
    // was added by b alone and comes along.
    expect(a.note('n').content).toBe('one\nfrom a\nfrom b\nthree\nfour');
    // The earlier text goes into the history although its words are still in the joined note. The
    // array must match in length too, so there is exactly one version.
    expect(b.versions('n')).toMatchObject([{ content: 'one\nfrom a\nthree' }]);
  });

  it('keep what has come while an editor went on without showing it', async () => {
    const { a, b } = await twoDevices({});
    // Read before b syncs, so this is the text that the editor still shows once a's change has
    // arrived.
    const { id, content } = b.note('n');
    a.write('n', { content: 'ONE\ntwo\nthree' });
    await a.sync();
    await b.sync();
    const notes = new NoteService(b.manager);
    // The saved text has "one" where the note now has "ONE". Since from gives the old text, only
    // "four" counts as typed, and a's line survives.
    await notes.updateNote(id, { content: 'one\ntwo\nthree\nfour', base: [], from: { content } });
    await expectAgreement(a, b);
    expect(a.note('n').content).toBe('ONE\ntwo\nthree\nfour');
  });

  const typed = 'one, and b\ntwo\nthree';
  it.each<[string, NoteColumnChanges, (b: TestDevice) => Promise<unknown>]>([
    [
      'turned down in an editor',
      { content: 'one\ntwo\nthree\nfrom a' },
      async (b) => {
        await b.sync();
        const { id, content } = b.note('n');
        const notes = new NoteService(b.manager);
        // This save builds on the text with a's line and names that text by its digest. The next
        // one starts from the result and drops the line, so b has knowingly turned it down.
        await notes.updateNote(id, { content: `${content}\nfrom b`, base: [textDigest(content)] });
        await notes.updateNote(id, { content: typed, base: [], from: { content: `${content}\nfrom b` } });
      },
    ],
    [
      'not chosen in a conflict',
      { content: 'one, and a\ntwo\nthree\nfrom a' },
      async (b) => {
        // The answer "local" lets b's own first line win over the one from a, which collides with
        // it.
        b.restart({ syncIPCHandler: { requestConflictResolution: async () => 'local' } });
        b.write('n', { content: typed });
      },
    ],
    ['replaced by a later title', { title: '甲的计划' }, async (b) => b.write('n', { title: '乙的计划' })],
  ])('keep in the history of both what was %s', async (_, written, replace) => {
    const { a, b } = await twoDevices({});
    a.write('n', written);
    await a.sync();
    await replace(b);
    await b.sync();
    // Lies on top of the replacement, so a first sees the note with a further change and must
    // still find its lost words.
    b.write('n', { is_pinned: 1 }); // The other device may look only later.
    await expectAgreement(b, a);
    // Makes sure that a's change really gave way. Otherwise the history would have nothing to
    // keep.
    expect(a.note('n')).not.toMatchObject(written);
    for (const device of [a, b])
      expect(device.versions('n')).toContainEqual(
        expect.objectContaining({
          ...written,
          ...(written.content && { content: expect.stringContaining(written.content) }),
        }),
      );
  });

  it.each(['before', 'after'])(
    'bring back what was written on one, sent %s the other has trashed the note',
    async (order) => {
      // 0 lets a restore the note and 1 lets b, which works only if the words of a have reached b
      // while the note was in the trash.
      for (const restorer of [0, 1]) {
        const { a, b } = await twoDevices({});
        a.write('n', { content: 'one\ntwo\nthree\nfour' });
        if (order === 'before') await a.sync();
        b.write('n', { is_deleted: 1 });
        await b.sync();
        await a.sync();
        // With "after", a sends its words only in the pass just above, so b needs another one to
        // get them.
        await b.sync();
        expect([a.note('n').is_deleted, b.note('n').is_deleted]).toEqual([1, 1]);
        [a, b][restorer]?.write('n', { is_deleted: 0 });
        await expectAgreement(a, b);
        expect(b.note('n')).toMatchObject({ content: 'one\ntwo\nthree\nfour', is_deleted: 0 });
        dav.reset();
      }
    },
  );

  it.each([{ content: 'one\ntwo\nthree\nfrom the copy' }, { is_pinned: 1 }] as const)(
    'keep newer words after a daily copy was put back and %j came before the first pass',
    async (change) => {
      const { a, b } = await twoDevices({});
      const copy = `${a.folder}-copy`;
      onTestFinished(() => rmSync(copy, { recursive: true, force: true }));
      await whileClosed(a, () => cpSync(path.join(a.folder, 'zezar.db'), copy));
      // The last round leaves "newer words 9" on the server, ten changes ahead of the copy.
      for (let hour = 0; hour < 10; hour++) {
        a.write('n', { content: `one\nnewer words ${hour}\nthree` });
        await a.sync();
      }
      await b.sync();
      await whileClosed(a, () => {
        // These files belong to the newer database and must not lie beside the older one that is
        // put back.
        for (const name of readdirSync(a.folder).filter((file) => /^zezar\.db-/.test(file)))
          rmSync(path.join(a.folder, name));
        cpSync(copy, path.join(a.folder, 'zezar.db'));
      });
      // Written on the old text before a has synced again, so it must count as a change to that
      // text and not undo the newer line.
      a.write('n', change);
      await expectAgreement(a, b);
      expect(b.note('n').content).toContain('one\nnewer words 9\nthree');
      expect(b.note('n')).toMatchObject(
        'content' in change ? { content: 'one\nnewer words 9\nthree\nfrom the copy' } : change,
      );
    },
  );
});
