/*
 * Checks how long work started by a page affects its window, what remains of it after a restart,
 * and where its ending is told. Each test gets a new folder, a recording shell, two windows and a
 * LongWork whose channels are asked as a page would ask them. Work is begun and ended under an id,
 * and belongs to the window that asked.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LongWork } from '../../services/longWork/LongWork';
import { guardClose } from '../../services/windows/closeGuard';
import { type DesktopWindow, installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { registerLongWorkHandlers } from './longWorkHandlers';

let folder: string;
let recording: ReturnType<typeof createRecordingShell>;
let main: DesktopWindow;
let own: DesktopWindow;
let longWork: LongWork;

beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-work-'));
  recording = createRecordingShell(folder);
  installShell(recording.shell);
  const { windows } = recording.shell;
  main = windows.create({ page: 'index', width: 800, height: 600 });
  own = windows.create({ page: 'standalone', width: 800, height: 600 });
  // Only this window has the close guard, so the tests about closing use it and not the main one.
  guardClose(own, () => {});
  longWork = new LongWork({
    shell: recording.shell,
    mainWindow: { current: main, bringForward: () => true },
  });
  registerLongWorkHandlers(longWork);
});
afterEach(() => rmSync(folder, { recursive: true }));
afterAll(() => installShell());

/**
 * Counts the saves that closing asks of the page. It returns a function because a plain number
 * would be fixed at 0.
 */
const savedTimes = () => {
  let times = 0;
  recording.pages.globals.set('__flushEditorSaves', () => void times++);
  return () => times;
};

it('puts a window away that is closed during its work, and closes it at the end', async () => {
  const { channels } = recording;
  await channels.ask(own, 'long-work:begin', 'a', 'export');
  own.show();
  own.close();
  // Closing takes several steps, so the state is polled. The window is hidden but must live on,
  // since its page is still doing the work.
  await expect.poll(() => own.isVisible()).toBe(false);
  expect(own.isDestroyed()).toBe(false);
  await channels.ask(own, 'long-work:end', 'a', { hasProblem: false });
  await expect.poll(() => own.isDestroyed()).toBe(true);
  expect(longWork.isRunning).toBe(false);
});

it('leaves a window that was asked for again, and saves it anew when it is closed', async () => {
  const { channels } = recording;
  const times = savedTimes();
  await channels.ask(own, 'long-work:begin', 'a', 'export');
  own.show();
  own.close();
  await expect.poll(() => own.isVisible()).toBe(false);
  // Showing the window again takes back the earlier close, so the end of the work leaves it open.
  own.show();
  await channels.ask(own, 'long-work:end', 'a', { hasProblem: false });
  expect(own.isDestroyed()).toBe(false);
  own.close();
  await expect.poll(() => own.isDestroyed()).toBe(true);
  // One save belongs to the first close and one to the second. Text typed in between would be lost
  // without the latter.
  expect(times()).toBe(2);
});

it('knows that work has ended with its page', async () => {
  await recording.channels.ask(own, 'long-work:begin', 'a', 'export');
  own.destroy();
  expect(longWork.isRunning).toBe(false);
});

it('takes a page that has yet to load whole for no new one', async () => {
  const { shell, desktop, channels } = recording;
  // Opening does nothing here, so the test itself decides when the page counts as loaded.
  desktop.openWindow = async () => {};
  const window = shell.windows.create({ page: 'standalone', width: 800, height: 600 });
  await channels.ask(window, 'long-work:begin', 'a', 'fileImport');
  const load = () => shell.hear('pageLoaded', { id: window.id });
  // The first load completes the page that began the work, so the work stays. The second means
  // that a new page has replaced it, which ends the work.
  load();
  await window.loaded;
  expect(longWork.isRunning).toBe(true);
  load();
  expect(longWork.isRunning).toBe(false);
});

it('names after the next start what was cut off, once, and nothing that has ended', async () => {
  const { channels, shell } = recording;
  await channels.ask(own, 'long-work:begin', 'a', 'backup');
  await channels.ask(own, 'long-work:begin', 'b', 'export');
  await channels.ask(own, 'long-work:end', 'b', { hasProblem: false });
  // Work a is still open when its window goes, while b has ended, so only a's kind may be named
  // later.
  own.destroy();

  // A new shell on the same folder plays the next start, as only what was written there carries
  // over.
  const next = createRecordingShell(folder);
  installShell(next.shell);
  const window = next.shell.windows.create({ page: 'index', width: 800, height: 600 });
  registerLongWorkHandlers(
    new LongWork({ shell, mainWindow: { current: window, bringForward: () => true } }),
  );
  const follow = () => next.channels.ask(window, 'long-work:follow');
  // The first request uses the record up: the second gets an empty list, and no file stays in the
  // folder.
  expect(await follow()).toMatchObject({ unfinished: ['backup'] });
  expect(await follow()).toMatchObject({ unfinished: [] });
  expect(readdirSync(folder)).toEqual([]);
});

it('tells an ending in the window that the user has before them, if that shows notices', async () => {
  const { channels, pages } = recording;
  const ending = { severity: 'error', message: '磁盘已满' };
  const placesOf = () =>
    pages.pushed.flatMap(({ channel, windowId }) => (channel === 'long-work:ended' ? windowId : []));
  // This window has the focus but hasn't asked to follow yet, so the first ending goes to the main
  // window instead.
  vi.spyOn(recording.shell.windows, 'getFocused').mockReturnValue(own);
  await channels.ask(own, 'long-work:tell', ending);
  expect(placesOf()).toEqual([main.id]);
  await channels.ask(own, 'long-work:follow');
  await channels.ask(main, 'long-work:tell', ending);
  // Its page knows best how.
  expect(await channels.ask(own, 'long-work:tell', ending)).toBe(false);
  expect(placesOf()).toEqual([main.id, own.id]);
});
