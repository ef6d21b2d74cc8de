/*
 * Drives the whole service through its public methods on a database from `useWidgets`, and checks
 * results, stored rows and sent events together. The tests share `world` but count on starting
 * empty, as those that expect empty lists show. They read `world.service` inside each test.
 * Time-dependent cases use fake timers, and the store cases write widget files beside the database
 * file.
 */
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it, vi } from 'vitest';
import { HOUR_MS } from '../../../common/durations';
import { useWidgets, widgetCode } from './testWidgets';

const world = useWidgets();
const ids = (items: readonly { readonly id: string | number }[]) => items.map(({ id }) => id);
/**
 * Reads through the DAO with any scope id, so it shows the records of drafts and deleted instances
 * as well as those of live ones.
 */
const rows = (scopeId: string) => world.service.dao.listRecords(scopeId, 'rows').map(({ n }) => n);

describe('widgets', () => {
  it('leaves nothing of an outside widget whose approval mark cannot be written', () => {
    const db = world.manager.getDatabase();
    // Every insert into this table now fails, so the approval mark cannot be stored. The widget
    // and its instance must then be undone with it, and no event may go out.
    db.exec(
      "CREATE TRIGGER full BEFORE INSERT ON plugin_storage BEGIN SELECT RAISE(ABORT, 'disk full'); END",
    );
    expect(() => world.add({}, { trusted: false })).toThrow('disk full');
    expect([world.service.listWidgets(), world.service.dao.listAllInstances(), world.sent]).toEqual([
      [],
      [],
      [],
    ]);

    db.exec('DROP TRIGGER full');
    expect(world.service.createWidget({ code: '<p></p>', trusted: false })).toMatchObject({
      widget: { name: '未命名组件', pendingApproval: true },
      instance: { name: '未命名组件' },
    });
    // The match also checks the length: this one event is all that was sent, so the failed attempt
    // announced nothing.
    expect(world.sent).toMatchObject([['widget:list-changed', { reason: 'widget-created' }]]);
  });

  it('rolls back by adding a version', () => {
    const { service } = world;
    const { widgetId, instanceId } = world.add({ name: 'one' });
    service.updateWidgetCode(widgetId, widgetCode({ name: 'two' }));
    // Version 1 is "one" and version 2 is "two"; going back to 1 stores its code again as version
    // 3, and the history keeps all three.
    expect(service.rollback(widgetId, 1)).toMatchObject({
      widget: { name: 'one' },
      version: 3,
      previousVersion: 2,
    });
    expect(service.listVersions(widgetId).map(({ note }) => note)).toEqual(['回滚到版本 1', '修改', '创建']);
    expect(service.getCodeForRuntime(instanceId)).toBe(widgetCode({ name: 'one' }));
    expect(() => service.rollback(widgetId, 9)).toThrow('版本 9 不存在');
  });

  it('holds a refusal for exactly the refused hosts, and an approval for good', () => {
    const { service } = world;
    const wanting = (...network: string[]) => ({ permissions: ['net:fetch'], network });
    const { widgetId } = world.add(wanting('a.org'));
    const statusWith = (manifest: object) =>
      service.updateWidgetCode(widgetId, widgetCode(manifest)).widget.network;
    // From here a.org is approved, so only b.org is pending when both are wanted, and the refusal
    // that follows covers exactly b.org. Wanting b.org alone leaves the pending set equal to the
    // refused one. Adding c.org makes it a different set, so the question is open again, while
    // a.org is still approved although a version in between did without it.
    service.approveNetwork(widgetId);
    expect(statusWith(wanting('a.org', 'b.org'))).toMatchObject({ pending: ['b.org'], declined: false });
    service.declineNetwork(widgetId);
    expect(statusWith(wanting('b.org'))).toMatchObject({ pending: ['b.org'], declined: true });
    expect(statusWith(wanting('a.org', 'b.org', 'c.org'))).toMatchObject({
      pending: ['b.org', 'c.org'],
      declined: false,
    });
    // Without the `net:fetch` permission the listed hosts count for nothing.
    expect(statusWith({ network: ['b.org'] })).toEqual({ hosts: [], pending: [], declined: false });
  });
});

