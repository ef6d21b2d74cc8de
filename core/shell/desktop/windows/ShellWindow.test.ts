/*
 * Drives windows through a recording shell: wishes go in by the window's methods, reports of the
 * desktop come in by `shell.hear`, and `desktop.calls` shows which commands were sent. Some tests
 * let the recorded desktop answer by itself and poll for the result, others write the reports by
 * hand to fix their order. The last large group takes a second display away and brings it back.
 */
import { describe, expect, it, vi } from 'vitest';
import { createRecordingShell, type RecordingShell } from '../../recording/RecordingShell';
import { ONE_DISPLAY } from '../../recording/RecordingThread';
import { ALL_ABILITIES } from '../../thread/abilities';
import type { Display, WindowOptions } from '../../types';

const OPTIONS: WindowOptions = { page: 'standalone', width: 400, height: 300, x: 10, y: 20 };
/**
 * The part of a report that the tests share; each adds the bounds and whether the window is on
 * top.
 */
const OPEN = { isVisible: true, isFocused: false, isMinimized: false, isMaximized: false };
/**
 * Begins at x 1920, so a window at x 1900 with a width of 400 reaches across the border between
 * the displays.
 */
const SECOND = { x: 1920, y: 0, width: 1920, height: 1080 };

/**
 * Listens only after loading, so events from before that are not in the list.
 */
async function open(options: Partial<WindowOptions> = {}) {
  const recording = createRecordingShell('/nowhere');
  const window = recording.shell.windows.create({ ...OPTIONS, ...options });
  await window.loaded;
  const events: string[] = [];
  for (const event of ['show', 'hide', 'move', 'resize', 'maximize', 'unmaximize', 'closed'] as const) {
    window.on(event, () => events.push(event));
  }
  return { ...recording, window, events };
}

it('answers at once what was wished, and tells it when it has happened', async () => {
  const { window, events } = await open({ show: false });
  window.setBounds({ x: 50, width: 500 });
  expect(window.getBounds()).toEqual({ x: 50, y: 20, width: 500, height: 300 });
  // The bounds are already answered as wished, but the events wait for the desktop's report.
  expect(events).toEqual([]);
  await expect.poll(() => events).toEqual(['resize', 'move']);
});

it('remembers its normal bounds while it is maximised', async () => {
  const { window, desktop, events } = await open();
  window.maximize();
  await expect.poll(() => events).toContain('maximize');
  // Goes past the window to the desktop, as when the system itself gives a maximised window its
  // size. The size follows, the normal bounds must not.
  await desktop.setWindowBounds(window.id, { x: 0, y: 0, width: 1920, height: 1040 });
  expect(window.getSize()).toEqual([1920, 1040]);
  expect(window.getNormalBounds()).toEqual({ x: 10, y: 20, width: 400, height: 300 });
});

it('comes back to the bounds that were wished, also when a report from before comes late', async () => {
  const { shell, window } = await open();
  const report = { ...OPEN, bounds: window.getBounds(), isAlwaysOnTop: false };
  const wished = { x: 50, y: 60, width: 500, height: 400 };
  window.setBounds(wished);
  window.maximize();
  // This report still has the old bounds and is not maximised, so for a moment the normal bounds
  // fall back to 10, 20.
  shell.hear('windowState', { id: window.id, state: report });
  const full = { x: 0, y: 0, width: 1920, height: 1040 };
  // The maximised report arrives while the wish is still fresh, and so brings the wished bounds
  // back.
  shell.hear('windowState', { id: window.id, state: { ...report, bounds: full, isMaximized: true } });
  expect(window.getNormalBounds()).toEqual(wished);
});

it('stays open when a listener refuses, and closes without a question when destroyed', async () => {
  const { shell, window, events } = await open();
  window.on('close', (event) => event.preventDefault());
  window.close();
  // A request from the desktop must ask the same listener as `close()` does.
  shell.hear('closeRequested', { id: window.id });
  expect(window.isDestroyed()).toBe(false);

  window.destroy();
  // The second call must not emit 'closed' again.
  window.destroy();
  expect(window.isDestroyed()).toBe(true);
  expect(events.filter((event) => event === 'closed')).toHaveLength(1);
  expect(shell.windows.getAll()).toEqual([]);
});

