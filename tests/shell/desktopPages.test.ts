/*
 * Opens a page from a small test server through the desktop thread and tries what the page, and a
 * sandboxed frame within it, can and cannot do. The tests give orders through desktop.thread,
 * await its reports with desktop.next, and act as the user through xdotool or a DevTools session.
 * One desktop and one page serve all tests and keep their state between them: the window is shown
 * only when the tests of the frame begin.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Frame, Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { currentDesktop, findWindows } from '../support/desktop';
import { waitFor } from '../support/waitFor';
import { TestedDesktop } from './support/desktopThread';

/**
 * The box takes half of the viewport in each direction, which makes zooming measurable. Without a
 * body margin the frame starts at the left edge of the page.
 */
const html = `<!doctype html>
<title>Page</title>
<style>body { margin: 0 } #half { width: 50vw; height: 50vh } iframe { width: 300px; height: 200px }</style>
<iframe sandbox="allow-scripts" src="/frame"></iframe>
<input type="file">
<a href="https://example.org/" target="_blank">Further window</a>
<div id="half"></div>`;

/**
 * The frame notes each key by its name. A contextmenu event has no key, so its type is noted
 * instead.
 */
const frameHtml = `<!doctype html>
<textarea>Text</textarea>
<script>
  const events = [];
  for (const type of ['keydown', 'contextmenu']) {
    addEventListener(type, (event) => events.push(event.key ?? type));
  }
</script>`;

let desktop: TestedDesktop;
let page: Page;

beforeAll(async () => {
  desktop = await TestedDesktop.start(({ url }, response) => {
    response.writeHead(200, {
      'Content-Type': 'text/html',
      'Content-Security-Policy': 'sandbox allow-scripts allow-same-origin allow-forms allow-modals',
    });
    response.end(url === '/frame' ? frameHtml : html);
  });
  await desktop.startBrowser();
  page = await desktop.open(1);
});
afterAll(() => desktop.stop());

/** As the user does it. The tool itself would send the contents and leave out the place. */
async function chooseFile(file: string): Promise<void> {
  const session = await page.context().newCDPSession(page);
  // The result is a handle to the element and not a copy, and its objectId tells the next command
  // which input to fill.
  const { result } = await session.send('Runtime.evaluate', {
    expression: `document.querySelector('input')`,
  });
  await session.send('DOM.setFileInputFiles', { files: [file], objectId: result.objectId });
}