describe('instances', () => {
  it('names them', () => {
    const { widgetId, instanceId } = world.add({ name: 'Ledger' });
    expect(world.service.createInstance(widgetId, ' ').name).toBe('Ledger 2');
    // The leading space goes first and the 90 letters are then cut to 80; cutting first would
    // leave 79.
    expect(world.service.renameInstance(instanceId, ` ${'x'.repeat(90)}`).name).toHaveLength(80);
    expect(() => world.service.renameInstance(instanceId, ' ')).toThrow('实例名称不能为空');
  });

  it('keeps deleted ones for 30 days, and brings the widget back with one', () => {
    // Fake timers move `Date.now()` too, so the deletion times below follow the advanced clock.
    vi.useFakeTimers();
    const { service } = world;
    const { widgetId, instanceId: old } = world.add();
    const [kept = '', restored = ''] = [1, 2].map(() => service.createInstance(widgetId).id);
    // The plain string is no record and is skipped, which is why the count below is 1.
    for (const id of [old, restored]) service.addRecordsFromAI(id, 'rows', [{ n: 1 }, 'no record']);
    service.deleteInstance(old);
    // The first instance is deleted on day 0, the widget with the other two on day 2.
    vi.advanceTimersByTime(2 * 24 * HOUR_MS);
    service.deleteWidget(widgetId);
    expect([service.listWidgets(), service.listAllInstances()]).toEqual([[], []]);
    expect(service.getInstance(kept)).toMatchObject({
      instance: { isDeleted: true },
      widget: { isDeleted: true },
    });

    vi.advanceTimersByTime(29 * 24 * HOUR_MS);
    // On day 31 the first has been deleted for 31 days and is left out; the others have been for
    // 29 and still show.
    expect(ids(service.listOrphanedInstances())).toEqual([kept, restored]);
    service.restoreInstance(restored);
    // The widget is live again, so the instance that stays deleted no longer counts as orphaned.
    expect(service.listOrphanedInstances()).toEqual([]);
    expect(service.listInstances(widgetId)).toMatchObject([{ id: restored, recordCount: 1 }]);
    expect(ids(service.listInstances(widgetId, { deleted: true }))).toEqual([kept]);
    // Listing the instances above has purged the expired one, with its code and its rows.
    expect([service.getCodeForRuntime(old), rows(old)]).toEqual([null, []]);
  });

  it('knows the notes that show one, whoever writes them', () => {
    const { noteDAO } = world.notes;
    const { instanceId } = world.add();
    // The link to another id comes first, so a lookup that stopped at the first link would miss
    // this instance.
    const content = `[a](app://widget/other) [b](app://widget/${instanceId})`;
    const linking = () => ids(world.service.getInstance(instanceId).instance.notes).sort();
    const [first = 0, second = 0] = [content, ''].map((text) => noteDAO.create({ content: text }).id);
    expect(linking()).toEqual([first]);
    noteDAO.update(second, { content });
    noteDAO.softDelete(first);
    expect(linking()).toEqual([second]);
    noteDAO.restore(first);
    noteDAO.update(second, { content: 'no more' });
    expect(linking()).toEqual([first]);
    // Writes with plain SQL on a second connection, so the lookup cannot depend on `noteDAO` being
    // the writer.
    world.manager.openConnection().prepare('UPDATE notes SET content = ? WHERE id = ?').run(content, second);
    expect(linking()).toEqual([first, second]);
    noteDAO.hardDelete(first);
    expect(linking()).toEqual([second]);
  });
});