it('tells that it is on top no more, but not that it could never be', () => {
  const { shell } = createRecordingShell('/nowhere');
  const window = shell.windows.create({ ...OPTIONS, alwaysOnTop: true });
  const told: boolean[] = [];
  window.on('always-on-top-changed', (isOnTop) => told.push(isOnTop));
  // The first report contradicts the wish without an event, since it only shows what the system
  // made of it. The two changes after it are told, which leaves true and false.
  for (const isAlwaysOnTop of [false, true, false]) {
    const report = { ...OPEN, bounds: window.getBounds(), isAlwaysOnTop };
    shell.hear('windowState', { id: window.id, state: report });
    expect(window.isAlwaysOnTop()).toBe(isAlwaysOnTop);
  }
  expect(told).toEqual([true, false]);
});

it('has loaded once it is known what the system can do with it', async () => {
  const { shell, desktop } = createRecordingShell('/nowhere');
  // Reports the page before the abilities. If `loaded` settled with the page already, the wish
  // below would be answered with 'done'.
  desktop.openWindow = async ({ id }) => {
    shell.hear('pageLoaded', { id });
    await new Promise(setImmediate);
    shell.hear('windowAbilities', { id, abilities: { ...ALL_ABILITIES, alwaysOnTop: false } });
  };
  const window = shell.windows.create(OPTIONS);
  await window.loaded;
  expect([window.setAlwaysOnTop(true), window.isAlwaysOnTop()]).toEqual(['unsupported', false]);
});

it('comes back as it was after what showed it died', async () => {
  const { shell, window, desktop } = await open();
  await expect.poll(() => window.isVisible()).toBe(true);
  window.setBounds({ x: 300, y: 200 });
  window.setAlwaysOnTop(true);
  // The last wish has to reach the desktop before the calls are counted, or it would be mixed with
  // those of the reopening.
  await expect.poll(() => desktop.calls.at(-1)?.[0]).toBe('changeWindowLook');
  const told = desktop.calls.length;

  shell.windows.reopenAll();
  await expect.poll(() => desktop.calls.slice(told).map(([command]) => command)).toContain('showWindow');
  // The first command after the reopening already carries the changed place and look, not those
  // from the options.
  expect(desktop.calls[told]).toEqual([
    'openWindow',
    expect.objectContaining({
      position: expect.objectContaining({ x: 300, y: 200 }),
      look: expect.objectContaining({ isAlwaysOnTop: true }),
    }),
  ]);
});

it('fails to load when it is closed before', async () => {
  const { shell } = createRecordingShell('/nowhere');
  const window = shell.windows.create(OPTIONS);
  // Still in the same turn as the creation, so opening has not got past its first wait.
  window.destroy();
  await expect(window.loaded).rejects.toThrow('closed before');
});

it('is held to the displays, when it opens and when it is changed', async () => {
  const { shell, window } = await open({ width: 1e308 });
  const { width, height } = shell.screen.getPrimaryDisplay().bounds;
  expect(window.getSize()).toEqual([width, 300]);
  // The place is held to the display's right edge, a value that is not a number is left out so
  // that y stays 20, and a negative width becomes 1.
  window.setBounds({ x: 1e308, y: Number.NaN, width: -5, height: 1e308 });
  expect(window.getBounds()).toEqual({ x: width, y: 20, width: 1, height });
});

it('leaves room for the panels where the system places it', async () => {
  // Without a position the height is cut to the work area, not to the whole display.
  const { window } = await open({ x: undefined, y: undefined, height: 5000 });
  expect(window.getSize()).toEqual([400, ONE_DISPLAY.workArea.height]);
});

it('never covers a display like a full screen', async () => {
  const { window } = await open({ x: 0, y: 0, width: 5000, height: 5000 });
  // An edge of 24 stays free on each side: 24 + 1872 + 24 is 1920, and 24 + 1032 + 24 is 1080.
  expect(window.getBounds()).toEqual({ x: 24, y: 24, width: 1872, height: 1032 });
});

it('can become small enough for the display', async () => {
  // A minimum height of 5000 could never fit, so it is lowered to the work area; the width of 800
  // fits and stays.
  const { desktop } = await open({ minWidth: 800, minHeight: 5000 });
  const limits = { minWidth: 800, minHeight: ONE_DISPLAY.workArea.height };
  expect(desktop.calls[0]).toMatchObject(['openWindow', { limits }]);
});

