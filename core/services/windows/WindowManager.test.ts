/*
 * Runs the window manager against a recording shell, which notes the commands for the desktop and
 * lets a test play the part of the pages and the system. Each test gets a new shell, empty
 * settings and a new manager. Tests steer the outcome by replacing `openWindow`, by setting the
 * globals a page would offer, or by sending events through `hear`. As windows report back
 * asynchronously, many checks poll or sleep briefly before they look.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { SettingValues } from '../../../common/types/system/setting';
import type { DesktopWindow } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { WindowManager } from './WindowManager';

let recording: RecordingShell;
let settings: SettingValues;
let manager: WindowManager;

beforeEach(() => {
  recording = createRecordingShell('/nowhere');
  settings = {};
  // The clock stands at 1000, which makes ids predictable: a window for note 7 is `note-7-1000`.
  manager = new WindowManager(
    {
      // Both getters read the variable when they are called, so a test can assign new `settings`
      // after the manager exists.
      getSetting: async (key) => ({ success: true, data: settings[key] }),
      getAllSettings: async () => ({ success: true, data: settings }),
    },
    { shell: recording.shell, now: () => 1000 },
  );
});

// Here and not at the end of the test, so that real timers come back even when an expectation
// fails.
afterEach(() => vi.useRealTimers());

function find(id: string): DesktopWindow {
  const window = manager.getWindow(id);
  if (!window) throw new Error(`There is no window ${id}`);
  return window;
}

/** How the windows were opened, in order. */
const openings = () =>
  recording.desktop.calls.flatMap(([command, spec]) =>
    command === 'openWindow' ? [spec as { address: string; size: object; position?: object }] : [],
  );
const lastQuery = () => Object.fromEntries(new URL(openings().at(-1)?.address ?? '').searchParams);
/**
 * Has to be called before the window is opened, as it replaces the command itself.
 */
const failToLoad = () => {
  recording.desktop.openWindow = async () => {
    throw new Error('no page');
  };
};

describe('a note window', () => {
  it('opens where the note was dropped, and small when the user prefers that', async () => {
    settings = { defaultMinibarMode: true };
    // The point is near the right edge. A window 300 wide that is kept on the screen starts at
    // 1620, as 1620 + 300 = 1920.
    await manager.createNoteWindow(7, { x: 1919, y: 5 });
    expect(openings()[0]).toMatchObject({
      size: { width: 300, height: 280 },
      position: { x: 1620, y: 0 },
    });
    expect(lastQuery()).toEqual({ type: 'note', noteId: '7', minibarMode: 'true' });

    // One coordinate is not enough: without `y` the point is dropped and no position is passed on.
    await manager.createNoteWindow(7, { x: 5 });
    expect(openings()[1]?.position).toBeUndefined();
  });

  it('counts until the last one of the note has closed', async () => {
    const main = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
    manager.mainWindow = main;
    // Both start at the same fixed time for the same note, and still need different ids.
    const [first, second] = await Promise.all([manager.createNoteWindow(7), manager.createNoteWindow(7)]);
    expect(first.windowId).not.toBe(second.windowId);

    find(second.windowId).destroy();
    expect(manager.isNoteOpenInWindow(7)).toBe(true);
    find(first.windowId).destroy();
    expect(manager.isNoteOpenInWindow(7)).toBe(false);
    // Three notices for two windows: closing the second one sends none, because the first still
    // shows the note.
    expect(recording.pages.pushed).toEqual([
      { windowId: main.id, channel: 'window:created', payload: { noteId: 7, ...first } },
      { windowId: main.id, channel: 'window:created', payload: { noteId: 7, ...second } },
      { windowId: main.id, channel: 'window:closed', payload: { noteId: 7, ...first } },
    ]);
  });

  it('takes the keyboard only once the word is finished that an input method makes in another', async () => {
    const main = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
    await expect.poll(() => main.isFocused()).toBe(true);
    let endWord = () => {};
    // Stands for a word in progress. The promise stays open until `endWord` is called, and
    // `endWord` does nothing before the page function has run, hence the poll for its first call.
    const finish = vi.fn(() => new Promise<void>((resolve) => (endWord = resolve)));
    recording.pages.globals.set('__finishEarlyWord', finish);
    const { windowId } = await manager.createNoteWindow(7);
    await expect.poll(() => finish.mock.calls.length).toBe(1);
    // Leaves time in which the window could wrongly appear; without it the next check would pass
    // too easily.
    await sleep(20);
    expect(find(windowId).isVisible()).toBe(false);
    endWord();
    await expect.poll(() => find(windowId).isFocused()).toBe(true);
  });

  it('saves once for several wishes to close, and tries again after a failure', async () => {
    const { windowId } = await manager.createNoteWindow(7);
    const window = find(windowId);
    const flush = vi.fn(async () => ({ success: false, error: '磁盘已满' }));
    recording.pages.globals.set('__flushEditorSaves', flush);
    window.close();
    // The second wish arrives while the first save is under way and joins it, so one flush and one
    // message are expected.
    window.close();
    await expect
      .poll(() => recording.dialogs.errors)
      .toEqual([{ title: '尚未关闭笔记', content: '磁盘已满' }]);
    expect(flush).toHaveBeenCalledTimes(1);
    expect(window.isDestroyed()).toBe(false);

    // A failure must not leave the guard stuck: the next `close` asks the page again, and `true`
    // lets the window go.
    recording.pages.globals.set('__flushEditorSaves', () => true);
    window.close();
    await expect.poll(() => window.isDestroyed()).toBe(true);
  });

  it('is shown in the end even when its page hangs', async () => {
    // Must come before the window is created, or its time limit would run on the real clock.
    vi.useFakeTimers();
    // Reports the page as loaded, which is enough for `createNoteWindow` to resolve, but sends
    // nothing that would make the window ready to show.
    recording.desktop.openWindow = async ({ id }) => recording.shell.hear('pageLoaded', { id });
    const { windowId } = await manager.createNoteWindow(7);
    expect(find(windowId).isVisible()).toBe(false);
    vi.advanceTimersByTime(10_000);
    expect(find(windowId).isVisible()).toBe(true);
  });
});

