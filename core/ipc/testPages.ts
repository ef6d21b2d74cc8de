/*
 * Sets up a temporary folder, a recording shell and two windows before each test, and removes them
 * afterwards. The object is handed out before any of this exists, so its members look up the
 * current values whenever they are used.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, vi } from 'vitest';
import type { RequestChannel } from '../../common/bridge';
import { type DesktopWindow, installShell } from '../shell';
import { createRecordingShell, type RecordingShell } from '../shell/recording/RecordingShell';

/** Two windows whose pages ask what a test says. */
interface TestPages {
  readonly folder: string;
  readonly recording: RecordingShell;
  readonly windows: readonly [DesktopWindow, DesktopWindow];
  ask(channel: RequestChannel, ...args: unknown[]): Promise<unknown>;
  askFromOther(channel: RequestChannel, ...args: unknown[]): Promise<unknown>;
  /** What was pushed to the pages on a channel, with the window's place. */
  pushed(channel: string): readonly (readonly [window: number, payload: unknown])[];
}

/** Gives each test of a file a program whose channels `register` has filled. */
export function useTestPages(register: () => void): TestPages {
  let folder: string;
  let recording: RecordingShell;
  let windows: readonly [DesktopWindow, DesktopWindow];

  beforeEach(() => {
    // Keeps the output quiet and lets tests check what was logged.
    vi.spyOn(console, 'error').mockImplementation(() => {});
    vi.spyOn(console, 'log').mockImplementation(() => {});
    folder = mkdtempSync(path.join(tmpdir(), 'zezar-pages-'));
    recording = createRecordingShell(folder);
    installShell(recording.shell);
    const open = () => recording.shell.windows.create({ page: 'index', width: 400, height: 300 });
    windows = [open(), open()];
    // Comes after installShell, because registering handlers calls getShell.
    register();
  });
  afterEach(() => {
    installShell();
    vi.restoreAllMocks();
    rmSync(folder, { recursive: true, force: true });
  });

  return {
    // Getters, since a plain property would keep the undefined of the time before the first test.
    get folder() {
      return folder;
    },
    get recording() {
      return recording;
    },
    get windows() {
      return windows;
    },
    // Reads the shell at each call, so a test file may take `ask` out of the object once.
    ask: (channel, ...args) => recording.channels.ask(windows[0], channel, ...args),
    askFromOther: (channel, ...args) => recording.channels.ask(windows[1], channel, ...args),
    // The place is 0 or 1, and -1 for a window that a test opened itself.
    pushed: (channel) =>
      recording.pages.pushed
        .filter((push) => push.channel === channel)
        .map(({ windowId, payload }) => [windows.findIndex(({ id }) => id === windowId), payload]),
  };
}
