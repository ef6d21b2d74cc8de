/*
 * Breaks sync passes off at chosen requests, or lets two devices write the same file at once, and
 * checks that no text is lost. Faults are set on the proxy in front of the server: some name a way
 * to fail, others are functions that hold a request back while something else happens. After the
 * disturbance the devices sync normally until they agree, and the tests compare their states,
 * texts and kept versions. A rule left on the proxy would disturb these later passes, so stopped
 * passes reset it before and after.
 */
import { rmSync, utimesSync } from 'node:fs';
import path from 'node:path';
import { describe, expect, it } from 'vitest';
import type { Fault } from '../../../tests/support/peers/faultyProxy';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { WEBDAV_SERVERS } from '../../../tests/support/peers/webdavServer';
import { createDevice, later, scene, syncInTurn, type TestDevice } from './testDevices';

describe.each(WEBDAV_SERVERS)('a pass with %s that is stopped', (kind) => {
  const dav = useWebDav(kind);
  const createDevices = (rootPath = '/Zezar/') =>
    Promise.all([
      createDevice('a', { ...dav.account, rootPath }),
      createDevice('b', { ...dav.account, rootPath }),
    ]);

  /** As a kill does: the engine gets no further than its first wait for another attempt. False if it ended before. */
  async function stopAt(
    device: TestDevice,
    rule: { skip?: number; method?: string; path?: RegExp },
    fault: Fault,
    reset = () => dav.proxy.reset(),
  ) {
    reset();
    let isHit = false;
    dav.proxy.fail(rule, fault);
    // Settles on whichever comes first: the engine asks to wait for another attempt, or the pass
    // ends by itself, well or badly. Only the former sets `isHit`.
    await new Promise<unknown>((stopped) => {
      const wait = () => {
        isHit = true;
        stopped(null);
        // Never settles, so nothing behind this wait runs any more, neither further requests nor
        // cleaning up.
        return new Promise<void>(() => {});
      };
      device.restart({}, { wait }).performSync().then(stopped, stopped);
    });
    reset();
    // The halted pass cannot remove its own lock, and the next one would find it. `force` covers a
    // pass that has ended and left no such file.
    rmSync(path.join(device.folder, 'sync-manifest.lock'), { force: true });
    device.restart();
    return isHit;
  }

  function work(device: TestDevice, round: string) {
    device.putFile(`images/${round}.png`, `picture of ${round}`);
    device.write('text', { title: round, content: `${round} 写下的文字 ![](images/${round}.png)` });
    device.write('board', { note_type: 'whiteboard', content: scene().replace('[]', `["${round}"]`) });
    device.todos.create({ sync_id: round, content: round, updated_at: later() });
  }

  /** What a stop before a request leaves is what a stop after the one before it leaves, so only writes are tried. */
  const stops = [
    { method: 'PUT', fault: 'cut-upload', moves: 'moves files' },
    { method: 'PUT', fault: 'cut-upload', moves: 'moves none' },
    { method: 'PUT', fault: 'lose-reply', moves: 'moves files' },
    { method: 'MOVE', fault: 'lose-reply', moves: 'moves files' },
  ] as const;

  describe.each(['the first filling', 'an exchange'])('in %s', (phase) => {
    it.each(stops)(
      'at each $method ($fault) loses nothing when the user types on, and the server $moves',
      async ({ method, fault, moves }) => {
        // A plain reset would also drop the rule that refuses MOVE. `stopAt` gets this one
        // instead, so the server behaves alike before, during and after the stop.
        const reset = () => {
          dav.proxy.reset();
          if (moves === 'moves none')
            dav.proxy.fail({ method: 'MOVE', times: Number.POSITIVE_INFINITY }, 405);
        };
        reset();
        let skip = 0;
        // Lets 0, 1, 2 and so on matching requests through before the fault, until a pass gets to
        // its end without meeting it. That last round is checked as well.
        for (let isHit = true; isHit; skip++) {
          // A folder and devices of its own for each round, so that nothing left by one stop helps
          // or harms the next.
          const [a, b] = await createDevices(`/stop-${skip}/`);
          const isExchange = phase === 'an exchange';
          // Gives both sides a shared past and `b` something that `a` has not seen, so the stopped
          // pass has to fetch as well as send.
          if (isExchange) {
            work(a, 'earlier');
            await a.sync();
            await b.sync();
            b.write('from-b', { content: 'from b' });
            b.todos.create({ sync_id: 'from-b', content: 'from b' });
            await b.sync();
          }
          work(a, 'before');
          isHit = await stopAt(a, { method, skip }, fault, reset);
          // Changes the same notes again before the next pass, so that what the stopped pass may
          // have sent no longer matches what `a` holds.
          work(a, 'after');
          // The text of the round 'after' no longer refers to this picture. The new note does, so
          // the picture has to reach `b` even if its upload was cut off.
          a.write('picture', { content: '![](images/before.png)' });
          // Taken before syncing: `b` must have at least this, while in an exchange the work of
          // `b` comes on top.
          const own = a.state();

          await a.sync();
          await b.sync();
          expect(b.state(), `stop ${skip}`).toEqual(a.state());
          expect(b.state()).toMatchObject(own);
          expect(b.readFile('images/before.png')).toBe('picture of before');
          if (isExchange)
            expect(a.state()).toMatchObject({ notes: { 'from-b': {} }, todos: { 'from-b': {} } });
        }
        // `skip` is raised once more after the round without a hit, so stops at 0 and 1 and a miss
        // at 2 give 3. Without this check a fault that never strikes would pass unnoticed.
        expect(skip).toBeGreaterThan(2);
      },
    );
  });

  it('puts the text back that the index names when the user takes the edit back', async () => {
    const [a, b] = await createDevices();
    a.write('n', { content: 'base' });
    await a.sync();
    a.write('n', { content: 'a passing thought' });
    // The server may now hold the passing thought while the index still names 'base'. With the
    // edit taken back, `a` agrees with the index again, yet the file has to be replaced.
    await stopAt(a, { method: 'PUT', path: /n\.md/ }, 'lose-reply');
    a.write('n', { content: 'base' });
    await a.sync();
    await b.sync();
    expect(b.note('n').content).toBe('base');
  });

  /** The first request that comes waits for the second, and goes on just before it. */
  function meet(): Fault {
    let goOn: (() => void) | undefined;
    return () =>
      new Promise<void>((resolve) => {
        // The first call finds `goOn` unset and leaves its own `resolve` there. The second
        // releases the first and follows 100 ms later, so both writes were prepared before either
        // arrived.
        if (goOn) setTimeout(resolve, 100);
        goOn?.();
        goOn ??= resolve;
      });
  }

  it.each([
    ['text', [{ method: 'PUT', path: /n\.md/ }]],
    [
      'text and the index',
      [
        { method: 'PUT', path: /n\.md/ },
        { method: 'MOVE', path: /manifest/ },
      ],
    ],
  ])('keeps both texts when two devices write the same %s at once', async (_, writes) => {
    const [a, b] = await createDevices();
    a.write('n', { content: 'base' });
    await syncInTurn(a, b);
    for (const device of [a, b]) device.write('n', { content: `from ${device.name}` });
    dav.proxy.reset();
    // Each rule gets its own `meet()`, since a shared one would pair the write of a text with that
    // of an index.
    for (const write of writes) dav.proxy.fail({ ...write, times: 2 }, meet());
    // Either pass may fail in the clash, and both have to be over before the proxy is reset.
    await Promise.allSettled([a, b].map((device) => device.engine.performSync()));
    dav.proxy.reset();

    await syncInTurn(a, b);
    expect(a.state()).toEqual(b.state());
    // A text may survive as the note, as a line of a joined note or as a kept version, on either
    // device. Splitting by lines and comparing sets accepts each of these but no lost or foreign
    // line.
    const texts = [a, b].flatMap((device) => [device.note('n'), ...device.versions('n')]);
    expect(new Set(texts.flatMap(({ content }) => content.split('\n')))).toEqual(
      new Set(['from a', 'from b']),
    );
  });

  it('keeps a text that another device has buried, also when that one types on before it is seen', async () => {
    const [a, b] = await createDevices();
    a.write('n', { content: 'base' });
    await syncInTurn(a, b);
    for (const device of [b, a]) device.write('n', { content: `from ${device.name}` });
    // Without a version to name, the write has no condition.
    const justWritten = new Date(Date.now() + 60_000);
    utimesSync(path.join(dav.folder, 'Zezar/notes/n.md'), justWritten, justWritten);
    // The whole pass of `b` runs while the PUT of `a` is held back, so the text of `a` then lands
    // on top of one that is already published.
    dav.proxy.fail({ method: 'PUT', path: /n\.md/ }, () => b.sync());
    await a.engine.performSync().catch(() => {});
    const BOTH = 'from b\nfrom a, a types on, and on';
    // Appends to whatever `a` holds after its pass, so that typing goes on between the passes and
    // both additions must end up behind 'from a'.
    for (const words of ['a types on', 'and on']) {
      await a.sync();
      a.write('n', { content: `${a.note('n').content}, ${words}` });
    }
    await syncInTurn(a, b);
    expect([a.note('n').content, b.note('n').content]).toEqual([BOTH, BOTH]);
  });

  it('keeps both texts when two devices fill the folder at once and the later edit buries the other', async () => {
    const [a, b] = await createDevices();
    for (const device of [a, b]) device.write('n', { content: `from ${device.name}` });
    // There is no common base here: `a` fills the folder while the first text of `b` is under way.
    dav.proxy.fail({ method: 'PUT', path: /n\.md/ }, () => a.sync());
    await b.engine.performSync().catch(() => {});
    await syncInTurn(a, b);
    expect(a.state()).toEqual(b.state());
    const texts = [a, b].flatMap((device) => [device.note('n'), ...device.versions('n')]);
    expect(new Set(texts.flatMap(({ content }) => content.split('\n')))).toEqual(
      new Set(['from a', 'from b']),
    );
  });

  it('keeps both texts when two devices bury one of the other in turn and type on', async () => {
    const [a, b] = await createDevices();
    a.write('n', { content: 'base' });
    await syncInTurn(a, b);
    // The second turn swaps the roles on the same devices, which carry over whatever the first
    // turn has left in their records.
    for (const [first, second] of [
      [b, a],
      [a, b],
    ] as const) {
      for (const device of [first, second]) device.write('n', { content: `from ${device.name}` });
      const justWritten = new Date(Date.now() + 60_000);
      utimesSync(path.join(dav.folder, 'Zezar/notes/n.md'), justWritten, justWritten);
      dav.proxy.fail({ method: 'PUT', path: /n\.md/ }, async () => {
        await first.sync();
        await first.sync(); // Finds its text in the index.
      });
      await second.engine.performSync().catch(() => {});
      await second.sync();
      second.write('n', { content: `${second.name} types on` });
      await second.sync();
      await first.sync();
      const lines = first.note('n').content.split('\n');
      // Leaves the order open and allows further lines. What counts is that the buried text and
      // the later typing are both there.
      expect(lines).toEqual(expect.arrayContaining([`from ${first.name}`, `${second.name} types on`]));
    }
  });

  it('takes its commit back when another device has published meanwhile', async () => {
    const [a, b] = await createDevices();
    a.write('n', { content: 'base' });
    await syncInTurn(a, b);
    a.write('n', { content: 'from a' });
    // Stops `a` at the index, after its text has gone up, so the server holds a text that its
    // index does not name yet.
    await stopAt(a, { method: 'PUT', path: /manifest/ }, 'drop');

    b.write('n', { content: 'from b' });
    b.write('other', { content: 'other' });
    // The refused note is reported in the result instead of failing the pass, and `n` must be the
    // only entry: 'other' is not held up by it.
    const { errorDetails } = await b.engine.performSync();
    expect(errorDetails).toEqual([
      { fileId: 'n', error: '云端正文已被其他设备修改，已停止覆盖并等待重新合并' },
    ]);

    await syncInTurn(a, b);
    expect(a.state()).toEqual(b.state());
    expect(a.note('n').content).toBe('from a\nfrom b');
    // `toMatchObject` also compares the length of arrays, so `b` must have kept exactly one
    // version.
    expect(b.versions('n')).toMatchObject([{ content: 'from a' }]);
  });
});