describe('a window whose page cannot be loaded', () => {
  it('goes, when it shows a note, a widget or a file', async () => {
    failToLoad();
    await expect(manager.createNoteWindow(7)).rejects.toThrow('no page');
    await expect(manager.createWidgetWindow('w1')).rejects.toThrow('no page');
    await expect(manager.createExternalFileWindow('/a.md')).rejects.toThrow('no page');
    expect(recording.shell.windows.getAll()).toEqual([]);
    // Sizes can't be negative, so a sum of 0 means that both maps are empty.
    expect(manager.windows.size + manager.widgetWindows.size).toBe(0);
    expect(manager.isNoteOpenInWindow(7)).toBe(false);
  });

  it('stays, when it shows the todos, so that the user sees it', async () => {
    failToLoad();
    await expect(manager.createTodoWindow({})).rejects.toThrow('no page');
    // The call rejects, yet the window is there and visible, because a failed load shows it.
    expect(manager.getAllWindows().map((window) => window.isVisible())).toEqual([true]);
  });

  it('is no failure when the user closed it meanwhile', async () => {
    // Resolves without any word from the page, so `opening` stays pending until the window is
    // destroyed.
    recording.desktop.openWindow = async () => {};
    const opening = manager.createNoteWindow(7);
    await expect.poll(() => manager.windows.size).toBe(1);
    manager.getAllWindows()[0]?.destroy();
    await expect(opening).resolves.toEqual({ windowId: 'note-7-1000' });
    expect(manager.isNoteOpenInWindow(7)).toBe(false);
  });
});

describe('what a page is handed at its start', () => {
  it('is handed over once, and again to a fresh page after a crash', async () => {
    const { windowId } = await manager.createTodoWindow({ filter: 'today' });
    const window = find(windowId);
    // The second answer still succeeds but carries no data: the first call used it up.
    const answers = [manager.takeStartData(window), manager.takeStartData(window)];
    expect(answers).toEqual([{ success: true, data: { filter: 'today' } }, { success: true }]);

    recording.shell.hear('pageCrashed', { id: window.id });
    // Waits for the reload, as only the fresh page may take the data again.
    await expect.poll(() => recording.desktop.calls.at(-1)).toEqual(['reloadPage', window.id]);
    expect(manager.takeStartData(window)).toEqual(answers[0]);

    recording.shell.windows.reopenAll();
    expect(manager.takeStartData(window)).toEqual(answers[0]);
  });

  it('does not exist for the main window', () => {
    // Created through the shell and not by the manager, so no start data was ever kept for it.
    const main = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
    expect(manager.takeStartData(main)).toEqual({ success: false, error: 'no pending data' });
  });
});

