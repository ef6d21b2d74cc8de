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
import { makeSpec } from './support/desktopThread';

const userDataFolder = mkdtempSync(path.join(tmpdir(), 'zezar-plain-'));
const server = createServer((_request, response) => {
  response.writeHead(200, { 'Content-Type': 'text/html' }).end('<!doctype html><title>Page</title>Text');
});
const events: string[] = [];
let displays: readonly Display[] = [];
let state: WindowState | undefined;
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
    if ('state' in payload) state = payload.state;
  });
});
afterAll(async () => {
  await browser.end();
  server.close();
  rmSync(userDataFolder, { recursive: true, force: true, maxRetries: 20 });
});

it('manages a window by the browser alone', async () => {
  await browser.openWindow(makeSpec(1, { isFrameless: false }));
  const { xdotool } = currentDesktop();
  const [width, height] = (await xdotool('getdisplaygeometry')).split(' ').map(Number);
  const window = browser.getWindow(1)?.native;
  await expect.poll(() => events).toContain('pagePainted');
  await expect.poll(() => displays[0]?.bounds).toEqual({ x: 0, y: 0, width, height });
  await expect.poll(() => state).toMatchObject({ isVisible: false, isMinimized: false });

  window?.show(true);
  const bounds = { x: 100, y: 80, width: 800, height: 600 };
  await expect.poll(() => state).toMatchObject({ isVisible: true, isFocused: true, bounds });

  window?.hide();
  window?.setBounds({ x: 200, width: 700 }); // waits until it shows
  await expect.poll(() => state).toMatchObject({ isVisible: false, isFocused: false });
  window?.show(true);
  const changed = { x: 200, y: 80, width: 700, height: 600 };
  await expect.poll(() => state).toMatchObject({ isVisible: true, bounds: changed });

  window?.maximize();
  await expect.poll(() => state).toMatchObject({ isMaximized: true });
  window?.unmaximize();
  await expect.poll(() => state).toMatchObject({ isMaximized: false, bounds: changed });

  // The user can minimise it too, and that is no hiding.
  await xdotool('getactivewindow', 'windowminimize');
  await expect.poll(() => state).toMatchObject({ isVisible: true, isMinimized: true });
});
