/*
 * Plays a backup through two devices that sync over one WebDAV server, and checks that the
 * restored content wins on both without losing what was made after the backup. Good content is
 * synced first and then packed, so that both devices know it. Each side then spoils, deletes or
 * adds something, with syncs in between, before device a restores and syncs again. The helpers at
 * the end pack the archive, run the restore up to a reopened database, and write and read widgets,
 * which have no shorthand on the test device.
 */
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { WidgetDAO } from '../../dao/WidgetDAO';
import { installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { writeZip } from '../exports/writeZip';
import { forgetSyncState } from '../sync/stateFiles';
import { createDevice, syncInTurn, type TestDevice } from '../sync/testDevices';
import { DATABASE_ENTRY } from './archiveLayout';
import { listUserFiles } from './listUserFiles';
import { restoreArchive } from './restoreArchive';

/**
 * The note links to this path and the file is stored under it, so that the file behind the
 * restored link can be told from the one that stands at the old path.
 */
const FILE = 'attachments/report.txt';

describe.each(WEBDAV_SERVERS)('with %s', (kind) => {
  const dav = useWebDav(kind);

  // The three cases differ in when device a forgets its sync state: not at all, before the
  // restore, or right after it. The expectations are the same for each, as the outcome must not
  // depend on those records.
  it.each(['stays connected', 'has disconnected before', 'disconnects at once'])(
    'a restored backup stays restored on a computer that %s',
    async (connection) => {
      const a = await createDevice('a', dav.account);
      const b = await createDevice('b', dav.account);
      installShell(createRecordingShell(a.folder).shell);
      onTestFinished(() => installShell());
      for (const id of ['changed', 'trashed', 'purged', 'same']) a.write(id, { title: id, content: 'good' });
      a.write('with-file', { content: `[report](${FILE})` });
      a.putFile(FILE, 'good');
      for (const id of ['changed', 'deleted']) a.todos.create({ sync_id: id, content: 'good' });
      a.settings.set('note_templates', { good: 1 }, 'json');
      writeWidget(a, 'changed', 'good');
      await syncInTurn(a, b);
      const archive = await backUp(a);

      b.write('changed', { title: 'bad', content: 'bad' });
      a.notes.softDelete(a.note('trashed').id);
      a.notes.hardDelete(a.note('purged').id);
      a.putFile(FILE, 'written since');
      a.write('later', { content: 'later' });
      b.todos.update(b.todoId('changed'), { content: 'bad' });
      b.todos.softDelete(b.todoId('deleted'));
      b.todos.create({ sync_id: 'later', content: 'later' });
      a.settings.set('note_templates', { good: 2, later: 1 }, 'json');
      writeWidget(a, 'changed', 'bad');
      writeWidget(b, 'later', 'later');
      await syncInTurn(a, b);
      // A purge at a arrives at b as a mark of deletion, so the restored note has to win against a
      // record there, and not just fill a gap.
      expect(b.note('purged').is_deleted).toBe(1);
      a.write('changed', { content: 'worse' });
      await syncInTurn(a, b);

      if (connection === 'has disconnected before') forgetSyncState(a.folder);
      await sleep(1001); // The stored times are whole seconds.
      await restore(a, archive);
      if (connection === 'disconnects at once') forgetSyncState(a.folder);
      await syncInTurn(a, b);
      for (const device of [a, b]) {
        const { notes, todos, settings } = device.state();
        expect(notes).toMatchObject({
          changed: { title: 'changed', content: 'good' },
          trashed: { content: 'good' },
          purged: { content: 'good' },
          same: { content: 'good' },
          later: { content: 'later' },
        });
        expect(todos).toMatchObject({
          changed: { content: 'good' },
          deleted: { content: 'good' },
          later: { content: 'later' },
        });
        expect(settings.note_templates).toEqual({ good: 1, later: 1 });
        expect(readWidgets(device)).toEqual(['changed: good', 'later: later']);
        // The link is read anew on each device, since a restore may point it elsewhere: on a, the
        // old path keeps what was written since, while the note must lead to the content from the
        // backup.
        const [, link = ''] = /\((.*)\)/.exec(device.note('with-file').content) ?? [];
        expect([device.readFile(link), device.readFile(FILE)]).toEqual([
          'good',
          device === a ? 'written since' : 'good',
        ]);
      }
      // What the restore replaced stays as a version: the last text, "worse", and the note as it
      // was with its old link.
      expect(a.versions('changed')).toMatchObject([{ content: 'worse' }]);
      expect(a.versions('with-file')).toMatchObject([{ content: `[report](${FILE})` }]);
    },
  );
});

async function backUp({ manager, folder }: TestDevice): Promise<string> {
  const [copy, archive] = [path.join(folder, 'copy.db'), path.join(folder, 'backup.zip')];
  await manager.backup(copy);
  const entries = [{ name: DATABASE_ENTRY, file: copy }, ...(await listUserFiles(folder))];
  return writeZip(archive, entries).then(() => archive);
}

/**
 * The restart that restoreArchive plans with setTimeout must not fire here, so that one timer is
 * faked and dropped afterwards. As the live database was closed on the way, it is opened again
 * from its usual path before the device starts anew. No sync runs meanwhile, so holding it back
 * does nothing.
 */
async function restore(device: TestDevice, archive: string): Promise<void> {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  await restoreArchive(archive, device.manager, async () => () => {}).finally(() => vi.useRealTimers());
  await device.manager.initialize(path.join(device.folder, 'zezar.db'));
  device.restart();
}

function writeWidget({ manager }: TestDevice, id: string, code: string): void {
  const widgets = new WidgetDAO(manager);
  if (!widgets.getWidget(id)) widgets.insertWidget({ id, name: id, code });
  else widgets.updateWidget(id, { code });
}

function readWidgets({ manager }: TestDevice): string[] {
  return new WidgetDAO(manager)
    .listWidgets()
    .map(({ id, code }) => `${id}: ${code}`)
    .sort();
}
