/*
 * Drives widget sync between two simulated devices, a and b, that share one account on a WebDAV
 * test server. Each device has its own database and its own files for cache, sent record, strays
 * and agreed copy, so what one learns of the other comes through the server. Each run builds its
 * objects anew, which leaves the database and those files as the memory between runs. A typical
 * test calls share for a common starting point, changes one or both databases, runs the devices in
 * turn, and compares the databases, the server's files or the proxy's request log.
 */
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { describe, expect, it } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { useTestPages } from '../../ipc/testPages';
import { Approvals } from '../widgets/Approvals';
import { WidgetStorage } from '../widgets/WidgetStorage';
import { AgreedCopy } from './AgreedCopy';
import { SentRecord } from './SentRecord';
import { StrayTexts } from './StrayTexts';
import { calculateHash } from './utils/hash';
import { WidgetSync } from './WidgetSync';
import { WebDAVClient } from './webdavClient';
import { decide } from './widgets/entries';

const INDEX = '/widgets/v2/manifest.json';
const CODE = '/widgets/v2/code/w.html';
const WITH_DELETED = { includeDeleted: true };

// After the title come the remote, local and cached entries, then the action. The cached hash
// tells which side has changed, and the times matter where both have. In the fourth row the local
// hash still equals the cached a, so the remote b is downloaded although its time 1 is below 2.
// With equal times, as in the last row, the server's entry wins.
it.each([
  ['only there', { h: 'a' }, undefined, undefined, 'download'],
  ['only here', undefined, { h: 'a' }, { h: 'a' }, 'upload'],
  ['equal', { h: 'a', t: 1 }, { h: 'a', t: 2 }, { h: 'b' }, 'none'],
  ['changed there, by a slow clock', { h: 'b', t: 1 }, { h: 'a', t: 2 }, { h: 'a' }, 'download'],
  ['changed here, by a slow clock', { h: 'a', t: 2 }, { h: 'b', t: 1 }, { h: 'a' }, 'upload'],
  ['both, later here', { h: 'b', t: 1 }, { h: 'c', t: 2 }, { h: 'a' }, 'upload'],
  ['both at the same time', { h: 'b', t: 2 }, { h: 'c', t: 2 }, undefined, 'download'],
])('decides: %s', (_, remote, local, cached, action) => {
  expect(decide(remote, local, cached)).toBe(action);
});

