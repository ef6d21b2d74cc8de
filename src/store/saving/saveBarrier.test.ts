/*
 * Checks when a flush of the whole page may settle. Registered flushes run first, by priority,
 * then the tracked saves are awaited, and the round repeats if a save was tracked or an editor is
 * still pending. The registered flushes and tracked saves live in the module, so a test has to
 * clear away what it adds, or it would block the next one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { disownPendingSave, flushEditorSaves, registerEditorFlush, trackPendingSave } from './saveBarrier';
import { openPromise } from './testCore';

const registered: (() => void)[] = [];
/**
 * Takes the same arguments as the real function, but remembers the way out, so that a test that
 * fails halfway still leaves no flush behind.
 */
const register: typeof registerEditorFlush = (...args) => {
  const unregister = registerEditorFlush(...args);
  registered.push(unregister);
  return unregister;
};
afterEach(() => {
  // `splice(0)` empties the list while handing over its entries, so none is undone again after a
  // later test.
  for (const unregister of registered.splice(0)) unregister();
});

/** Whether everything counts as saved by now. */
async function isSaved(flushing: Promise<void>): Promise<boolean> {
  let isDone = false;
  flushing.then(() => {
    isDone = true;
  });
  // A timer fires only after the queued promise callbacks have run, so a flush with nothing left
  // to wait for has set `isDone` by then.
  await new Promise((resolve) => setTimeout(resolve));
  return isDone;
}

it('answers the core under both names', () => {
  expect(Reflect.get(globalThis, '__flushEditorSaves')).toBe(flushEditorSaves);
  expect(Reflect.get(globalThis, '__saveBeforeClose')).toBe(flushEditorSaves);
});

it('runs the flushes one after the other by priority, and tells them the reason', async () => {
  const order: string[] = [];
  const add = (name: string, priority?: number) =>
    register(async ({ reason }) => {
      order.push(`${name} begins`);
      await Promise.resolve();
      order.push(`${name} ends, ${reason}`);
    }, priority);
  // Added first but run last: priority 1 comes after the default 0, and equal priorities keep the
  // order in which they were added.
  add('queue', 1);
  add('first editor');
  add('second editor');
  // Unregistered at once, so its name must not turn up in `order`.
  add('gone')();

  await flushEditorSaves({ reason: 'sync' });
  expect(order).toEqual([
    'first editor begins',
    'first editor ends, sync',
    'second editor begins',
    'second editor ends, sync',
    'queue begins',
    'queue ends, sync',
  ]);
});

it('ends with the first failure', async () => {
  const later = vi.fn();
  register(() => Promise.reject(new Error('磁盘已满')));
  register(later, 1);
  await expect(flushEditorSaves()).rejects.toThrow('磁盘已满');
  expect(later).not.toHaveBeenCalled();
});

it('goes round again for an editor that was changed meanwhile', async () => {
  // Each round takes one away: 3 becomes 2, then 1, then 0, and only at 0 does `isPending` let the
  // loop end.
  let changes = 3;
  register(
    () => {
      changes -= 1;
    },
    0,
    () => changes > 0,
  );
  await flushEditorSaves();
  expect(changes).toBe(0);
});

it('waits for the newest save of an owner, also when an older one ends first', async () => {
  const older = openPromise();
  const newer = openPromise();
  trackPendingSave('editor', older.promise);
  // Replaces the older record under the same owner. When the older promise ends, it finds a record
  // that isn't its own and leaves it there.
  trackPendingSave('editor', newer.promise);
  const flushing = flushEditorSaves();
  older.resolve();
  expect(await isSaved(flushing)).toBe(false);
  newer.resolve();
  expect(await isSaved(flushing)).toBe(true);
});

it('refuses after a failed save until its owner saves again', async () => {
  trackPendingSave('editor', Promise.reject(new Error('数据库忙')));
  await expect(flushEditorSaves()).rejects.toThrow('数据库忙');
  await expect(flushEditorSaves()).rejects.toThrow('数据库忙');
  // A failed record with an owner stays in the map and fails each flush anew; this new one takes
  // its place.
  trackPendingSave('editor', Promise.resolve());
  await flushEditorSaves();
});

it('forgets the failed save of an editor that is gone', async () => {
  trackPendingSave('editor', Promise.reject(new Error('数据库忙')));
  // By now the failure is recorded, so disowning removes the record at once. A save still running
  // would only be marked as having no owner.
  await expect(flushEditorSaves()).rejects.toThrow('数据库忙');
  disownPendingSave('editor');
  await flushEditorSaves();
});

it('waits for the running save of an editor that is gone, and lets the queue judge what it left', async () => {
  const save = openPromise();
  const queue = vi.fn();
  register(queue, 1);
  trackPendingSave('editor', save.promise);
  disownPendingSave('editor');

  const flushing = flushEditorSaves();
  expect(await isSaved(flushing)).toBe(false);
  // Forgets the call of the first round, so that the one counted below must come from the round
  // after the save has ended.
  queue.mockClear();
  save.reject(new Error('数据库忙'));
  await flushing;
  expect(queue).toHaveBeenCalledOnce();
});
