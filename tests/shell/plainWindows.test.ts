/*
 * Runs ProgramBrowser with PlainWindowSystem on the test desktop, without the worker thread around
 * it, and checks how windows are shown, hidden, sized and focused. The browser's events fill two
 * shared stores: a list of event names, and a map with the latest state by window. The tests give
 * a command to the native window and then poll until the wished state is there, so states that
 * pass in between need not be seen.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { ProgramBrowser } from '../../core/shell/thread/browser/ProgramBrowser';
import { PlainWindowSystem } from '../../core/shell/thread/plain/PlainWindowSystem';
import type { WindowState } from '../../core/shell/thread/protocol';
import type { Display } from '../../core/shell/types';
import { inProject } from '../../scripts/paths.mjs';
import { currentDesktop } from '../support/desktop';
import { listenOnFreePort } from '../support/freePort';
import { makeSpec } from '../support/windowSpec';

const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-plain-'));
const server = createServer((_request, response) => {
  response.writeHead(200, { 'Content-Type': 'text/html' }).end('<!doctype html><title>Page</title>Text');
});
const events: string[] = [];
let displays: readonly Display[] = [];
const states = new Map<number, WindowState>();
let browser: ProgramBrowser;

beforeAll(async () => {
  const port = await listenOnFreePort(server);
  const system = new PlainWindowSystem({
    displaysChanged: (told) => {
      displays = told;
    },
    themeChanged: () => {},
  });
  const options = {
    userDataFolder,
    port,
    cookie: { name: 'key', value: 'secret' },
    isHeadless: false,
    frameScript: inProject('dist-core', 'frame-guard.js'),
  };
  browser = await ProgramBrowser.start(findBrowser() ?? '', options, system, (event, payload) => {
    events.push(event);
    // A new state replaces the last one; a payload without a state leaves just its event's name.
    if ('state' in payload) states.set(payload.id, payload.state);
  });
});
afterAll(async () => {
  // The browser ends first, as it loads from the server and keeps its data in the folder.
  await browser.end();
  server.close();
  rmSync(userDataFolder, { recursive: true, force: true, maxRetries: 20 });
});

/**
 * Answers the native window and a check that polls its latest state. The check compares just the
 * fields that are named; before the first report it fails and is tried again. The native window is
 * fetched after that first state has come.
 */
async function open(id: number) {
  await browser.openWindow(makeSpec(id, { isFrameless: false }));
  const becomes = (wanted: Partial<WindowState>) =>
    expect.poll(() => states.get(id), { message: `window ${id}` }).toMatchObject(wanted);
  await becomes({ isVisible: false, isMinimized: false });
  return { window: browser.getWindow(id)?.native, becomes };
}

it('manages a window by the browser alone', async () => {
  const { window, becomes } = await open(1);
  const { xdotool } = currentDesktop();
  const [width, height] = (await xdotool('getdisplaygeometry')).split(' ').map(Number);
  await expect.poll(() => events).toContain('pagePainted');
  await expect.poll(() => displays[0]?.bounds).toEqual({ x: 0, y: 0, width, height });

  window?.show(true);
  const bounds = { x: 100, y: 80, width: 800, height: 600 };
  await becomes({ isVisible: true, isFocused: true, bounds });

  window?.hide();
  // Only x and width are given, so y 80 and height 600 have to stay.
  window?.setBounds({ x: 200, width: 700 }); // waits until it shows
  await becomes({ isVisible: false, isFocused: false });
  window?.show(true);
  const changed = { x: 200, y: 80, width: 700, height: 600 };
  await becomes({ isVisible: true, bounds: changed });

  window?.maximize();
  await becomes({ isMaximized: true });
  window?.unmaximize();
  await becomes({ isMaximized: false, bounds: changed });

  // The user can minimise it too, and that is no hiding.
  await xdotool('getactivewindow', 'windowminimize');
  await becomes({ isVisible: true, isMinimized: true });
});

it('shows a window as maximised as it was wished', async () => {
  const { window, becomes } = await open(2);
  // The wish is made while the window is hidden, has to take effect when it shows, and must
  // outlast being hidden again.
  window?.maximize();
  window?.show(true);
  await becomes({ isVisible: true, isMaximized: true });
  window?.hide();
  await becomes({ isVisible: false });
  window?.show(true);
  await becomes({ isVisible: true, isMaximized: true });
  window?.unmaximize();
  // The bounds that the window was opened with, though until now it was shown only maximised.
  await becomes({ isMaximized: false, bounds: { x: 100, y: 80, width: 800, height: 600 } });
});

it('gives the focus back to the window that had it', async () => {
  const [written, shown] = [await open(3), await open(4)];
  written.window?.show(true);
  await written.becomes({ isFocused: true });
  // Shown without asking for the focus: window 4 may appear, but window 3 must have the focus in
  // the end.
  shown.window?.show(false);
  await shown.becomes({ isVisible: true, isFocused: false });
  await written.becomes({ isFocused: true });
});
