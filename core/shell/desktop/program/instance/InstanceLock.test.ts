/*
 * Tests the instance lock mostly with real processes, since it has to survive their sudden death.
 * A small program is bundled once, and `start` runs it against a data folder and reads its answers
 * line by line. Where a test must control the moment of release or the answer to a start, it holds
 * the lock in its own process instead. Children are killed after each test, and the common folder
 * goes at the end.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chownSync, mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { createInterface } from 'node:readline';
import { text } from 'node:stream/consumers';
import { build } from 'esbuild';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { InstanceLock } from './InstanceLock';
import { announceStart } from './startMessages';

/**
 * The space in the name puts every path of these tests to the proof with one.
 */
const folder = mkdtempSync(path.join(os.tmpdir(), 'instance lock '));
const script = path.join(folder, 'start.mjs');
const aStart = { args: [], folder, hasDisplay: true };
const running: ChildProcess[] = [];
let count = 0;

beforeAll(() =>
  build({
    stdin: { contents: STARTED_PROGRAM, resolveDir: import.meta.dirname, loader: 'ts' },
    bundle: true,
    platform: 'node',
    format: 'esm',
    outfile: script,
  }),
);
afterEach(() => {
  // `splice(0)` empties the list as well, so the next test starts with none. A first instance
  // would otherwise run on because of its interval.
  for (const child of running.splice(0)) child.kill('SIGKILL');
});
afterAll(() => rmSync(folder, { recursive: true, force: true }));

/** Says "first" or "second", and then each start that it hears of. */
const STARTED_PROGRAM = `
  import { InstanceLock } from './InstanceLock';
  const [, , data, ...args] = process.argv;
  const lock = new InstanceLock((start) => {
    console.log(JSON.stringify(start));
    return true;
  });
  const isFirst = await lock.acquire(data, { args, folder: process.cwd(), hasDisplay: true });
  console.log(isFirst ? 'first' : 'second');
  if (isFirst) setInterval(() => {}, 1000);
`;

function start(data: string, ...args: string[]) {
  const child = spawn(process.execPath, [script, data, ...args], {
    env: { ...process.env, TMPDIR: folder }, // what a killed one leaves there goes with the folder
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  running.push(child);
  // One iterator serves all reads, so each `read` takes the next line, or undefined once the
  // output has ended.
  const lines = createInterface(child.stdout)[Symbol.asyncIterator]();
  return { child, read: async () => (await lines.next()).value };
}

function makeDataFolder(...parts: string[]): string {
  // The counter gives each call its own folder, so the locks of different tests never meet.
  const data = path.join(folder, `data ${++count}`, ...parts);
  mkdirSync(data, { recursive: true });
  return data;
}

// Twenty names of 18 bytes each make over 360 bytes, far beyond the 103 that a socket address may
// have, so the second case needs the short place elsewhere.
test.each([
  ['an ordinary folder', []],
  ['a folder deep in a tree', Array.from({ length: 20 }, () => '很深的文件夹')],
])('a second start ends and the first hears what it was started with: %s', async (_name, parts) => {
  const data = makeDataFolder(...parts);
  const first = start(data);
  expect(await first.read()).toBe('first');

  const second = start(data, '--flag', '中文 "名"\n.md');
  // Listening begins before the answer is read, because the process may exit right after printing
  // it and the event would be missed.
  const ended = once(second.child, 'exit');
  expect(await second.read()).toBe('second');
  await ended;
  expect(JSON.parse(await first.read())).toEqual({
    args: ['--flag', '中文 "名"\n.md'],
    folder: process.cwd(),
    hasDisplay: true,
  });

  expect(await start(makeDataFolder()).read(), 'other data').toBe('first');
});

test('of many starts at the same moment exactly one wins, also after a killed one', async () => {
  const data = makeDataFolder();
  // The later rounds meet the files that a killed winner left behind.
  for (let round = 0; round < 3; round++) {
    const starts = Array.from({ length: 8 }, () => start(data));
    const answers = await Promise.all(starts.map((one) => one.read()));
    const isFirst = (answer: unknown) => answer !== 'second'; // it may have heard of others before it says so
    expect(answers.filter(isFirst)).toHaveLength(1);

    const winner = starts[answers.findIndex(isFirst)];
    winner?.child.kill('SIGKILL');
    // The system gives the lock back when the process has ended, not when the signal is sent.
    if (winner) await once(winner.child, 'exit');
  }
});

test('a start during the end of the first takes over after it', async () => {
  const data = makeDataFolder();
  // Answering false closes the connection without `heard`, so the other start keeps trying until
  // the lock is free.
  const ending = new InstanceLock(() => false);
  expect(await ending.acquire(data, aStart)).toBe(true);

  const next = start(data).read();
  // Half a second leaves room for several retries, which come 50 ms apart. The last argument of
  // `setTimeout` is what the promise resolves to.
  const early = await Promise.race([next, new Promise((resolve) => setTimeout(resolve, 500, 'waits'))]);
  expect(early).toBe('waits');
  ending.release();
  expect(await next).toBe('first');
});

test('a start that was given up harms nobody', async () => {
  const data = makeDataFolder();
  let given: ChildProcess | undefined;
  // Kills the sender and then blocks the event loop, so that the answer goes to a connection whose
  // other end is gone. Clearing `given` spares the next start.
  const lock = new InstanceLock(() => {
    given?.kill('SIGKILL');
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200); // busy, while the other one ends
    given = undefined;
    return true;
  });
  await lock.acquire(data, aStart);
  given = start(data).child;
  await once(given, 'exit');
  // This answer shows that the listener has outlived the broken connection.
  expect(await start(data).read()).toBe('second');
  lock.release();
});

test.skipIf(process.platform === 'win32')(
  'an instance from before an update, which reads to the end, hears of a start',
  async () => {
    const data = makeDataFolder();
    const address = path.join(data, 'socket');
    // No lock writes the address in this test, so `announceStart` finds the one put here.
    writeFileSync(path.join(data, 'address'), address);
    const older = createServer({ allowHalfOpen: true }, async (socket) => {
      // `text` resolves when the sender closes its direction. `destroyOnReturn: false` keeps the
      // socket open for the answer.
      const start = JSON.parse(await text(socket.iterator({ destroyOnReturn: false })));
      socket.end(start.folder === folder ? 'heard' : '');
    });
    await once(older.listen(address), 'listening');
    expect(await announceStart(data, aStart, 5000)).toBe(true);
    older.close();
  },
);

test.skipIf(process.platform === 'win32')('other users are kept out', async () => {
  const data = makeDataFolder();
  const lock = new InstanceLock(() => true);
  await lock.acquire(data, aStart);
  // The mask removes the bits for the file type and leaves the permissions.
  expect(statSync(path.join(data, 'instance')).mode & 0o777).toBe(0o700);
  lock.release();
});

// Giving a folder to another user takes root. On Windows `getuid` is missing, so the test is left
// out there as well.
test.runIf(process.getuid?.() === 0)('a lock that another user has prepared is not trusted', async () => {
  const data = makeDataFolder();
  // Making the folder again does not fail when it exists, so the check of its owner has to refuse
  // it.
  mkdirSync(path.join(data, 'instance'));
  chownSync(path.join(data, 'instance'), 65534, 65534);
  const acquired = new InstanceLock(() => true).acquire(data, aStart);
  await expect(acquired).rejects.toThrow('belongs to another user');
});
