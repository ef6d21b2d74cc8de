/*
 * Checks that a device whose folder is put back, replaced or copied neither loses newer data nor
 * takes it from others. The tests bring two devices to one state with write and syncInTurn, tamper
 * with the files of one while it is closed, and let it synchronise again. What seeAll finds
 * afterwards is compared with the state before, or with the changes expected from both sides. The
 * first group runs against each kind of server in WEBDAV_SERVERS, as do the other two tests.
 */
import { cpSync, readdirSync, rmSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it, onTestFinished } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { createDevice, syncInTurn, type TestDevice, whileClosed } from './testDevices';

const DATABASE = 'zezar.db';
const isRecord = (name: string) => name.startsWith('sync-');

describe.each(WEBDAV_SERVERS)('with %s', (kind) => {
  const dav = useWebDav(kind);

  it.each([
    ['a daily copy is put back', [DATABASE], (name: string) => name === DATABASE],
    ['a daily copy of an earlier edition is put back', [DATABASE], (name: string) => name === DATABASE],
    ['there is a new database', [DATABASE], () => false],
    ['the whole folder is put back', [], () => true],
    ['all but the database is put back', [], (name: string) => name !== DATABASE],
    ['only the records of the sync are put back', [], isRecord],
  ])('keeps what is newer when %s', async (event, removed, isPutBack) => {
    const a = await createDevice('a', dav.account);
    const b = await createDevice('b', dav.account);
    write(a, 'old');
    await syncInTurn(a, b);
    const copy = `${a.folder}-copy`;
    onTestFinished(() => rmSync(copy, { recursive: true, force: true }));
    await whileClosed(a, () => cpSync(a.folder, copy, { recursive: true }));

    write(a, 'new');
    // The copy was made before this, so from-a and from-b are unknown to a database that is put
    // back.
    a.write('from-a', { content: 'new' });
    await syncInTurn(a, b);
    b.write('from-b', { content: 'new' });
    b.todos.create({ sync_id: 'from-b', content: 'new' });
    await syncInTurn(b, a);
    const newest = seeAll(b);
    // Sorted, because the order in the file doesn't matter. A missing file counts as an empty
    // list.
    const listed = () => [...(dav.read('/Zezar/todos.json')?.match(/"id":"[^"]+"/g) ?? [])].sort();
    const onServer = listed();

    await whileClosed(a, () => {
      for (const name of removed) rmSync(path.join(a.folder, name));
      for (const name of readdirSync(copy).filter(isPutBack)) {
        cpSync(path.join(copy, name), path.join(a.folder, name), { recursive: true });
      }
    });
    // The name of the case decides here. The marks go after the device is open again but before
    // its first pass.
    if (event.includes('earlier edition')) removeMarks(a);
    await a.sync();
    expect(listed()).toEqual(onServer);
    await syncInTurn(a, b);
    expect(seeAll(b)).toEqual(newest);
    expect(seeAll(a)).toEqual(newest);
  });

  it('knows after an update what both sides had agreed on', async () => {
    const a = await createDevice('a', dav.account);
    const b = await createDevice('b', dav.account);
    a.write('n', { title: 'old', content: 'old' });
    await syncInTurn(a, b);
    b.write('n', { content: 'new' });
    await b.sync();

    // The two sides change different fields of one note. Both changes survive only if a still
    // knows the agreed text without its marks; otherwise one version of the note would replace the
    // other whole.
    removeMarks(a);
    a.restart();
    a.write('n', { title: 'new' });
    await syncInTurn(a, b);
    for (const device of [a, b]) expect(device.note('n')).toMatchObject({ content: 'new', title: 'new' });
  });

  it.each([
    ['whole', () => true, 'newest'],
    [
      'without the latest changes',
      (name: string) => !name.endsWith('-wal') && !name.endsWith('-shm'),
      'new\nnewest',
    ],
  ])(
    'lets a copy of the folder, made %s while the program runs, join as a computer of its own',
    async (_, isCopied, content) => {
      const a = await createDevice('a', dav.account);
      const b = await createDevice('b', dav.account);
      write(a, 'old');
      await syncInTurn(a, b);
      // This moves the log into the database file and empties it. "old" is then in the main file,
      // while "new", written next, can still be in the -wal file alone. A copy without that file
      // therefore starts from "old", and its "newest" is joined with "new" to "new\nnewest". A
      // whole copy starts from "new" and simply replaces it.
      a.manager.getDatabase().pragma('wal_checkpoint(TRUNCATE)');
      write(a, 'new');
      await syncInTurn(a, b);
      // It also has the name of the first one.
      const copy = await createDevice('a', dav.account);
      await whileClosed(copy, () => {
        for (const name of readdirSync(copy.folder))
          rmSync(path.join(copy.folder, name), { recursive: true });
        // Here the copy is closed but a is still open, as when someone copies the folder of a
        // running program.
        for (const name of readdirSync(a.folder).filter(isCopied))
          cpSync(path.join(a.folder, name), path.join(copy.folder, name), { recursive: true });
      });

      for (const [device, name] of [
        [a, 'from-a'] as const,
        [b, 'from-b'] as const,
        [copy, 'from-copy'] as const,
      ]) {
        device.write(name, { content: name });
        device.todos.create({ sync_id: name, content: name });
      }
      copy.write('n', { content: 'newest' });
      await syncInTurn(a, b, copy);
      const all = seeAll(b);
      expect(all.notes).toMatchObject({
        n: { content },
        'from-a': {},
        'from-b': {},
        'from-copy': {},
      });
      expect(Object.keys(all.todos).sort()).toEqual(['from-a', 'from-b', 'from-copy', 't']);
      expect([all.todos.t?.content, all.widget]).toEqual(['new', 'new']);
      expect([seeAll(a), seeAll(copy)]).toEqual([all, all]);
    },
  );
});

function write(device: TestDevice, text: string): void {
  device.write('n', { title: text, content: text });
  device.write('board', { note_type: 'whiteboard', content: `{"elements":["${text}"]}` });
  device.settings.set('theme', text);
  const todoId = device.todoId('t');
  if (todoId) device.todos.update(todoId, { content: text });
  else device.todos.create({ sync_id: 't', content: text, updated_at: '2020-01-01 00:00:00' });
  const widgets = new WidgetDAO(device.manager);
  if (!widgets.getWidget('w')) widgets.insertWidget({ id: 'w', name: text, code: text });
  else widgets.updateWidget('w', { code: text });
}

/**
 * Gathers what the tests compare; of the settings it takes the theme alone, as others may differ
 * between devices.
 */
function seeAll(device: TestDevice) {
  const { notes, todos, settings } = device.state();
  return { notes, todos, theme: settings.theme, widget: new WidgetDAO(device.manager).getWidget('w')?.code };
}

/** As in a database that only earlier editions have synchronised. */
function removeMarks({ settings }: TestDevice): void {
  settings.deleteMultiple([
    ...['sync_manifest_mark', 'sync_widgets_mark', 'sync_widget_records_mark'],
    'sync_settings_mark',
  ]);
}
