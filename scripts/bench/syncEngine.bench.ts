/*
 * Measures two parts of the sync engine: a repeated scan of unchanged notes against one after the
 * note cache was dropped, and a first upload against plain WebDAV requests. withNotes fills each
 * device before a clock starts. The upload is compared once for each kind of server, and each
 * round writes to a new random folder, so it does not meet the files of an earlier one.
 */
import { randomUUID } from 'node:crypto';
import { onTestFinished } from 'vitest';
import { createDevice, type TestDevice } from '../../core/services/sync/testDevices';
import { ConcurrencyLimiter } from '../../core/services/sync/utils/ConcurrencyLimiter';
import { startWebDavServer, WEBDAV_SERVERS } from '../../tests/support/peers/webdavServer';
import { compare } from './support/compare';

const TEXT = 'A line of a note, long enough to be one. 一行笔记。\n'.repeat(90);

compare('Reading and fingerprinting 10,000 unchanged notes for the second scan against the first', {
  unit: 'ms',
  rounds: 5,
  prepare: async () => {
    const { storage } = withNotes(await createDevice('a'), 10_000).engine;
    const scan = () => {
      for (const note of storage.getAllNotes().values()) storage.calculateNoteHash(note);
    };
    const scanAnew = () => {
      storage.invalidateNoteCache();
      scan();
    };
    // Without this scan, the first measurement of 'second' could itself be a first one. Later ones
    // follow a whole scan in any case, since scanAnew ends with one.
    scan();
    return {
      program: { name: 'second', measure: () => time(scan) },
      baseline: { name: 'first', measure: () => time(scanAnew) },
    };
  },
});

for (const kind of WEBDAV_SERVERS) {
  compare(`The first upload of 1,000 notes to ${kind} against a bare PROPFIND and PUT for each`, {
    unit: 'ms',
    // The test server of this kind reads its folder anew for each request.
    rounds: kind === 'rclone' ? 1 : 3,
    prepare: async () => {
      const { baseUrl, username, password, stop } = await startWebDavServer(kind);
      // Registered right after the start, so the server stops even if the rest of the preparation
      // fails.
      onTestFinished(stop);
      const device = withNotes(await createDevice('a', { baseUrl, username, password }), 1000);
      const upload = async () => {
        device.restart({ rootPath: `/${randomUUID()}/` });
        await device.sync();
      };
      const login = `Basic ${btoa(`${username}:${password}`)}`;
      return {
        program: { name: 'engine', measure: () => time(upload) },
        baseline: {
          name: 'bare',
          measure: () => time(() => uploadBare(`${baseUrl}/${randomUUID()}/`, login)),
        },
      };
    },
  });
}

async function uploadBare(folder: string, login: string): Promise<void> {
  const send = async (method: string, name: string, body?: string) => {
    const headers = { Authorization: login, ...(method === 'PROPFIND' && { Depth: '0' }) };
    // An answer of 404 does not make fetch reject, so the PROPFIND for a file that is not there
    // yet lets its PUT follow. The body is read to the end, which puts the whole answer on the
    // clock.
    await (await fetch(folder + name, { method, headers, body })).arrayBuffer();
  };
  // The folder has to stand first, since a WebDAV server refuses a PUT into a missing one.
  await send('MKCOL', '');
  const limiter = new ConcurrencyLimiter(6);
  const upload = (name: string) => send('PROPFIND', name).then(() => send('PUT', name, TEXT));
  await Promise.all(Array.from({ length: 1000 }, (_, index) => limiter.run(() => upload(`${index}.md`))));
}

function withNotes(device: TestDevice, count: number): TestDevice {
  device.manager.transaction(() => {
    for (let index = 0; index < count; index++) {
      device.notes.create({ title: `Note ${index}`, content: index + TEXT }, { skipChangeLog: true });
    }
  })();
  return device;
}

async function time(work: () => unknown): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
