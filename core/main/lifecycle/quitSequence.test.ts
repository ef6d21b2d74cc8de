/*
 * Runs the quit sequence together with a real LongWork on a recording shell, and checks what is
 * saved, stopped, destroyed and closed, and in which order. Each test gets fresh objects from
 * prepare(), whose `done` list collects the steps as they happen. The page global
 * `__flushEditorSaves` decides how a save turns out. Quitting is asynchronous, so the tests poll
 * for a sign of progress before they check the rest.
 */
import { once } from 'node:events';
import { expect, it, vi } from 'vitest';
import { goesOnEditing } from '../../../common/goesOnEditing';
import { LongWork } from '../../services/longWork/LongWork';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { installQuitSequence } from './quitSequence';

function prepare(finishUnseen = async (_awaited: AbortSignal) => {}) {
  const recording = createRecordingShell('/nowhere');
  const done: string[] = [];
  const { windows } = recording.shell;
  // push returns the new length, so this notes the call and answers true.
  const mainWindow = { current: undefined, bringForward: () => done.push('asked') > 0 };
  const longWork = new LongWork({ shell: { windows }, mainWindow, patienceMs: 0 });
  installQuitSequence(recording.shell, {
    markQuitting: () => {},
    cancelQuitting: () => done.push('cancelled'),
    stopServices: [
      () => {
        // Fails on purpose. That 'services' and 'database' still follow shows that one broken step
        // does not hold up the next.
        throw new Error('a server that cannot stop');
      },
      async () => void done.push('services'),
    ],
    longWork,
    finishUnseen,
    closeDatabase: () => done.push('database'),
  });
  // Saving goes through the open windows, so without this one no flush would ever be called.
  recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
  return { ...recording, longWork, done };
}

it('saves, tears down once and quits, however often it is asked', async () => {
  const { program, pages, shell, done } = prepare();
  const flush = vi.fn();
  pages.globals.set('__flushEditorSaves', flush);
  program.quit();
  // This request comes while the first is still saving and is swallowed, which is why there is one
  // flush and one teardown.
  program.quit();
  await expect.poll(() => program.quits).toBe(1);
  expect(flush).toHaveBeenCalledTimes(1);
  expect(done).toEqual(['services', 'database']);
  expect(shell.windows.getAll()).toEqual([]);
});

it('says nothing when the user wants to go on in a dialog', async () => {
  const { program, pages, dialogs, done } = prepare();
  pages.globals.set('__flushEditorSaves', () => {
    throw goesOnEditing();
  });
  program.quit();
  await expect.poll(() => done).toEqual(['cancelled']);
  // The mark is taken back as after any failed save, but this error is the user's own choice and
  // gets no message.
  expect(dialogs.errors).toEqual([]);
});

it('keeps everything when a page could not save, and tries anew at the next request', async () => {
  const { program, pages, shell, dialogs, done } = prepare();
  // The page does not throw here: an answer without success must count as a failure too, and its
  // text ends up in the dialog.
  pages.globals.set('__flushEditorSaves', () => ({ success: false, error: '磁盘已满' }));
  program.quit();
  await expect.poll(() => dialogs.errors).toHaveLength(1);
  expect(dialogs.errors[0]).toEqual({ title: '尚未退出 Zezar', content: '保存没有完成，请重试。\n磁盘已满' });
  expect(program.isQuiting).toBe(false);
  expect(shell.windows.getAll()).toHaveLength(1);
  expect(done).toEqual(['cancelled']);

  // The failed attempt has to leave the sequence ready for another. Otherwise this request would
  // be swallowed as a repeated one.
  pages.globals.set('__flushEditorSaves', () => true);
  program.quit();
  await expect.poll(() => program.quits).toBe(1);
});

it('goes on without windows until somebody waits for its end', async () => {
  const seen: unknown[] = [];
  const { program, shell, done } = prepare(async (awaited) => {
    // Taken at the moment the unseen work begins: the windows are gone and the services stopped,
    // but the database is not closed yet. `done` is copied because it goes on growing.
    seen.push(shell.windows.getAll(), awaited.aborted, [...done]);
    await once(awaited, 'abort');
  });
  program.quit();
  await expect.poll(() => seen).toEqual([[], false, ['services']]);
  expect(program.quits).toBe(0);
  program.emit('end-awaited');
  await expect.poll(() => program.quits).toBe(1);
});

it('waits for long work as the program that it was, and saves what was typed meanwhile', async () => {
  const { program, pages, longWork, done } = prepare();
  const flush = vi.fn();
  pages.globals.set('__flushEditorSaves', flush);
  const end = longWork.begin('backup');
  program.quit();
  // 'cancelled' comes from the wait, which takes the quit mark back before it begins, and 'asked'
  // from bringing the main window forward.
  await expect.poll(() => done).toEqual(['cancelled', 'asked']);
  expect(program.isQuiting).toBe(false);
  program.quit();
  // No poll is needed: while work is awaited, the handler reminds the user before it reaches any
  // await.
  expect(done).toEqual(['cancelled', 'asked', 'asked']);
  end();
  await expect.poll(() => program.quits).toBe(1);
  // Once before the wait and once after it, for what was typed in between.
  expect(flush).toHaveBeenCalledTimes(2);
});

it.each(['before', 'during'])(
  'cuts the work off %s the question once the system waits for the end',
  async (from) => {
    const { program, longWork } = prepare();
    // The work is never ended here, so only the signal can let the program quit. It is aborted
    // either before the wait begins or in the middle of it.
    longWork.begin('vaultImport');
    if (from === 'during') {
      program.quit();
      await expect.poll(() => longWork.state.isHoldingQuit).toBe(true);
    }
    program.emit('end-awaited');
    program.quit();
    await expect.poll(() => program.quits).toBe(1);
  },
);

// The number is how many quits must go through: 0 when the program goes on, 1 when it ends.
it.each<
  readonly [string, (work: { longWork: LongWork; end: ReturnType<LongWork['begin']> }) => void, number]
>([
  ['goes on when the user wants that', ({ longWork }) => longWork.decideQuit(false), 0],
  ['goes on when there is a problem to read of', ({ end }) => end({ hasProblem: true }), 0],
  ['cuts the work off when the user wants that', ({ longWork }) => longWork.decideQuit(true), 1],
])('%s', async (_name, decide, quits) => {
  const { program, longWork, done } = prepare();
  const end = longWork.begin('vaultImport');
  program.quit();
  await expect.poll(() => longWork.state.isHoldingQuit).toBe(true);
  decide({ longWork, end });
  // Where no quit is expected there is no count to wait for, so the last step must become
  // 'cancelled' instead.
  await expect.poll(() => (quits ? program.quits : done.at(-1))).toBe(quits || 'cancelled');
  expect(longWork.state.isHoldingQuit).toBe(false);
  expect(program.isQuiting).toBe(quits === 1);
});
