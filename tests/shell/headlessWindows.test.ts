/*
 * Runs the desktop thread without a screen and checks that sizes, zoom, focus and the clipboard
 * still work. TestedDesktop.start is not told to be headless; the missing DISPLAY alone leads to
 * that mode, which startBrowser answers.
 */
import { afterEach, expect, it } from 'vitest';
import { currentDesktop } from '../support/desktop';
import { TestedDesktop } from './support/desktopThread';

let desktop: TestedDesktop;

afterEach(async () => {
  // Puts back the DISPLAY that the test deleted from the environment of the whole process.
  Object.assign(process.env, currentDesktop().env);
  await desktop.stop();
});

it('works without a display, and pages have the size that their windows would have', async () => {
  // Has to come before start: a worker gets its copy of the environment when it is made.
  delete process.env.DISPLAY;
  desktop = await TestedDesktop.start((_request, response) => {
    response.writeHead(200, { 'Content-Type': 'text/html' }).end('<!doctype html><title>Page</title>Text');
  });
  expect(await desktop.startBrowser()).toMatchObject({ mode: 'headless' });

  const first = await desktop.open(1, { size: { width: 300, height: 200 } });
  const second = await desktop.open(2);
  await desktop.next('pagePainted', ({ id }) => id === 2);
  await expect.poll(() => first.evaluate('[innerWidth, innerHeight]')).toEqual([300, 200]);
  await expect.poll(() => second.evaluate('[innerWidth, innerHeight]')).toEqual([800, 600]);

  await desktop.thread.setWindowBounds(2, { width: 1000, height: 700 });
  await expect.poll(() => second.evaluate('[innerWidth, innerHeight]')).toEqual([1000, 700]);
  // At a zoom of 2 a CSS pixel takes two of the window's, so 1000 by 700 become 500 by 350.
  await desktop.thread.setPageZoom(2, 2);
  await expect.poll(() => second.evaluate('[innerWidth, innerHeight]')).toEqual([500, 350]);

  await desktop.thread.showWindow(1, true);
  await desktop.thread.showWindow(2, true);
  await desktop.next('windowState', ({ id, state }) => id === 2 && state.isFocused);
  await desktop.next('windowState', ({ id, state }) => id === 1 && state.isVisible && !state.isFocused);

  await desktop.thread.writeClipboardText('文字');
  expect(await desktop.thread.readClipboardText()).toBe('文字');
});