describe('drafts', () => {
  const insert = (ref: string, n: number) =>
    world.service.handleRpc(ref, 'data.insert', { collection: 'rows', items: [{ n }] });

  it('gives a new widget the data of its preview', async () => {
    const { service } = world;
    const draftId = service.createDraft(widgetCode());
    await insert(draftId, 1);
    const { widget } = service.saveDraft(draftId, { instanceName: '英语' });
    expect(service.listInstances(widget.id)).toMatchObject([{ name: '英语', recordCount: 1 }]);
    await expect(insert(draftId, 2)).rejects.toThrow('组件草稿已过期');
  });

  it('tries a change on a copy of the data, and never saves it over a newer version', async () => {
    const { service } = world;
    const { widgetId, instanceId } = world.add();
    await insert(instanceId, 1);
    // Both drafts start from version 1, each with its own copy of row 1.
    const [first = '', second = ''] = ['<p>1</p>', '<p>2</p>'].map((code) =>
      service.createDraft(code, { widgetId, cloneDataFrom: instanceId }),
    );
    await insert(first, 2);
    expect(rows(first).sort()).toEqual([1, 2]);
    expect(service.saveDraft(first)).toMatchObject({ version: 2 });
    // The first save made version 2, but this draft began with 1.
    expect(() => service.saveDraft(second)).toThrow(expect.objectContaining({ code: 'CONFLICT' }));
    expect(service.discardDraft(instanceId)).toBe(false);
    // The instance never sees row 2, which was inserted into the copy. The saved draft has lost
    // its records, and the refused one keeps its own for another attempt.
    expect([rows(instanceId), rows(first), rows(second)]).toEqual([[1], [], [1]]);
    expect(service.getCodeForRuntime(instanceId)).toBe('<p>1</p>');
  });

  it('drops one that was untouched for six hours when the next is made', async () => {
    vi.useFakeTimers();
    const { service } = world;
    const [old = '', changed = ''] = [1, 2].map(() => service.createDraft('<p></p>'));
    await insert(old, 1);
    vi.advanceTimersByTime(7 * HOUR_MS);
    // Updating restarts the six hours, so of two drafts made seven hours ago only the other is
    // dropped by the next creation.
    service.updateDraft(changed, '<p>new</p>');
    service.createDraft('<p></p>');
    expect([service.getDraft(old), rows(old), service.getCodeForRuntime(changed)]).toEqual([
      null,
      [],
      '<p>new</p>',
    ]);
  });
});

it('lists and adds the widgets of the store, also beside one whose file is gone', () => {
  const folder = path.dirname(world.manager.getDatabase().name);
  writeFileSync(path.join(folder, 'clock'), widgetCode({ name: '时钟', icon: 'timer' }));
  const resolvePath = ({ id }: { readonly id: string }) => path.join(folder, id);
  const clock = { id: 'clock', trusted: false };
  const { widget } = world.service.installFromStore(clock, resolvePath);
  expect(widget).toMatchObject({ source: 'store', pendingApproval: true });
  // No file exists for the second entry: it is still listed, with the name from the entry and no
  // sizes, instead of failing the whole list.
  expect(world.service.listStoreWidgets([clock, { id: 'gone', name: '无' }], resolvePath)).toMatchObject([
    { name: '时钟', icon: 'timer', version: '1.0.0', installed: true, widgetId: widget.id },
    { name: '无', sizes: [], installed: false, widgetId: null },
  ]);
});

it('brings what the store has given up to date with the program, unless somebody has changed it here', () => {
  const { service, manager } = world;
  const file = path.join(path.dirname(manager.getDatabase().name), 'clock');
  const [old, own, mended, again] = ['1', '2', '3', '4'].map((help) => widgetCode({ name: '时钟', help }));
  writeFileSync(file, old ?? '');
  const clock = { id: 'clock', name: '时钟' };
  // Installing the same entry twice gives two separate widgets; only the second is then edited.
  const [kept, changed] = [1, 2].map(() => service.installFromStore(clock, () => file).widget.id);
  service.updateWidgetCode(changed ?? '', own ?? '');
  for (const code of [mended, again]) {
    writeFileSync(file, code ?? '');
    service.updateFromStore([clock], () => file);
    // The repeated call must find nothing to do. The final history proves it: one version from the
    // installation and one for each of the two new files. The second round also shows that an
    // update from the store does not count as a local change.
    service.updateFromStore([clock], () => file);
    expect([kept, changed].map((id) => service.getWidget(id ?? '').code)).toEqual([code, own]);
  }
  expect(service.listVersions(kept ?? '').map(({ version }) => version)).toEqual([3, 2, 1]);
});
