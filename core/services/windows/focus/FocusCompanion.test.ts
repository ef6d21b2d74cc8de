/*
 * Runs the focus companion against a recording shell and fake timers, so that focus changes, drags
 * and pointer positions can be played through to the millisecond. Before each test a session is
 * started for an owner window, and the companion is fetched from the registry. The first group
 * covers visibility, messages and the end of a session; the second covers docking, where the waits
 * are sums of the delays in EdgeDocking and FocusCompanion. Changing those delays therefore means
 * changing the waits here.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { FocusSession } from '../../../../common/types/todos/focusSession';
import type { DesktopWindow } from '../../../shell';
import { createRecordingShell, type RecordingShell } from '../../../shell/recording/RecordingShell';
import { ONE_DISPLAY } from '../../../shell/recording/RecordingThread';
import { WindowRegistry } from '../WindowRegistry';
import { FocusCompanion } from './FocusCompanion';

const session: FocusSession = {
  todoId: 1,
  title: '写周报',
  startedAt: 0,
  elapsedSeconds: 0,
  syncedAt: 0,
  baseFocusSeconds: 0,
  isFocusing: true,
  isPaused: false,
  dueLabel: '',
  priorityLabel: '',
  priorityColor: '',
  tags: [],
};

let recording: RecordingShell;
let focus: FocusCompanion;
let owner: DesktopWindow;
let companion: DesktopWindow;

beforeEach(async () => {
  vi.useFakeTimers();
  recording = createRecordingShell('/nowhere');
  const registry = new WindowRegistry(recording.shell, Date.now);
  focus = new FocusCompanion(registry, recording.shell);
  owner = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
  await vi.advanceTimersByTimeAsync(0);
  await focus.start(session, owner);
  // FocusCompanion does not hand out its window, so the tests take it from the registry under its
  // fixed id.
  const opened = registry.windows.get('focus-session');
  if (!opened) throw new Error('No companion');
  companion = opened;
});
afterEach(() => vi.useRealTimers());

/**
 * The async variant also lets promises settle between timers. The pointer watch needs that, as it
 * awaits the pointer before it sets its next timer.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const pushed = (channel: string) => recording.pages.pushed.filter((push) => push.channel === channel);

/** The program is in the background. */
async function leaveProgram(): Promise<void> {
  owner.minimize();
  // Longer than the 90 ms that the companion waits after a blur before it shows itself.
  await wait(100);
}

/** As the user does it: the desktop reports it. */
async function drag(x: number, y: number): Promise<void> {
  await recording.desktop.setWindowBounds(companion.id, { x, y });
}