describe('when its display has gone', () => {
  const second: Display = { ...ONE_DISPLAY, id: 'second', bounds: SECOND, workArea: SECOND };

  // Announces the second display first, so that there is one to lose. With `isBackSoon` it returns
  // after 1000 ms, and the remaining 2000 ms show that nothing moves the window later.
  async function unplug(shell: RecordingShell['shell'], isBackSoon = false): Promise<void> {
    vi.useFakeTimers();
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY] });
    await vi.advanceTimersByTimeAsync(1000);
    if (isBackSoon) shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    await vi.advanceTimersByTimeAsync(2000);
    vi.useRealTimers();
  }

  // The first window goes to 1520 and 740, so that it ends at 1920 and 1040. The second ends at
  // 1900 and was never on the lost display. The third had its left 200 out of view before, so it
  // loses nothing.
  it.each([
    ['comes back as a whole', { x: 1900, y: 1000 }, { x: 1520, y: 740 }],
    ['stays where it is in view', { x: 1500, y: 100 }, { x: 1500, y: 100 }],
    ['stays as far outside of another one as it was', { x: -200, y: 900 }, { x: -200, y: 900 }],
  ])('%s', async (_what, place, after) => {
    const { shell, window } = await open(place);
    await unplug(shell);
    expect(window.getBounds()).toEqual({ ...after, width: 400, height: 300 });
  });

  it('stays when the display comes back soon', async () => {
    const { shell, window } = await open({ x: 1900 });
    await unplug(shell, true);
    expect(window.getBounds().x).toBe(1900);
  });

  // The empty wish leaves the window where it was brought, so it may return to 1900. At 700 it is
  // no longer in that place, which counts as moved by the user.
  it.each([
    ['goes back with the display', {}, 1900],
    ['stays where the user has put it meanwhile', { x: 700 }, 700],
  ])('%s', async (_what, moved, x) => {
    const { shell, window } = await open({ x: 1900 });
    await unplug(shell);
    window.setBounds(moved);
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    expect(window.getBounds().x).toBe(x);
  });

  it('goes back also where the window manager had moved it before the news came', async () => {
    const { shell, window } = await open({ x: 1900 });
    const state = { ...OPEN, bounds: window.getBounds(), isAlwaysOnTop: false };
    shell.hear('windowState', { id: window.id, state });
    const moved = { ...state, bounds: { ...state.bounds, x: 1890 } };
    // Plays the window manager that moves the window just before the news. The place from before
    // this move, 1900, has to be remembered, not 1890.
    shell.hear('windowState', { id: window.id, state: moved });
    await unplug(shell);
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    expect(window.getBounds().x).toBe(1900);
  });

  it('goes back with the display also where it is maximised', async () => {
    const { shell, window, desktop, events } = await open({ x: 1900 });
    // Reports the window as maximised over the given display's work area, as a window manager
    // would.
    const fill = ({ workArea }: Display) => {
      const state = { ...OPEN, bounds: workArea, isMaximized: true, isAlwaysOnTop: false };
      shell.hear('windowState', { id: window.id, state });
    };
    window.maximize();
    await expect.poll(() => events).toContain('maximize');
    fill(second);
    vi.useFakeTimers();
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY] });
    // The system has moved the maximised window to the display that is left, while its normal
    // bounds still lie on the lost one.
    fill(ONE_DISPLAY);
    await vi.advanceTimersByTimeAsync(3000);
    vi.useRealTimers();
    // Counted here, so that only the commands of the way back are compared, in their exact order.
    const told = desktop.calls.length;
    shell.hear('displaysChanged', { displays: [ONE_DISPLAY, second] });
    await expect
      .poll(() => desktop.calls.slice(told))
      .toEqual([
        ['unmaximizeWindow', window.id],
        ['setWindowBounds', window.id, expect.objectContaining({ x: 1900 })],
        ['maximizeWindow', window.id],
      ]);
  });

  it('comes back later where it is maximised', async () => {
    const { shell, window, desktop } = await open({ x: 1900 });
    window.maximize();
    await expect.poll(() => desktop.calls.at(-1)?.[0]).toBe('maximizeWindow');
    await unplug(shell);
    // A maximised window is not moved at once; 1520 follows only when it is maximised no more.
    expect(window.getBounds().x).toBe(1900);
    window.unmaximize();
    await expect.poll(() => window.getBounds().x).toBe(1520);
  });
});

it('hands a refused address to the browser of the system, but never one of the program', async () => {
  const { shell, window, opened } = await open();
  // The first address is the program's own and must not reach the browser, the second must.
  for (const url of ['http://zezar.localhost/w/key#x', 'https://example.org/']) {
    shell.hear('windowRefused', { id: window.id, url });
  }
  expect(opened).toEqual(['https://example.org/']);
});
