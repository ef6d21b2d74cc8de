/*
 * Drives the built desktop thread with a real browser and a small page server, while xdotool plays
 * the user. One desktop serves the whole file and the tests build on each other: window 1 is
 * opened by the first, used by the next three and closed by the fifth. Reports that no test takes
 * stay in the queue, so a later has or next can still meet them.
 */
import { execFileSync } from 'node:child_process';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { currentDesktop } from '../support/desktop';
import { makeSpec } from '../support/windowSpec';
import { TestedDesktop } from './support/desktopThread';

/**
 * The beforeunload listener makes the page object to being left, on which the tests of closing and
 * reloading rest. A press on the header, 40 pixels high, signals a drag.
 */
const page = `<!doctype html>
<title>Page</title>
<style>body { margin: 0 } header { height: 40px; app-region: drag }</style>
<header>Title</header>
<p>Text</p>
<script>
  addEventListener('beforeunload', (event) => event.preventDefault());
  addEventListener('pointerdown', ({ target }) => {
    if (getComputedStyle(target).appRegion === 'drag') zezarDesktopSignal('{"type":"drag"}');
  });
</script>`;

const seen: { cookie?: string; host?: string }[] = [];
let desktop: TestedDesktop;

beforeAll(async () => {
  desktop = await TestedDesktop.start((request, response) => {
    seen.push(request.headers);
    if (request.url?.endsWith('/missing')) response.writeHead(404).end('Nothing here');
    else response.writeHead(200, { 'Content-Type': 'text/html' }).end(page);
  });
  await desktop.startBrowser();
});
afterAll(() => desktop.stop());

const isVisible = (id: number, wanted: boolean) =>
  desktop.next('windowState', (report) => report.id === id && report.state.isVisible === wanted);

describe('the desktop thread', () => {
  it('opens a window hidden, lets its page in and paints it before it shows', async () => {
    await desktop.open(1);
    await desktop.next('pagePainted');
    expect(seen[0]).toMatchObject({ cookie: 'key=secret', host: 'zezar.localhost' });
    await isVisible(1, false);
    await desktop.thread.showWindow(1, true);
    // The next key is meant for it.
    await desktop.next('windowState', ({ id, state }) => id === 1 && state.isFocused);
  });

  it('refuses to let the user close it, again and again, and asks', async () => {
    // next removes the report it answers, so each round needs a new one from its own key press.
    for (let round = 0; round < 3; round++) {
      await currentDesktop().xdotool('key', 'alt+F4');
      expect(await desktop.next('closeRequested')).toEqual({ id: 1 });
    }
    expect(desktop.has('windowClosed')).toBe(false);
  });

  it('reloads the page without a question', async () => {
    await desktop.thread.reloadPage(1);
    await desktop.next('pageLoaded');
    // The page objects to being left here as well, but a reload must not turn that into
    // closeRequested.
    expect(desktop.has('closeRequested')).toBe(false);

    await currentDesktop().xdotool('key', 'alt+F4');
    await desktop.next('closeRequested');
    expect(desktop.has('windowClosed')).toBe(false);
  });

  it('lets the title bar move the window', async () => {
    const { xdotool } = currentDesktop();
    // The press at y 100 lies 20 pixels below the window's top at 80, inside the header. The
    // pointer then goes from 300, 100 to 350, 140, so the window moves by 50 and 40, from 100, 80
    // to 150, 120.
    await xdotool('mousemove', 300, 100, 'mousedown', 1, 'sleep', 0.2);
    await xdotool('mousemove', 340, 130, 'sleep', 0.1, 'mousemove', 350, 140, 'sleep', 0.1, 'mouseup', 1);
    await desktop.next('windowState', ({ state: { bounds } }) => bounds.x === 150 && bounds.y === 120);
  });

  it('closes it for good when the core says so', async () => {
    await desktop.thread.closeWindow(1);
    expect(await desktop.next('windowClosed')).toEqual({ id: 1 });
    await desktop.thread.showWindow(1, true); // gone, and no error
  });

  it('shows a window by itself once it is painted, and marks its page while it is hidden', async () => {
    const root = (await desktop.open(20, { showsWhenPainted: true })).locator('html');
    await desktop.next('pagePainted', ({ id }) => id === 20);
    await isVisible(20, true);
    await desktop.thread.hideWindow(20);
    await expect.poll(() => root.getAttribute('data-window-hidden')).toBe('');
    await desktop.thread.showWindow(20, true);
    await expect.poll(() => root.getAttribute('data-window-hidden')).toBeNull();
    await desktop.thread.closeWindow(20);
    await desktop.next('windowClosed', ({ id }) => id === 20);
  });

  it('reports a page that the server refuses or that cannot be reached', async () => {
    const missing = makeSpec(2);
    // Not through desktop.open, which would wait for pageLoaded instead of pageFailed.
    await desktop.thread.openWindow({
      ...missing,
      address: `http://zezar.localhost/w/${missing.token}/missing`,
    });
    expect(await desktop.next('pageFailed')).toEqual({ id: 2, error: 'The page was answered with 404' });

    const unreachable = makeSpec(3);
    await desktop.thread.openWindow({
      ...unreachable,
      address: `http://127.0.0.1:9/w/${unreachable.token}/`,
    });
    expect(await desktop.next('pageFailed')).toMatchObject({ id: 3 });
    // has looks at the reports of every window, so the earlier tests must have taken those of
    // windows 1 and 20.
    expect(desktop.has('pagePainted')).toBe(false);
  });

  it('reports a crash, and after a reload all is as before', async () => {
    const crashing = await desktop.open(4);
    // The navigation may fail as the page dies, and without the catch that would be an unhandled
    // rejection.
    crashing.goto('chrome://crash').catch(() => {});
    expect(await desktop.next('pageCrashed')).toEqual({ id: 4 });
    await desktop.thread.reloadPage(4);
    await desktop.next('pageLoaded');

    await desktop.thread.showWindow(4, true);
    await desktop.next('windowState', ({ id, state }) => id === 4 && state.isFocused);
    await currentDesktop().xdotool('key', 'alt+F4');
    expect(await desktop.next('closeRequested')).toEqual({ id: 4 });
  });

  it('starts the browser again after it died', async () => {
    const pattern = `${desktop.options.userDataFolder}/browser.*--remote-debugging-pipe`;
    // pgrep compares the whole command line, in which the data folder picks out this test's
    // browser; -o gives the oldest match.
    const [processId] = execFileSync('pgrep', ['-o', '-f', '--', pattern], { encoding: 'utf8' }).split('\n');
    process.kill(Number(processId), 'SIGKILL');
    expect(await desktop.next('browserExited')).toEqual({ wasExpected: false });
    expect(desktop.has('windowClosed')).toBe(false);
    // Until the browser is started again, opening a window is rejected rather than left waiting.
    await expect(desktop.thread.openWindow(makeSpec(5))).rejects.toThrow('not running');

    await desktop.startBrowser();
    const reopened = await desktop.open(5);
    expect(await reopened.title()).toBe('Page');
  });
});