describe('a page', () => {
  it('uses the clipboard while its window is hidden', async () => {
    const { thread } = desktop;
    // The text holds quotes and a backslash followed by n, which is not a line break, and must
    // come back unchanged.
    await thread.writeClipboardText('文字 "and" \\n');
    expect(await thread.readClipboardText()).toBe('文字 "and" \\n');
    expect(await thread.readClipboardImage()).toBeUndefined();

    const png = await page.screenshot({ clip: { x: 0, y: 0, width: 20, height: 10 } });
    await thread.writeClipboardImage(png);
    const copy = Buffer.from((await thread.readClipboardImage()) ?? []);
    // A PNG keeps its width at byte 16 and its height at byte 20, here 20 and 10. Without a
    // picture the buffer is empty and the reading throws, which fails the test too.
    expect([copy.readUInt32BE(16), copy.readUInt32BE(20)]).toEqual([20, 10]);
    await expect(thread.writeClipboardImage(Buffer.from('no picture'))).rejects.toThrow();
  });

  it('learns where its files lie', async () => {
    const folder = mkdtempSync(path.join(tmpdir(), 'zezar-files-'));
    const file = path.join(folder, '中文 "name".txt');
    writeFileSync(file, '');
    await chooseFile(file);

    // The listener must be there before the signal is sent. It puts the files and the resolve of
    // the promise into detail, and through that resolve the paths come back in the order of the
    // files.
    const paths = await page.evaluate(
      `new Promise((resolve) => {
        addEventListener('zezar-desktop-files', ({ detail }) => {
          detail.files = [...document.querySelector('input').files, new File([''], 'made here.txt')];
          detail.resolve = resolve;
        });
        zezarDesktopSignal('{"type":"files"}');
      })`,
    );
    rmSync(folder, { recursive: true });
    // A File made by a script lies nowhere on the disk, so its path is empty.
    expect(paths).toEqual([file, '']);
  });

  it('is zoomed as a browser zooms, also after a change of size', async () => {
    const measure = () =>
      page.evaluate(
        `[innerWidth, innerHeight, half.offsetWidth, half.offsetHeight, devicePixelRatio].join()`,
      );
    await desktop.thread.setPageZoom(1, 2);
    // An area of 800 by 600 counts 400 by 300 CSS pixels at zoom 2, and the box takes half of
    // that, 200 by 150.
    await expect.poll(measure).toBe('400,300,200,150,2');
    await desktop.thread.setWindowBounds(1, { width: 600, height: 400 });
    // The zoom outlasts the change of size: 600 by 400 becomes 300 by 200.
    await expect.poll(measure).toBe('300,200,150,100,2');
    await desktop.thread.setPageZoom(1, 1);
    await expect.poll(measure).toBe('600,400,300,200,1');
  });

  it('never waits for a dialog of the browser', async () => {
    // The page's sandbox allows modals, so it is not what silences them. The values are those of
    // dismissed dialogs.
    expect(await page.evaluate(`[alert('a'), confirm('b'), prompt('c')]`)).toEqual([undefined, false, null]);
  });

  it('may record speech, and is refused the rest without a question', async () => {
    const names = ['microphone', 'camera', 'geolocation', 'midi'];
    const states = await page.evaluate(
      `Promise.all(${JSON.stringify(names)}.map(async (name) => (await navigator.permissions.query({ name })).state))`,
    );
    expect(states).toEqual(['granted', 'denied', 'denied', 'denied']);
  });

  it('opens no further window, and the core hears of it', async () => {
    await page.click('a');
    // The page's sandbox has no allow-popups, and the click must still be reported with the
    // address of the link.
    expect(await desktop.next('windowRefused')).toEqual({ id: 1, url: 'https://example.org/' });
    expect(page.context().pages()).toHaveLength(1);
  });

  it('tells what it logs', async () => {
    await page.evaluate(`console.warn('Careful', 1, { two: 2 })`);
    const message = await desktop.next('consoleMessage', ({ text }) => text.startsWith('Careful'));
    // An object among the arguments is told only as "Object", without its contents.
    expect(message).toEqual({ id: 1, level: 'warning', text: 'Careful 1 Object' });
  });

  it('is inspected in a window of its own', async () => {
    const countInspectors = () => page.context().pages().length;
    await desktop.thread.openInspector(1);
    await desktop.thread.closeInspector(1);
    // One page is left, the inspected one, once the inspector has gone.
    await expect.poll(countInspectors).toBe(1);
  });
});

describe('a frame in a page', () => {
  let frame: Frame;

  beforeAll(async () => {
    await desktop.thread.showWindow(1, true);
    // xdotool sends its keys to the focused window, so the focus has to be there before the tests
    // press any.
    await desktop.next('windowState', ({ state }) => state.isFocused);
    frame = await waitFor('the frame', () => page.frames().find((one) => one.url().endsWith('/frame')));
    // The click lands in the frame and moves the focus into it, so the keys that follow are heard
    // there and not in the outer page.
    await currentDesktop().xdotool('mousemove', 150, 120, 'click', 1);
  });

  /** Menus and further windows of the browser count too. */
  const countWindows = () => findWindows('--name', '.*').length;
  // splice empties the list as it reads, so no test finds the events of the one before.
  const readEvents = () => frame.evaluate('events.splice(0)');

  it.each(['ctrl+n', 'ctrl+t', 'ctrl+p', 'ctrl+plus', 'F5', 'F12', 'ctrl+shift+i'])(
    'hears %s, and the browser does nothing',
    async (keys) => {
      const before = countWindows();
      await currentDesktop().xdotool('key', keys);
      await waitFor('the key', async () => ((await readEvents()) as unknown[]).at(-1));
      await sleep(300); // what the browser would open takes a moment
      expect(countWindows()).toBe(before);
    },
  );

  it('keeps the keys that edit, and gets no menu of the browser', async () => {
    const { xdotool } = currentDesktop();
    // Selecting all first makes x replace the whole text. Otherwise the old word would still be in
    // the value.
    await xdotool('key', 'ctrl+a', 'x');
    await expect.poll(() => frame.evaluate(`document.querySelector('textarea').value`)).toBe('x');
    // Throws away the events of the keys just pressed, which the wait below would otherwise take
    // for the right click.
    await readEvents();
    const before = countWindows();
    await xdotool('click', 3);
    await waitFor('the click', async () => ((await readEvents()) as unknown[]).at(-1));
    await sleep(300);
    expect(countWindows()).toBe(before);
  });
});
