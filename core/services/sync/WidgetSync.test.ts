import path from 'node:path';
import { describe, expect, it } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { PluginStorageDAO } from '../../dao/PluginStorageDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { useTestPages } from '../../ipc/testPages';
import { Approvals } from '../widgets/Approvals';
import { WidgetStorage } from '../widgets/WidgetStorage';
import { SentRecord } from './SentRecord';
import { StrayTexts } from './StrayTexts';
import { calculateHash } from './utils/hash';
import { WidgetSync } from './WidgetSync';
import { WebDAVClient } from './webdavClient';
import { decide } from './widgets/entries';

const INDEX = '/widgets/v2/manifest.json';
const CODE = '/widgets/v2/code/w.html';
const WITH_DELETED = { includeDeleted: true };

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
    const run = async (minutesLater = 0) => {
      const client = new WebDAVClient({ ...dav.account, retryAttempts: 1 });
      client.beginSync();
      const sent = new SentRecord(path.join(pages.folder, `${name}.sent`));
      const cachePath = path.join(pages.folder, `${name}.json`);
      const now = () => Date.now() + minutesLater * 60_000;
      const strays = new StrayTexts(path.join(pages.folder, `${name}.strays`), now);
      const options = { client, rootPath: '/', cachePath, sent, strays, widgetDAO: dao };
      const stats = await new WidgetSync(options).run();
      sent.flush();
      return stats;
    };
    const add = (text: string, _id?: string) =>
      dao.insertRecords('i', 'rows', [{ text, ...(_id && { _id }) }]);
    const rows = () =>
      dao
        .listRecords('i', 'rows')
        .map(({ text }) => text)
        .sort();
    const isPending = (id: string) => approvals.isPending(id);
    return { dao, approvals, isPending, run, add, rows, code: () => dao.getWidget('w', WITH_DELETED)?.code };
  }

  async function share(): Promise<void> {
    a.dao.insertWidget({ id: 'w', name: '习惯', code: '<p>one</p>' });
    a.dao.insertInstance({ id: 'i', widgetId: 'w', name: '每天' });
    await inTurn(a, b);
  }

  async function inTurn(...devices: (typeof a)[]): Promise<void> {
    for (const device of devices) expect((await device.run()).errorDetails).toEqual([]);
  }

  async function expectRest(): Promise<void> {
    dav.proxy.reset();
    await inTurn(a, b, a);
    expect(dav.proxy.writes()).toEqual([]);
  }

  const readIndex = () => JSON.parse(dav.read(INDEX) ?? '');

  it('carries widgets over, unites the rows of both, and then reads the index only', async () => {
    a.dao.insertWidget({ id: 'never sent' });
    a.dao.updateWidget('never sent', { isDeleted: true });
    await share();
    expect(Object.keys(readIndex().widgets)).toEqual(['w']);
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
    expect(dav.proxy.requests.map((request) => request.path)).toEqual([INDEX, INDEX, INDEX]);
  });

  it('leaves each computer to approve what was imported', async () => {
    const source = 'import';
    a.dao.insertWidget({ id: 'w', source });
    a.dao.insertWidget({ id: 'deleted', source });
    a.dao.insertWidget({ id: 'own' });
    await inTurn(a);
    a.dao.updateWidget('deleted', { isDeleted: true });
    await inTurn(a, b);
    expect(['w', 'deleted', 'own'].map(b.isPending)).toEqual([true, true, false]);
    expect(a.isPending('w')).toBe(false);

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

    a.dao.updateWidget('w', { code: '<p>two</p>', isDeleted: true });
    await inTurn(a, b);
    expect(b.dao.getWidget('w', WITH_DELETED)).toMatchObject({ isDeleted: true, code: '<p>one</p>' });
    await expectRest();
  });

  it("reads the empty list's fingerprint as empty", async () => {
    await share();
    const index = readIndex();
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
    for (const round of ['1', '2']) {
      a.dao.updateWidget('w', { code: `<p>lost ${round}</p>` });
      a.add(`${round}a`);
      dav.proxy.fail(rule, fault);
      await a.run().catch(() => {});
      a.dao.updateWidget('w', { code: `<p>kept ${round}</p>` });
      a.add(`${round}b`);
      await inTurn(a, b);
    }
    expect([b.code(), ...b.rows()]).toEqual(['<p>kept 2</p>', '1a', '1b', '2a', '2b']);
  });

  it('puts the code back when a change that was sent but not published is undone', async () => {
    await share();
    a.dao.updateWidget('w', { code: '<p>two</p>' });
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
    dav.write(INDEX, before);
    a.add('mine');
    a.dao.updateWidget('w', { code: '<p>mine</p>' });
    expect((await a.run()).errorDetails).toHaveLength(2);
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
    dav.proxy.fail({ path: CODE }, () => b.dao.updateWidget('w', { code: 'mine' }));
    expect((await b.run()).errorDetails).toEqual(['组件 w: 下载期间组件已在本地修改：w']);
    expect(b.code()).toBe('mine');
  });

  it('keeps what another device publishes meanwhile, and stops where both changed the same', async () => {
    await share();
    const meanwhile = () => dav.proxy.fail({ method: 'GET', path: INDEX, skip: 1 }, () => b.run());
    a.dao.insertWidget({ id: 'from a' });
    b.dao.insertWidget({ id: 'from b' });
    meanwhile();
    await inTurn(a);
    expect(Object.keys(readIndex().widgets).sort()).toEqual(['from a', 'from b', 'w']);

    a.dao.updateInstance('i', { name: 'a' });
    b.dao.updateInstance('i', { name: 'b' });
    meanwhile();
    await expect(a.run()).rejects.toThrow('组件索引在同步期间变化：i，等待重新合并');
  });
});