describe('the companion', () => {
  it('is there only while the program is in the background, and never takes the focus', async () => {
    expect(companion.isVisible()).toBe(false);
    owner.minimize();
    // 80 ms lie within the 90 ms of grace after a blur, and the further 20 ms pass its end.
    await wait(80);
    expect(companion.isVisible()).toBe(false);
    await wait(20);
    expect([companion.isVisible(), companion.isFocused()]).toEqual([true, false]);

    owner.restore();
    owner.focus();
    // Hiding has no delay, unlike showing: the focus event itself hides the companion.
    await wait(0);
    expect(companion.isVisible()).toBe(false);
  });

  it('follows the session and passes wishes on to its owner', async () => {
    expect(focus.update({ isPaused: true })).toEqual({ success: true });
    expect(pushed('focus-session:update').at(-1)).toEqual({
      windowId: companion.id,
      channel: 'focus-session:update',
      payload: { ...session, isPaused: true },
    });
    expect(focus.handleAction({ type: 'resume' })).toEqual({ success: true });
    expect(pushed('focus-session:action')).toEqual([
      { windowId: owner.id, channel: 'focus-session:action', payload: { type: 'resume' } },
    ]);
    // With its owner gone the companion can pass nothing on, and even `show-main` has no window to
    // bring forward.
    owner.destroy();
    expect(focus.handleAction({ type: 'show-main' })).toEqual({
      success: false,
      error: 'focus owner window unavailable',
    });
  });

  it('leaves nothing behind when the session ends', async () => {
    expect(focus.end()).toEqual({ success: true });
    expect(companion.isDestroyed()).toBe(true);
    expect(focus.update({ isPaused: true })).toEqual({ success: false, error: 'no active focus session' });
    owner.minimize();
    await wait(1000);
    // The pointer watch sets itself anew every 90 ms, so a count of zero shows that closing the
    // window stopped it and that the minimized owner started no new delay.
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe('docking', () => {
  const x = () => companion.getBounds().x;

  async function dockLeft(): Promise<void> {
    await leaveProgram();
    // The pointer lies over the window, which would otherwise slide away again while the test
    // still prepares.
    recording.desktop.pointer = { x: 100, y: 350 };
    await drag(10, 300);
    await wait(300);
  }

  it('snaps to the edge only after the user has let go', async () => {
    await leaveProgram();
    await drag(40, -20);
    await wait(150);
    // Starts the 180 ms of settling anew. After another 170 ms, 320 ms after the first drag, the
    // window still lies where it was dropped; 20 ms later it snaps, and its y of -20 is brought
    // back to 0.
    await drag(10, -20);
    await wait(170);
    expect(companion.getPosition()).toEqual([10, -20]);
    await wait(20);
    expect(companion.getPosition()).toEqual([0, 0]);
  });

  it('slides out when the pointer has left, and back when it touches the edge', async () => {
    await dockLeft();
    recording.desktop.pointer = { x: 800, y: 800 };
    // Just short of the 460 ms that a docked window stays after the pointer has left.
    await wait(450);
    expect(x()).toBe(0);
    // Up to 90 ms until the watch notices the pointer, the last 10 of the 460 ms, 220 ms of
    // sliding and a little slack. Of the 294 pixels of width 12 stay in view, hence -282.
    await wait(90 + 10 + 220 + 32);
    expect(x()).toBe(-282);

    await wait(1000);
    expect(x()).toBe(-282);
    recording.desktop.pointer = { x: 0, y: 350 };
    await wait(90 + 180 + 32);
    expect(x()).toBe(0);
  });

  it('stays when the pointer comes back in time', async () => {
    await dockLeft();
    recording.desktop.pointer = { x: 800, y: 800 };
    // The return comes before the 460 ms are over, so the next look at the pointer cancels the
    // concealing.
    await wait(400);
    recording.desktop.pointer = { x: 100, y: 350 };
    await wait(2000);
    expect(x()).toBe(0);
  });

  it('turns back in the middle of its way', async () => {
    await dockLeft();
    recording.desktop.pointer = { x: 800, y: 800 };
    focus.handleAction({ type: 'conceal-overlay' });
    // 380 ms of delay after the action, then 120 of the 220 ms of sliding, so the window is caught
    // on its way.
    await wait(380 + 120);
    expect(x()).toBeLessThan(-50);
    // Moved back over the window first, or the watch would conceal it again after the reveal.
    recording.desktop.pointer = { x: 100, y: 350 };
    focus.handleAction({ type: 'reveal-overlay' });
    await wait(2000);
    expect(x()).toBe(0);
  });

  it('begins anew at the edges of other displays', async () => {
    await dockLeft();
    recording.desktop.pointer = { x: 800, y: 800 };
    await wait(1000);
    expect(x()).toBe(-282);
    const moved = { ...ONE_DISPLAY.bounds, x: 1280 };
    const displays = [{ ...ONE_DISPLAY, bounds: moved, workArea: moved }];
    recording.shell.hear('displaysChanged', { displays });
    // Time for the whole round: the watch notices the new displays, brings the window into view,
    // docks it at the edge at 1280 and conceals it again.
    await wait(4000);
    expect(x()).toBe(1280 - 282);
    recording.desktop.pointer = { x: 1280, y: 350 };
    await wait(500);
    expect(x()).toBe(1280);
  });

  it('can be reached beside another display that has come since', async () => {
    await dockLeft();
    recording.desktop.pointer = { x: 800, y: 800 };
    await wait(1000);
    const { bounds } = ONE_DISPLAY;
    const below = { ...bounds, y: bounds.height };
    const displays = [ONE_DISPLAY, { ...ONE_DISPLAY, id: 'second', bounds: below, workArea: below }];
    recording.shell.hear('displaysChanged', { displays });
    await wait(2000);
    expect(x()).toBe(-282);
    recording.desktop.pointer = { x: 0, y: 350 };
    await wait(500);
    expect(x()).toBe(0);
  });

  it('ends when the user drags the window away', async () => {
    await dockLeft();
    await drag(600, 300);
    await wait(300);
    recording.desktop.pointer = { x: 1500, y: 800 };
    await wait(2000);
    expect(x()).toBe(600);
    // The action succeeds although there is no dock any more; it just moves nothing.
    expect(focus.handleAction({ type: 'conceal-overlay' })).toEqual({ success: true });
    await wait(2000);
    expect(x()).toBe(600);
  });
});
