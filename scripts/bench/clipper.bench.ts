/*
 * Holds two measurements around clipping. The first times small bridge calls from the page while a
 * page of 1 MB is clipped, and again at rest, to show how much a clip holds up everything else.
 * The second sets `findByUrl` of the clip service against a bare SQL statement on the same
 * database, without starting the program. Both give microseconds.
 */
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AppBridge } from '../../common/bridge';
import { ClipService } from '../../core/services/clipper/ClipService';
import { NoteService } from '../../core/services/notes/NoteService';
import { cleanUpOnce } from '../../tests/support/cleanUp';
import { listen } from '../../tests/support/freePort';
import { startProgram } from '../../tests/support/program';
import { waitFor } from '../../tests/support/waitFor';
import { waitForBridge } from '../../tests/support/waitForBridge';
import { compare } from './support/compare';
import { openEmptyDatabase } from './support/emptyDatabase';

const NOTES = 10_000;

compare('A round trip while a page of 1 MB is clipped', {
  unit: 'µs',
  rounds: 1,
  prepare: async () => {
    // Comes from an installed Debian package. Where the file is absent, the preparation fails.
    const chapter = await readFile('/usr/share/debian-reference/ch04.zh-cn.html');
    // The chapter is repeated until 1,048,576 bytes are full, and the last copy is cut off where
    // they end.
    const server = createServer((_request, response) => response.end(Buffer.alloc(1 << 20, chapter)));
    const url = await listen(server);
    // `close` alone would wait for connections that are kept alive.
    cleanUpOnce(async () => server.close().closeAllConnections());
    const { page } = await startProgram();
    await waitForBridge(page);
    // The check gives `undefined` until the status reports the plugin as enabled, so no clip is
    // started before that.
    await waitFor('the plugins', () =>
      page.evaluate(() =>
        appBridge.clipper.status().then((now) => (now.success && now.data?.pluginEnabled) || undefined),
      ),
    );
    return {
      program: { name: 'clipping', measure: () => page.evaluate(timeTrips, url) },
      baseline: { name: 'at rest', measure: () => page.evaluate(timeTrips, '') },
    };
  },
});

compare(`The duplicate check with ${NOTES} notes`, {
  unit: 'µs',
  rounds: 15,
  prepare: async () => {
    const { manager } = await openEmptyDatabase();
    const noteService = new NoteService(manager);
    // One transaction for all notes spares a commit for each. `transaction` only returns a
    // function, which the last line calls.
    manager.transaction(() => {
      for (let number = 0; number < NOTES; number++) {
        // Every fifth number, from 0 on, gets a source, so 2000 of the 10,000 notes are clips. The
        // others have no meta at all.
        const meta =
          number % 5 ? null : { source: { type: 'clip', urlKey: `https://example.com/${number}` } };
        noteService.noteDAO.createInTransaction(
          { content: '正文。'.repeat(200), meta },
          { skipChangeLog: true },
        );
      }
    })();
    const clips = new ClipService({ noteService, imageService: { saveImage: async () => '' } });
    const bare = manager.getDatabase().prepare(
      `SELECT id FROM notes WHERE is_deleted = 0 AND json_extract(meta, '$.source.urlKey') = ?
       ORDER BY updated_at DESC LIMIT 1`,
    );
    // The key ends in a word where the stored ones end in a number, so nothing matches and neither
    // side can stop at an early hit.
    const time = (find: (key: string) => unknown) => async () => {
      const start = performance.now();
      find('https://example.com/new');
      return (performance.now() - start) * 1000;
    };
    return {
      program: { name: 'findByUrl', measure: time((key) => clips.findByUrl(key)) },
      baseline: { name: 'bare statement', measure: time((key) => bare.get(key)) },
    };
  },
});

/**
 * Only a type for the compiler: the object is a global of the page. `timeTrips` is sent there as
 * source text, so it can use this and its own variables, but no constant of the module.
 */
declare const appBridge: AppBridge;

/** Runs in the page, whose clock is too coarse for a single trip. Without an address nothing is clipped. */
async function timeTrips(url: string): Promise<number> {
  const batch = 10;
  const times: number[] = [];
  // Cleared in `finally`, so that a failed clip ends the loop as well.
  let isClipping = url !== '';
  const clip = isClipping
    ? appBridge.clipper.clipUrl(url, { allowDuplicate: true }).finally(() => {
        isClipping = false;
      })
    : undefined;
  // Goes on for as long as the clip takes, but for at least 50 batches. At rest that makes exactly
  // 50, or 500 trips.
  while (isClipping || times.length < 50) {
    const start = performance.now();
    for (let trip = 0; trip < batch; trip++) await appBridge.system.getPlatform();
    times.push(((performance.now() - start) * 1000) / batch);
  }
  // Awaited only after the loop, so that the trips run beside the clip. A clip that failed makes
  // the measurement fail too.
  const answer = await clip;
  if (answer && !answer.success) throw new Error(answer.error);
  // Takes the middle batch, for 50 the one at index 25, so a few slow batches hardly move the
  // result.
  return times.sort((a, b) => a - b)[times.length >> 1] ?? Number.NaN;
}