describe('one window for each widget and each file', () => {
  it('comes forward at a second request, even while it still loads', async () => {
    // The calls run in order up to their first wait. The first has entered its window by then, so
    // the second gets `reused`.
    const answers = await Promise.all([manager.createWidgetWindow('w1'), manager.createWidgetWindow('w1')]);
    expect(answers).toEqual([{ windowId: 'widget-w1-1000' }, { reused: true }]);

    await manager.createExternalFileWindow('/a.md');
    const file = find('external-file-1000-0');
    file.minimize();
    expect(await manager.createExternalFileWindow('/a.md')).toEqual({ reused: true });
    expect([file.isMinimized(), file.isVisible()]).toEqual([false, true]);
  });

  it('is opened anew once it has closed', async () => {
    await manager.createWidgetWindow('w1');
    find('widget-w1-1000').destroy();
    expect(manager.widgetWindows.size).toBe(0);
    // The same id as before is free again, since the clock hasn't moved and the old window is
    // gone.
    expect(await manager.createWidgetWindow('w1')).toEqual({ windowId: 'widget-w1-1000' });
  });

  it.each([
    ['缺少实例 id', () => manager.createWidgetWindow('')],
    ['缺少文件路径', () => manager.createExternalFileWindow('')],
  ])('needs to know which: %s', async (message, open) => {
    // `open` is a function because the table is built before `beforeEach` has made a manager.
    await expect(open()).rejects.toThrow(message);
  });

  it('lets a card appear without taking the focus', async () => {
    const main = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
    await expect.poll(() => main.isFocused()).toBe(true);
    await manager.createWidgetWindow('w1', { inactive: true, desktop: true });
    await sleep(0);
    expect([find('widget-w1-1000').isVisible(), main.isFocused()]).toEqual([true, true]);
  });

  it.each([
    ['a file', () => manager.createExternalFileWindow('/a.md')],
    ['todos', () => manager.createTodoWindow()],
  ])('keeps the window of %s whose page has not saved', async (_what, open) => {
    await open();
    const [window] = manager.getAllWindows();
    recording.pages.globals.set('__flushEditorSaves', () => false);
    window?.close();
    // The answer of the page comes asynchronously, so a window that was wrongly let go would be
    // gone only after this.
    await sleep(0);
    expect(window?.isDestroyed()).toBe(false);
  });
});

describe('closing by id', () => {
  it('saves first and keeps what could not be saved', async () => {
    await manager.createWidgetWindow('w1');
    recording.pages.globals.set('__flushEditorSaves', () => false);
    await expect(manager.closeWindow('widget-w1-1000')).rejects.toThrow('保存失败，窗口已保留');
    // With no save function on the page there is nothing to wait for, and the window closes. The
    // next call finds no such id and answers `false`.
    recording.pages.globals.clear();
    expect(await manager.closeWindow('widget-w1-1000')).toBe(true);
    expect(await manager.closeWindow('widget-w1-1000')).toBe(false);
  });
});

describe('keeping windows out of screenshots', () => {
  it('reaches every open window of the program, and each new one', async () => {
    const told: (readonly [id: number, isProtected: boolean])[] = [];
    const { windows } = recording.shell;
    // Registered before any window exists. The spy is placed before the protection is applied, so
    // the first call for each window is recorded too.
    windows.on('created', (window) => {
      vi.spyOn(window, 'setContentProtection').mockImplementation((isProtected) => {
        told.push([window.id, isProtected]);
        return 'done';
      });
      manager.applyContentProtection(window);
    });
    settings = { hiddenMode: true };
    await manager.initializeContentProtection();
    windows.create({ page: 'index', width: 800, height: 600 });
    await manager.createWidgetWindow('w1');
    // Goes through all windows of the shell, which includes the first one, though the manager did
    // not open it.
    manager.setContentProtection(false);
    expect(told).toEqual([
      [1, true],
      [2, true],
      [1, false],
      [2, false],
    ]);
  });
});