describe.each(WEBDAV_SERVERS)('through %s', (kind) => {
  const dav = useWebDav(kind);
  const pages = useTestPages(() => {});
  const a = useDevice('a');
  const b = useDevice('b');

  function useDevice(name: string) {
    const dao = new WidgetDAO(useTestDatabase());
    const approvals = new Approvals(new WidgetStorage(new PluginStorageDAO(dao.manager)));
    // minutesLater moves only the clock handed to StrayTexts. WidgetSync gets no clock of its own
    // here and uses the real one.
    const run = async (minutesLater = 0) => {
      const client = new WebDAVClient({ ...dav.account, retryAttempts: 1 });
      client.beginSync();
      const sent = new SentRecord(path.join(pages.folder, `${name}.sent`));
      const cachePath = path.join(pages.folder, `${name}.json`);
      const now = () => Date.now() + minutesLater * 60_000;
      const strays = new StrayTexts(path.join(pages.folder, `${name}.strays`), now);
      const agreed = new AgreedCopy(dao.manager, path.join(pages.folder, name), 'widgets');
      const options = { client, rootPath: '/', cachePath, agreed, sent, strays, widgetDAO: dao };
      const stats = await new WidgetSync(options).run();
      // Reached only when the run resolves. A run that rejects skips this flush, as a pass that is
      // cut short would.
      sent.flush();
      return stats;
    };
    const add = (text: string, _id?: string) =>
      dao.insertRecords('i', 'rows', [{ text, ...(_id && { _id }) }]);
    // Sorting makes the result independent of insertion order. It goes by code unit, which puts 乙
    // before 甲.
    const rows = () =>
      dao
        .listRecords('i', 'rows')
        .map(({ text }) => text)
        .sort();
    // A closure with one parameter, so that it can be handed to map directly: it needs no receiver
    // and drops the index that map adds.
    const isPending = (id: string) => approvals.isPending(id);
    return { dao, approvals, isPending, run, add, rows, code: () => dao.getWidget('w', WITH_DELETED)?.code };
  }

  // Afterwards both devices hold widget w with the code one and instance i without records, and
  // both have seen the same index.
  async function share(): Promise<void> {
    a.dao.insertWidget({ id: 'w', name: '习惯', code: '<p>one</p>' });
    a.dao.insertInstance({ id: 'i', widgetId: 'w', name: '每天' });
    await inTurn(a, b);
  }

  // Strictly one after another, so a later device sees what an earlier one published in the same
  // call. With a, b, a the last run fetches what b has merged. Failures of single entries do not
  // reject a run, hence the check of errorDetails.
  async function inTurn(...devices: (typeof a)[]): Promise<void> {
    for (const device of devices) expect((await device.run()).errorDetails).toEqual([]);
  }

  // Three more runs may not write anything. Two devices that kept correcting each other would show
  // up here even if their contents looked right.
  async function expectRest(): Promise<void> {
    dav.proxy.reset();
    await inTurn(a, b, a);
    expect(dav.proxy.writes()).toEqual([]);
  }

  const readIndex = () => JSON.parse(dav.read(INDEX) ?? '');

  it('carries widgets over, unites the rows of both, and then reads the index only', async () => {
    // Created and deleted before the first run, so the server has no entry and the local one is
    // deleted. Such an entry is skipped, and the index names w alone.
    a.dao.insertWidget({ id: 'never sent' });
    a.dao.updateWidget('never sent', { isDeleted: true });
    await share();
    expect(Object.keys(readIndex().widgets)).toEqual(['w']);
    // An instance without records has null as its record hash, not the hash of an empty list.
    expect(readIndex().instances.i.dh).toBeNull();
    expect(b.dao.getWidget('w')).toEqual(a.dao.getWidget('w'));
    expect(b.dao.listVersions('w')).toMatchObject([{ note: '从其他设备同步' }]);
    expect(pages.pushed('widget:list-changed')).toHaveLength(2);

    a.add('甲');
    b.add('乙');
    await inTurn(a, b, a);
    expect(a.rows()).toEqual(['乙', '甲']);
    expect(b.dao.exportForSync('i')).toEqual(a.dao.exportForSync('i'));
    expect(pages.pushed('widget:data-changed')).toHaveLength(4);
    await expectRest();
    // One request for each of the three runs: the index read at the start. A run that published
    // would read the index again and write it, and one that saw a difference would ask for code or
    // rows.
    expect(dav.proxy.requests.map((request) => request.path)).toEqual([INDEX, INDEX, INDEX]);
  });

  it('leaves each computer to approve what was imported', async () => {
    const source = 'import';
    a.dao.insertWidget({ id: 'w', source });
    a.dao.insertWidget({ id: 'deleted', source });
    a.dao.insertWidget({ id: 'own' });
    // Sent once before the deletion, because an entry deleted before its first upload would not
    // reach the server, and b could not receive it as pending.
    await inTurn(a);
    a.dao.updateWidget('deleted', { isDeleted: true });
    await inTurn(a, b);
    expect(['w', 'deleted', 'own'].map(b.isPending)).toEqual([true, true, false]);
    expect(a.isPending('w')).toBe(false);

    // Approval belongs to the device: once b has approved w, new code from a arrives without
    // making it pending again.
    b.approvals.setPending('w', false);
    a.dao.updateWidget('w', { code: '<p>two</p>' });
    await inTurn(a, b);
    expect(b.code()).toBe('<p>two</p>');
    expect(b.isPending('w')).toBe(false);
  });

  it('comes to rest after both made a row under one id, and after a deletion of other code', async () => {
    await share();
    a.add('earlier', 'today');
    await inTurn(a);
    b.add('later', 'today');
    await inTurn(b, a);
    expect(a.rows()).toEqual(['later']);

    // Deletion and new code arrive in one change. b takes the deletion but keeps its old code, so
    // the two devices differ in code from here on and must still come to rest.
    a.dao.updateWidget('w', { code: '<p>two</p>', isDeleted: true });
    await inTurn(a, b);
    expect(b.dao.getWidget('w', WITH_DELETED)).toMatchObject({ isDeleted: true, code: '<p>one</p>' });
    await expectRest();
  });

  describe('where both have changed something', () => {
    // Both note and category are declared as text, but the two values chosen for category below
    // also appear as options. A note changed on both sides is expected to be joined with a slash,
    // a category to take the later choice.
    const LEDGER = `<script type="application/zezar-widget">
      {"data":{"rows":{"note":"text","category":"text","cents":"number"}}}</script><option>餐饮</option><option>交通</option>`;
    const change = ({ dao }: typeof a, id: string, fields: object) =>
      dao.updateRecord('i', 'rows', id, { ...fields });

    // Leaves record r agreed on both sides. Without a common earlier state a difference could not
    // be put down to the side that made it.
    async function shareRecord(fields: object): Promise<void> {
      await share();
      a.dao.updateWidget('w', { code: LEDGER });
      a.dao.insertRecords('i', 'rows', [{ _id: 'r', ...fields }]);
      await inTurn(a, b, a);
    }

    // Columns are the agreed record, the change on a, the change on b and what both hold in the
    // end. In the last case a ticks the first list item while b appends a second, and both
    // survive; the text is merged by line, so A from one side and B from the other give A, B.
    it.each([
      ['two fields', { cents: 5 }, { cents: 50 }, { note: '午饭' }, { cents: 50, note: '午饭' }],
      [
        'a card and its schedule',
        { front: '1', memory: { due: 1, reps: 1 } },
        { front: '2' },
        { memory: { due: 9, reps: 2 } },
        { front: '2', memory: { due: 9, reps: 2 } },
      ],
      [
        'one remark',
        { note: '午饭' },
        { note: '和小王吃饭' },
        { note: '面条' },
        { note: '和小王吃饭 / 面条' },
      ],
      ['one choice', { category: '其他' }, { category: '餐饮' }, { category: '交通' }, { category: '交通' }],
      [
        'a list and a text',
        { todo: [{ text: 'a', done: false }], text: 'a\nb' },
        { todo: [{ text: 'a', done: true }], text: 'A\nb' },
        { todo: [{ text: 'a', done: false }, { text: 'b' }], text: 'a\nB' },
        { todo: [{ text: 'a', done: true }, { text: 'b' }], text: 'A\nB' },
      ],
    ])('joins %s of one record', async (_, before, here, there, both) => {
      await shareRecord(before);
      change(a, 'r', here);
      // Gives b's change a later millisecond. The category case depends on it, since there the
      // later choice wins.
      await sleep(2);
      change(b, 'r', there);
      await inTurn(a, b, a);
      for (const { dao } of [a, b]) expect(dao.getRecord('i', 'rows', 'r')).toMatchObject(both);
      await expectRest();
    });

    it('does not take for its own change what a run brought that broke off', async () => {
      await shareRecord({ there: 0, here: 0 });
      a.dao.updateWidget('w', { name: 'once' });
      change(a, 'r', { there: 1 });
      await inTurn(a);
      b.dao.updateWidget('w', { pinned: false });
      change(b, 'r', { here: 1 });
      // b has read a's changes by now, but its own uploads of code and rows both fail. That makes
      // two errors, one for the widget and one for the instance, and the run still resolves.
      dav.proxy.fail({ method: 'PUT', path: /code|data/, times: 2 }, 500);
      expect((await b.run()).errors).toBe(2);

      // b now holds the name once and there at 1, both from a. If b took them for its own edits,
      // they would compete with twice and 2 in the next merge.
      a.dao.updateWidget('w', { name: 'twice' });
      change(a, 'r', { there: 2 });
      await inTurn(a);
      await sleep(2);
      b.dao.updateWidget('w', { code: '<p>two</p>' });
      change(b, 'r', { here: 2 });
      await inTurn(b, a, b);
      for (const { dao } of [a, b]) {
        expect(dao.getRecord('i', 'rows', 'r')).toMatchObject({ there: 2, here: 2 });
        expect(dao.getWidget('w')).toMatchObject({ name: 'twice', code: '<p>two</p>', pinned: false });
      }
    });

    it('keeps a changed record that the other side has deleted, whichever came first', async () => {
      await shareRecord({ note: '1' });
      // The roles swap between rounds while the run order stays a, b, a. In the first round the
      // change reaches the server before the deletion, in the second the deletion comes first.
      for (const [note, first, second] of [
        ['2', a, b],
        ['3', b, a],
      ] as const) {
        change(first, 'r', { note });
        second.dao.deleteRecord('i', 'rows', 'r');
        await inTurn(a, b, a);
        for (const { dao } of [a, b]) expect(dao.getRecord('i', 'rows', 'r')).toMatchObject({ note });
      }
      await expectRest();
    });

    it('brings what was written meanwhile back with a deleted instance', async () => {
      await shareRecord({ note: '1' });
      // The deletion of the instance wins over b's writing, but b's rows are not lost: they travel
      // along and are there on both devices once the instance is restored.
      a.dao.updateInstance('i', { isDeleted: true });
      change(b, 'r', { note: '2' });
      b.add('new');
      await inTurn(a, b, a);
      expect(b.dao.getInstance('i')).toBeNull();
      a.dao.updateInstance('i', { isDeleted: false });
      await inTurn(a, b, a);
      for (const { dao } of [a, b]) {
        expect(dao.listRecords('i', 'rows')).toMatchObject([{ note: '2' }, { text: 'new' }]);
      }
    });

    it('takes name, pin and program each from the side that changed it, and keeps a program that loses', async () => {
      await share();
      a.dao.updateWidget('w', { code: '<p>two</p>' });
      b.dao.updateWidget('w', { pinned: false });
      await inTurn(a, b, a);
      for (const { dao } of [a, b]) {
        expect(dao.getWidget('w')).toMatchObject({ code: '<p>two</p>', pinned: false });
      }

      // Both change the code, so b's later one wins, while the widget's name was changed by a
      // alone and stays. Both change the instance's name, and the two names are joined.
      a.dao.updateWidget('w', { code: '<p>earlier</p>', name: '记账' });
      a.dao.updateInstance('i', { name: '家里' });
      await sleep(2);
      b.dao.updateWidget('w', { code: '<p>later</p>' });
      b.dao.updateInstance('i', { name: '旅行' });
      await inTurn(a, b, a);
      for (const { dao } of [a, b]) {
        expect(dao.getWidget('w')).toMatchObject({ code: '<p>later</p>', name: '记账', pinned: false });
        expect(dao.getInstance('i')?.name).toBe('家里 / 旅行');
      }
      // The list of versions is newest first and the code is fetched for each one. The losing
      // program must come right behind the winner, so that it can still be brought back.
      const versions = b.dao.listVersions('w').map(({ version }) => b.dao.getVersion('w', version)?.code);
      expect(versions.slice(0, 2)).toEqual(['<p>later</p>', '<p>earlier</p>']);
      await expectRest();
    });
  });

  it("reads the empty list's fingerprint as empty", async () => {
    await share();
    const index = readIndex();
    // Another way to write that there are no rows, in place of the null that a run leaves here. b
    // must read it as empty and still send its first row.
    index.instances.i.dh = calculateHash([]);
    dav.write(INDEX, JSON.stringify(index));
    b.add('first');
    await inTurn(b, a);
    expect(a.rows()).toEqual(['first']);
  });

  it.each([
    ['the index is not published', { method: 'MOVE' }, 500],
    ['the code breaks off', { method: 'PUT', path: /code/ }, 'cut-upload'],
    ['the rows break off', { method: 'PUT', path: /data/ }, 'cut-upload'],
  ] as const)('replaces what it left behind when %s', async (_, rule, fault) => {
    await share();
    // The second round starts from whatever the recovery of the first has left in the files and on
    // the server.
    for (const round of ['1', '2']) {
      a.dao.updateWidget('w', { code: `<p>lost ${round}</p>` });
      a.add(`${round}a`);
      dav.proxy.fail(rule, fault);
      // A failed index rejects the run, a failed code or data file is only counted. Either is fine
      // here, and the next run has to cope with the remains.
      await a.run().catch(() => {});
      a.dao.updateWidget('w', { code: `<p>kept ${round}</p>` });
      a.add(`${round}b`);
      await inTurn(a, b);
    }
    // Rows added before a failed run are kept as well, since they are still in a's database. Of
    // the code only the last version counts.
    expect([b.code(), ...b.rows()]).toEqual(['<p>kept 2</p>', '1a', '1b', '2a', '2b']);
  });

  it('puts the code back when a change that was sent but not published is undone', async () => {
    await share();
    a.dao.updateWidget('w', { code: '<p>two</p>' });
    // The code file already holds two when publishing the index fails, and the index still
    // describes one. After the undo the local code agrees with the index again, so comparing these
    // two alone would leave the wrong file in place.
    dav.proxy.fail({ method: 'MOVE' }, 500);
    await expect(a.run()).rejects.toThrow();
    a.dao.updateWidget('w', { code: '<p>one</p>' });
    await inTurn(a);
    expect(dav.read(CODE)).toBe('<p>one</p>');
  });

  it('neither takes nor overwrites code that the index does not describe', async () => {
    await share();
    a.dao.updateWidget('w', { code: '<p>two</p>' });
    await inTurn(a);
    // Now the file disagrees with the index, which describes two. b must not take it in and a must
    // not replace it. b still has one because it has not run since the start.
    dav.write(CODE, 'theirs');
    expect((await b.run()).errorDetails).toEqual(['组件 w: 云端组件代码与索引不一致：w']);
    a.dao.updateWidget('w', { code: '<p>three</p>' });
    expect((await a.run()).errorDetails).toEqual([expect.stringContaining('已被其他设备修改')]);
    expect([b.code(), dav.read(CODE)]).toEqual(['<p>one</p>', 'theirs']);
  });

  it('takes in rows that no index has named for an hour, and writes over such code', async () => {
    await share();
    const before = dav.read(INDEX) ?? '';
    b.add('never published');
    b.dao.updateWidget('w', { code: '<p>never published</p>' });
    await inTurn(b);
    // Putting the old index back leaves b's rows and code on the server without an index that
    // names them, as if b had stopped just before publishing.
    dav.write(INDEX, before);
    a.add('mine');
    a.dao.updateWidget('w', { code: '<p>mine</p>' });
    expect((await a.run()).errorDetails).toHaveLength(2);
    // The first run only reports the two files. With the strays' clock 61 minutes ahead the hour
    // is over: the rows are united, and the stray code is replaced but kept as a version.
    expect((await a.run(61)).errorDetails).toEqual([]);
    expect([a.code(), ...a.rows()]).toEqual(['<p>mine</p>', 'mine', 'never published']);
    const versions = a.dao.listVersions('w').map(({ version }) => a.dao.getVersion('w', version)?.code);
    expect(versions).toContain('<p>never published</p>');
    await inTurn(b);
    expect([b.code(), ...b.rows()]).toEqual(['<p>mine</p>', 'mine', 'never published']);
  });

  it('keeps an edit that is made during a download', async () => {
    await share();
    a.dao.updateWidget('w', { code: 'theirs' });
    await inTurn(a);
    // The callback runs while b is asking for the code file, so the edit falls between b's
    // decision to download and the moment it would store the result.
    dav.proxy.fail({ path: CODE }, () => b.dao.updateWidget('w', { code: 'mine' }));
    expect((await b.run()).errorDetails).toEqual(['组件 w: 下载期间组件已在本地修改：w']);
    expect(b.code()).toBe('mine');
  });

  it('keeps what another device publishes meanwhile, and stops where both changed the same', async () => {
    await share();
    // Lets through the index read that opens a's run and steps in at the next one, made just
    // before publishing. b completes a whole run there, so a meets an index newer than the one it
    // started from.
    const meanwhile = () => dav.proxy.fail({ method: 'GET', path: INDEX, skip: 1 }, () => b.run());
    a.dao.insertWidget({ id: 'from a' });
    b.dao.insertWidget({ id: 'from b' });
    meanwhile();
    await inTurn(a);
    expect(Object.keys(readIndex().widgets).sort()).toEqual(['from a', 'from b', 'w']);

    a.dao.updateInstance('i', { name: 'a' });
    b.dao.updateInstance('i', { name: 'b' });
    meanwhile();
    // Different entries can be combined, but here both changed instance i. The run rejects instead
    // of choosing, and leaves the merge to a later run.
    await expect(a.run()).rejects.toThrow('组件索引在同步期间变化：i，等待重新合并');
  });
});
