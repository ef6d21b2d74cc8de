/*
 * Runs whole synchronisation passes of two or three simulated devices against each WebDAV server
 * in `WEBDAV_SERVERS`. A test changes the devices' databases and files directly, calls `sync` in a
 * chosen order, and compares notes, versions, files on the server or the requests that the proxy
 * saw. The order matters: the device that syncs first publishes its change, and the next one has
 * to merge with it. Most tests end in `expectAgreement`, which wants equal states and then
 * silence.
 */
import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it } from 'vitest';
import { DAY_MS } from '../../../common/durations';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { formatStoredTime } from '../../utils/time/storedTime';
import { NoteService } from '../notes/NoteService';
import { createWelcomeNotes, TIPS_TITLE, WELCOME_TITLE } from '../welcomeNotes';
import type { ConflictQuestion } from './records';
import { parseTimestamp } from './storage/times';
import { createDevice, later, scene, syncInTurn, type TestDevice } from './testDevices';

/**
 * `parseTimestamp` gives 0 for what it can't read, so a missing or broken time fails here too.
 */
const isJustNow = (time: string) => Date.now() - parseTimestamp(time) < 60_000;

describe.each(WEBDAV_SERVERS)('two devices and %s', (kind) => {
  const dav = useWebDav(kind);

  // What `prepare` does on the first device goes out with the first pass, so both devices start
  // from it as common ground, together with the note `n` whose text is `base`.
  async function twoDevices(prepare: (first: TestDevice) => void = () => {}) {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    a.write('n', { title: '计划', tags: '工作', content: 'base' });
    prepare(a);
    await a.sync();
    await b.sync();
    return [a, b] as const;
  }

  /** They come to the same state, and then they leave the server alone. */
  async function expectAgreement(a: TestDevice, b: TestDevice) {
    await syncInTurn(a, b);
    expect(b.state()).toEqual(a.state());
    // Equal states are not enough: two devices could go on rewriting the same files for ever. The
    // record of requests is emptied, and one more pass on each device may write nothing.
    dav.proxy.reset();
    await a.sync();
    await b.sync();
    expect(dav.proxy.writes()).toEqual([]);
  }

  it('carries notes, whiteboards, files, todos and settings, and every later change', async () => {
    const files = [
      'images/图 1.png',
      'images/t.png',
      'attachments/报告#1.pdf',
      'audio/m.webm',
      'images/todo.png',
    ];
    files.push('images/whiteboard/w.png', 'images/whiteboard-preview/画板.png', 'wallpaper/current.png');
    const [a, b] = await twoDevices((first) => {
      // Each file has its own path as its content, so the list of contents read on the other
      // device must equal the list of paths.
      for (const file of files) first.putFile(file, file);
      // The links differ in spelling on purpose: percent-encoded, with the app scheme and a title,
      // and with a bare `#` that must not be taken for the start of a fragment. A link that is
      // misread would leave its file behind. The byte order mark and the CRLF around them have to
      // survive the way as well.
      const links = '![](images/%E5%9B%BE%201.png) ![a](app://images/t.png "t") [r](attachments/报告#1.pdf)';
      first.write('files', { content: `\uFEFF${links} ![](audio/m.webm)\r\n`, meta: '{"source":"clip"}' });
      first.write('画板', { title: '画板', note_type: 'whiteboard', content: scene('w.png') });
      first.todos.create({ sync_id: 't', content: '买菜', description: '![](images/todo.png)' });
      first.settings.set('wallpaperPath', 'app://wallpaper/current.png?t=1');
      first.settings.set('ai_api_key', 'secret');
    });
    expect(b.state()).toEqual(a.state());
    expect(files.map((file) => b.readFile(file))).toEqual(files);
    expect(b.note('n').updated_at).toBe(a.note('n').updated_at);
    expect(dav.read('Zezar/settings.json')).not.toContain('secret');

    // In turn, as at home and at work: whoever writes on has seen the text that gives way, which becomes no version.
    for (const [turn, device] of [a, b, a].entries()) {
      // This pass comes before the edit, so the device has the other's text when it writes over
      // it. Without it the edit would be a conflict, and a version would be kept.
      await device.sync();
      device.write('n', { content: `rewritten in turn ${turn}` });
      await device.sync();
    }
    await b.sync();
    // Title and text of one note change on different devices. They are merged field by field, so
    // neither loses and no version is made.
    a.write('n', { title: '新名字' });
    b.write('n', { content: 'edited on b' });
    b.write('画板', { title: '改名' });
    a.write('files', { is_deleted: 1 });
    await expectAgreement(a, b);
    expect(a.note('n')).toMatchObject({ title: '新名字', content: 'edited on b' });
    expect(a.note('画板').title).toBe('改名');
    expect(b.note('files').is_deleted).toBe(1);
    expect([...a.versions('n'), ...b.versions('n')]).toEqual([]);
    expect(a.readFile('sync-sent.jsonl')).toBeUndefined();
  });

  it.each([
    { answer: 'local', winner: 'from b', loser: 'from a' },
    { answer: 'remote', winner: 'from a', loser: 'from b' },
    { answer: 'cancel', winner: 'from a\nfrom b', loser: 'from a' },
  ] as const)('keeps the losing text of a conflict answered "$answer"', async ({ answer, winner, loser }) => {
    const [a, b] = await twoDevices();
    const questions: ConflictQuestion[] = [];
    const requestConflictResolution = async (question: ConflictQuestion) => {
      questions.push(question);
      // A question that fails does not fail the pass. Both texts are joined instead, that of the
      // server first, and the server's text is kept as a version besides.
      if (answer === 'cancel') throw new Error('用户取消同步');
      return answer;
    };
    // Only b gets a handler, since a syncs first and publishes without meeting a conflict. Hence
    // `local` means the text of b, and the version is looked for on b.
    b.restart({ syncIPCHandler: { requestConflictResolution } });
    a.write('n', { content: 'from a', title: 'from a' });
    b.write('n', { content: 'from b', title: 'from b' });
    await expectAgreement(a, b);

    expect(questions).toMatchObject([
      { fileId: 'n', localVersion: { content: 'from b' }, remoteVersion: 'from a' },
    ]);
    expect(a.note('n').content).toBe(winner);
    expect(b.versions('n')).toMatchObject([{ content: loser, title: loser }]);
  });

  it('keeps a new wallpaper where another device has changed a setting meanwhile, and fetches it after a failure', async () => {
    const choose = (device: TestDevice, picture: string) => {
      device.putFile('wallpaper/current.png', picture);
      device.settings.set('wallpaperPath', `app://wallpaper/current.png?t=${picture}`);
      // Settings are merged by time, and at equal times the receiving device keeps its own. The
      // explicit stamp keeps choices that follow each other quickly from ending in a tie.
      const stamp = "UPDATE settings SET updated_at = ? WHERE key = 'wallpaperPath'";
      device.manager.getDatabase().prepare(stamp).run(later());
    };
    const [a, b] = await twoDevices((first) => choose(first, 'old'));
    const wallpapers = () => [a, b].map((device) => device.readFile('wallpaper/current.png'));
    // The picture keeps its path and changes only its content. As b publishes its theme first, a
    // finds settings on the server that are newer than those it knows, and must still bring its
    // own picture through.
    choose(a, 'new');
    b.settings.set('theme', 'dark');
    await syncInTurn(b, a);
    expect(wallpapers()).toEqual(['new', 'new']);

    choose(a, 'newest');
    await a.sync();
    dav.proxy.fail({ method: 'GET', path: /wallpaper/, times: 9 }, 500);
    await b.sync();
    expect(wallpapers()).toEqual(['newest', 'new']);
    dav.proxy.reset();
    // After the failed download b still has the old picture. A change of its own makes it publish
    // settings, which must not carry that picture over the newer one on the server.
    b.settings.set('theme', 'light');
    await b.sync();
    expect(dav.read('Zezar/wallpaper/current.png')).toBe('newest');
    a.settings.set('theme', 'dark');
    await syncInTurn(a, b);
    expect(wallpapers()).toEqual(['newest', 'newest']);
  });

  it('fetches the files of a text that it keeps as a version, and of one that is restored', async () => {
    const [a, b] = await twoDevices();
    a.putFile('attachments/a.txt', 'from a');
    a.write('n', { content: '[a](attachments/a.txt)' });
    b.write('n', { content: 'from b' });
    await a.sync();
    await b.sync();
    expect(b.readFile('attachments/a.txt')).toBe('from a');

    // The file came with the first pass, when the text of a was kept as a version. It is removed
    // so that the last check can't pass on that earlier download.
    rmSync(path.join(b.folder, 'attachments/a.txt'));
    b.write('n', { content: b.versions('n')[0]?.content });
    await b.sync();
    expect(b.readFile('attachments/a.txt')).toBe('from a');
  });

  it('keeps what was written in an attachment on one device when another, where it is as it was attached, sends a note with it', async () => {
    // The name is the SHA-1 of the content at the time of attaching. A copy that still matches its
    // name is therefore unchanged, and b's copy must give way to `report`, which no longer
    // matches.
    const file = `attachments/${createHash('sha1').update('template').digest('hex')}.txt`;
    const [a, b] = await twoDevices((first) => {
      first.putFile(file, 'template');
      first.write('n', { content: `[a](${file})` });
    });
    a.putFile(file, 'report');
    a.write('n', { content: `from a [a](${file})` });
    await a.sync();
    b.write('m', { content: `from b [a](${file})` });
    await b.sync();
    expect(dav.read(`Zezar/${file}`)).toBe('report');
  });

  it.each([
    ['b', 'draws, and a only looks around', 'a'],
    ['a', 'draws, and b only looks around', 'b'],
  ])('asks nothing when %s %s', async (drawing, _, looking) => {
    // Only `elements` is the drawing; `appState` is how it is looked at. With a `scrollX` of 500
    // the grid size becomes 20, with 0 it stays 0, so the looker's content differs as text
    // although nothing was drawn.
    const board = (shape: string, scrollX: number) =>
      JSON.stringify({ elements: [shape], appState: { scrollX, gridSize: scrollX && 20 } });
    const [a, b] = await twoDevices((first) =>
      first.write('w', { note_type: 'whiteboard', content: board('old', 0) }),
    );
    await syncInTurn(a, b);
    const questions: ConflictQuestion[] = [];
    const requestConflictResolution = async (question: ConflictQuestion) => {
      questions.push(question);
      return 'local' as const;
    };
    b.restart({ syncIPCHandler: { requestConflictResolution } });
    // In both cases a syncs first, so the drawing is once what the server already has and once
    // what arrives after the other's view. The tag shows that the looker's real change is kept
    // too.
    const [drawer, looker] = drawing === 'a' ? [a, b] : [b, a];
    drawer.write('w', { content: board('drawn', 0) });
    looker.write('w', { content: board('old', 500), tags: looking });
    await expectAgreement(a, b);
    expect(JSON.parse(a.note('w').content).elements).toEqual(['drawn']);
    expect([questions, a.note('w').tags]).toEqual([[], looking]);
  });

  it.each(['date', 'text'])(
    'carries a changed date of creation and a new text, the %s first',
    async (first) => {
      const [a, b] = await twoDevices();
      const created_at = '2020-02-02 08:00:00';
      a.write('n', { created_at });
      b.write('n', { content: 'new' });
      await (first === 'date' ? a : b).sync();
      await expectAgreement(b, a);
      for (const device of [a, b]) expect(device.note('n')).toMatchObject({ created_at, content: 'new' });
    },
  );

  it('converts a note there and back, and keeps the edit that a conversion replaces', async () => {
    const [a, b] = await twoDevices();
    a.write('n', { content: 'edited on a' });
    b.write('n', { note_type: 'whiteboard', content: scene() });
    await expectAgreement(a, b);
    expect(a.note('n').note_type).toBe('whiteboard');
    // Newest first: the edit that the conversion met on the server, and before it the text that b
    // itself converted.
    expect(b.versions('n')).toMatchObject([
      { content: 'edited on a', note_type: 'markdown' },
      { content: 'base', note_type: 'markdown' },
    ]);

    a.write('n', { note_type: 'markdown', content: 'text again' });
    await expectAgreement(a, b);
    expect(b.note('n').content).toBe('text again');
  });

  it('sends a note that was edited, trashed and then restored', async () => {
    const [a, b] = await twoDevices();
    // Text and deletion are written in one step, so the edit has never been on the server as that
    // of a living note. Restoring has to send the text, not just take back the deletion.
    a.write('n', { content: 'never sent', is_deleted: 1 });
    await a.sync();
    a.write('n', { is_deleted: 0 });
    await expectAgreement(a, b);
    expect(b.note('n')).toMatchObject({ content: 'never sent', is_deleted: 0 });
  });

  it('brings back what was written before the note was trashed, also where another device restores it', async () => {
    const [a, b] = await twoDevices();
    b.write('n', { content: 'never sent', is_deleted: 1 });
    await b.sync();
    await a.sync();
    // Both restore the note, but only b has the unsent text. It syncs first, and a must take that
    // text instead of setting its own restored copy against it.
    for (const device of [b, a]) device.write('n', { is_deleted: 0 });
    await b.sync();
    await expectAgreement(a, b);
    expect(a.note('n').content).toBe('never sent');
  });

  it.each(['the device that trashed it', 'a third device'])(
    'keeps a note that %s uses again before the others have heard of the deletion',
    async (who) => {
      const [a, b] = await twoDevices();
      const c = await createDevice('c', dav.account);
      await c.sync();
      a.write('n', { is_deleted: 1 });
      await a.sync();
      const user = who === 'a third device' ? c : a;
      user.write('n', { content: 'still wanted', is_deleted: 0 });
      await b.sync();
      // Makes sure that b has really taken in the deletion. Otherwise the note could be in use
      // there at the end without ever having been brought back.
      expect(b.note('n').deleted_at).toSatisfy(isJustNow);
      await syncInTurn(user, b, a);
      for (const device of [a, b, c]) {
        await device.sync();
        expect(device.note('n')).toMatchObject({ content: 'still wanted', is_deleted: 0 });
      }
    },
  );

  it.each(['in the trash', 'gone for good'])(
    'brings back a note whose deletion the index has forgotten, and which is %s elsewhere',
    async (place) => {
      const past = Date.now() - 40 * DAY_MS;
      const updated_at = formatStoredTime(new Date(past));
      const [a, b] = await twoDevices((first) => first.write('old', { updated_at: '2020-01-01 00:00:00' }));
      // Both devices live forty days ago for these passes, so the deletion enters the index with
      // an old date. With the real clock back, the edit of `n` makes a publish a new index, from
      // which the entry has been dropped.
      for (const device of [a, b]) device.restart({}, { now: () => past });
      a.write('old', { is_deleted: 1, updated_at });
      await syncInTurn(a, b);
      expect(b.note('old').is_deleted).toBe(1);
      for (const device of [a, b]) device.restart();
      a.write('n', { content: 'new' });
      await syncInTurn(a, b);
      expect(dav.read('/Zezar/manifest.json')).not.toContain('"old"');

      // A note removed for good leaves no row on b, only the memory of the removal. That must not
      // be held against the note when a restores it later.
      if (place === 'gone for good') b.notes.hardDelete(b.note('old').id);
      await b.sync();
      a.write('old', { is_deleted: 0 });
      await a.sync();
      await b.sync();
      expect([a, b].map((device) => device.note('old').is_deleted)).toEqual([0, 0]);
    },
  );

  it('keeps a conversion that a stale device overruns by trashing and restoring the note', async () => {
    const [a, b] = await twoDevices();
    a.write('n', { note_type: 'whiteboard', content: scene() });
    await a.sync();
    // b has not seen the conversion when it trashes the note, and each step gets a pass of its
    // own. The whiteboard must not vanish in between; it ends up in the history of b.
    for (const is_deleted of [1, 0] as const) {
      b.write('n', { is_deleted });
      await b.sync();
    }
    await expectAgreement(a, b);
    expect(b.versions('n')).toMatchObject([{ content: scene(), note_type: 'whiteboard' }]);
  });

  it('deletes for good only what no other device has changed since', async () => {
    const [a, b] = await twoDevices((first) => first.write('other', { content: 'old' }));
    b.write('other', { content: 'still wanted' });
    await b.sync();
    // Both notes are removed for good on a, but b has changed `other` since a last saw it. That
    // one returns to a, while `n` goes to the trash on b and not out of its database.
    a.notes.batchHardDelete([a.note('n').id, a.note('other').id]);
    await expectAgreement(a, b);
    expect(b.note('n').is_deleted).toBe(1);
    expect(a.note('other').content).toBe('still wanted');
    // The list of removals is kept until the server knows of them, so it has to be empty in the
    // end.
    expect(a.notes.getPurgedSyncIds().size).toBe(0);
  });

  it('merges todos that changed on both, and comes to rest although their deleted ones differ', async () => {
    const [a, b] = await twoDevices(({ todos }) => {
      for (const id of ['1', '2', '3']) todos.create({ sync_id: id, content: id, updated_at: later() });
    });
    a.todos.update(a.todoId('1'), { content: 'from a' });
    a.todos.softDelete(a.todoId('3'));
    a.todos.softDelete(a.todos.create({ content: 'never seen by b' }).id);
    b.todos.update(b.todoId('2'), { is_completed: 1 });
    b.todos.create({ sync_id: '4', content: 'from b' });
    await expectAgreement(a, b);
    expect(b.state().todos).toMatchObject({ 1: { content: 'from a' }, 2: { done: true }, 4: {} });
    expect(Object.keys(b.state().todos)).toHaveLength(3);

    b.todos.update(b.todoId('4'), { content: 'changed again', updated_at: '2100-01-01 00:00:00' });
    await expectAgreement(a, b);
    expect(a.state().todos).toMatchObject({ 4: { content: 'changed again' } });
  });

  it.each(['idle', 'busy with another todo'])(
    'lets a repeating todo be reopened while the other computer is %s, and keeps the days of both',
    async (other) => {
      const [a, b] = await twoDevices(({ todos }) => {
        const days = { completions: '["2026-05-01"]', due_date: '2026-05-02' };
        todos.create({ sync_id: '1', content: '浇花', repeat_type: 'daily', ...days, updated_at: later() });
      });
      const tick = (device: TestDevice, completions: string, due_date: string) =>
        device.todos.update(device.todoId('1'), { completions, due_date, updated_at: later() });
      const days = () => [a, b].map((device) => device.todos.findById(device.todoId('1'))?.completions);
      // The day is taken back on a. Simply uniting the days of both sides would restore it from b;
      // what both last agreed on shows that b has added nothing.
      tick(a, '[]', '2026-05-01');
      if (other !== 'idle') b.todos.create({ sync_id: '2', content: 'new', updated_at: later() });
      await expectAgreement(a, b);
      expect(days()).toEqual(['[]', '[]']);

      tick(b, '["2026-05-01"]', '2026-05-02');
      a.todos.update(a.todoId('1'), { content: 'renamed', updated_at: later() });
      await expectAgreement(a, b);
      expect(days()).toEqual(['["2026-05-01"]', '["2026-05-01"]']);
    },
  );

  it('takes no date that is none, and comes to rest', async () => {
    const [a, b] = await twoDevices(({ todos, manager }) => {
      todos.create({ sync_id: '1', content: 'from another edition', updated_at: later() });
      // Plain SQL puts in a date that the DAO is not asked about. Both sides have to read it as
      // null, or their lists would never be equal.
      manager.getDatabase().exec("UPDATE todos SET due_date = 'garbage'");
    });
    await expectAgreement(a, b);
    expect(a.state().todos).toMatchObject({ 1: { due_date: null } });
  });

  it('gives the others no second set of welcome notes, unless one was written in', async () => {
    const [a, b] = [await createDevice('a', dav.account), await createDevice('b', dav.account)];
    for (const device of [a, b]) await createWelcomeNotes(new NoteService(device.manager));
    const [edited] = b.notes.findAll().notes;
    if (edited) b.notes.update(edited.id, { content: 'my own' });
    await expectAgreement(a, b);
    const texts = Object.values(a.state().notes).map(({ title, content }) => [title, content === 'my own']);
    // Two sets make four notes. One untouched copy of the tips gives way, but both welcome notes
    // stay, because one of them has been written in.
    expect(texts.sort()).toEqual([
      [TIPS_TITLE, false],
      [WELCOME_TITLE, false],
      [WELCOME_TITLE, true],
    ]);
  });

  it("lets a new computer's defaults give way, and keeps its own choices", async () => {
    const a = await createDevice('a', dav.account);
    // 1e12 is later than the 1000 that a default carries, so the dark theme wins by its time.
    // `language` has no such lead with 1000 and must reach b nevertheless.
    a.engine.storage.mergeSettingsByKey({ theme: 'dark', language: 'xx' }, { theme: 1e12, language: 1000 });
    await a.sync();
    const b = await createDevice('b', dav.account);
    b.settings.set('maskOpacity', 'light');
    await b.sync();
    await expectAgreement(a, b);
    expect(a.state().settings).toMatchObject({ theme: 'dark', language: 'xx', maskOpacity: 'light' });
  });

  it.each(['idle', 'busy'])(
    'does not overwrite newer work when a category comes on again (%s)',
    async (pass) => {
      const [a, b] = await twoDevices();
      a.write('n', { content: 'newer work' });
      await a.sync();
      // Here b publishes an index while it leaves notes aside. It must not count the newer text of
      // a as seen, or its own `base` would later look like a fresh edit and overwrite it.
      if (pass === 'busy') b.todos.create({ content: 'forces a commit' });
      b.restart({ syncCategories: ['todos'] });
      await b.sync();
      expect(b.note('n').content).toBe('base');
      b.restart();
      await b.sync();
      expect(b.note('n').content).toBe('newer work');
    },
  );

  it('sends as many requests for an idle pass and for one change with many notes as with few', async () => {
    const [a] = await twoDevices();
    const countRequests = async () => {
      // Sends whatever is still waiting, such as the forty new notes, before the count begins.
      // What follows is one idle pass and one with a single changed note.
      await a.sync();
      dav.proxy.reset();
      await a.sync();
      const idle = dav.proxy.requests.length;
      a.write('n', { content: later() });
      await a.sync();
      return [idle, dav.proxy.requests.length - idle];
    };
    const few = await countRequests();
    for (let index = 0; index < 40; index++) a.write(`more-${index}`, { content: 'text' });
    expect(await countRequests()).toEqual(few);
    // Pins the cost itself, three requests when idle and eight for one change. Equality of the two
    // counts alone would also hold if both had grown.
    expect(few).toEqual([3, 8]);
  });
});
