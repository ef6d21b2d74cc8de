import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { LongWork } from '../../services/longWork/LongWork';
import { guardClose } from '../../services/windows/closeGuard';
import { type DesktopWindow, installShell } from '../../shell';
import { createRecordingShell } from '../../shell/recording/RecordingShell';
import { registerLongWorkHandlers } from './longWorkHandlers';

let recording: ReturnType<typeof createRecordingShell>;
let main: DesktopWindow;
let own: DesktopWindow;
let longWork: LongWork;

beforeEach(() => {
  recording = createRecordingShell('/nowhere');
  installShell(recording.shell);
  const { windows } = recording.shell;
  main = windows.create({ page: 'index', width: 800, height: 600 });
  own = windows.create({ page: 'standalone', width: 800, height: 600 });
  guardClose(own, () => {});
  longWork = new LongWork({
    shell: recording.shell,
    mainWindow: { current: main, bringForward: () => true },
  });
  registerLongWorkHandlers(longWork);
});
afterAll(() => installShell());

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
  own.show();
  await channels.ask(own, 'long-work:end', 'a', { hasProblem: false });
  expect(own.isDestroyed()).toBe(false);
  own.close();
  await expect.poll(() => own.isDestroyed()).toBe(true);
  expect(times()).toBe(2);
});

it('knows that work has ended with its page', async () => {
  await recording.channels.ask(own, 'long-work:begin', 'a', 'export');
  own.destroy();
  expect(longWork.isRunning).toBe(false);
});

it('tells an ending in the window that the user has before them, if that shows notices', async () => {
  const { channels, pages } = recording;
  const ending = { severity: 'error', message: '磁盘已满' };
  const placesOf = () =>
    pages.pushed.flatMap(({ channel, windowId }) => (channel === 'long-work:ended' ? windowId : []));
  vi.spyOn(recording.shell.windows, 'getFocused').mockReturnValue(own);
  await channels.ask(own, 'long-work:tell', ending);
  expect(placesOf()).toEqual([main.id]);
  await channels.ask(own, 'long-work:follow');
  await channels.ask(main, 'long-work:tell', ending);
  // Its page knows best how.
  expect(await channels.ask(own, 'long-work:tell', ending)).toBe(false);
  expect(placesOf()).toEqual([main.id, own.id]);
});
