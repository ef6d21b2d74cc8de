/*
 * Exercises the page server over real HTTP on a loopback port. Before each test a temporary folder
 * gets a page, an asset, a bridge script and a file that must stay unreachable, and a new server
 * starts on it; afterwards both go. A test usually admits window 1, takes its address apart and
 * sends requests with headers of its own choosing, since host, origin and cookie decide who gets
 * in.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingMessage, request } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { listen } from '../../../tests/support/freePort';
import { LoopbackPageServer } from './LoopbackPageServer';

let folder: string;
let server: LoopbackPageServer;
let port: number;
let themeSource: 'system' | 'dark';
/**
 * Bridge requests lead nowhere, as these tests speak plain HTTP and open no socket.
 */
const requests = { answer: async () => undefined, hear() {} };
/** The headers of the program's own browser. */
let own: Record<string, string>;

beforeEach(async () => {
  themeSource = 'system';
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-pages-'));
  const pagesFolder = path.join(folder, 'pages');
  mkdirSync(path.join(pagesFolder, 'assets'), { recursive: true });
  writeFileSync(
    path.join(pagesFolder, 'index.html'),
    '<!doctype html><html lang="zh"><head><title>页</title></head></html>',
  );
  writeFileSync(path.join(pagesFolder, 'assets', 'index-1a2b.js'), 'start()');
  // Lies beside the pages folder, one step up, as the target for paths that try to climb out.
  writeFileSync(path.join(folder, 'secret.txt'), 'secret');
  writeFileSync(path.join(folder, 'bridge.js'), 'bridge()');

  server = new LoopbackPageServer({
    pagesFolder,
    bridgeScript: path.join(folder, 'bridge.js'),
    requests,
    // Reads the variable on each call, so a test can change the theme while the server runs.
    getThemeSource: () => themeSource,
  });
  port = await server.start();
  // A foreign cookie stands first, so the key has to be found among several.
  own = { host: 'zezar.localhost', cookie: `other=1; ${server.cookie.name}=${server.cookie.value}` };
});

afterEach(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

async function ask(address: string, headers: Record<string, string> = own, method = 'GET') {
  // The path goes out exactly as written, where fetch would resolve `..` before sending and would
  // not let Host be chosen. Without an agent each request has its own connection, which closes
  // afterwards.
  const sent = request({ port, path: address, method, headers, agent: false }).end();
  const [response] = (await once(sent, 'response')) as [IncomingMessage];
  return { status: response.statusCode, headers: response.headers, body: await text(response) };
}

/**
 * Passing false describes a window that keeps the system's frame and cannot stay on top. Every
 * call admits id 1 again.
 */
const openWindow = (canAll = true) =>
  new URL(
    server.admitWindow({
      windowId: 1,
      page: 'index',
      query: { type: 'note', id: '7' },
      isFrameless: canAll,
      canStayOnTop: canAll,
    }).address,
  );

describe('the door', () => {
  const runtime = '/app/widget-runtime/sdk.js';

  beforeEach(() => {
    // Echoes the address, so the body shows what the handler was given.
    server.addresses.setHandler(async ({ url }) => ({ status: 200, body: url }));
  });

  // The headers of a row are laid over those of the program's browser, so each refused row spoils
  // a single thing: an empty cookie takes the key away, a foreign host leaves the key in place.
  test.each([
    ['the program itself', {}, true],
    ['a page of its own', { origin: 'http://zezar.localhost' }, true],
    ['nobody known', { cookie: '' }, false],
    ['a wrong key', { cookie: 'zezar-key=0123' }, false],
    ['another web site', { origin: 'https://example.org' }, false],
    ['a document without origin', { origin: 'null' }, false],
    ['a name that somebody pointed here', { host: 'example.org' }, false],
    ['another port', { host: '127.0.0.1:1' }, false],
  ])('%s gets in: %s', async (_who, headers, isLetIn) => {
    // One address of each kind: a built asset, an address of the program, the bridge script and a
    // window's page.
    for (const address of [
      '/assets/index-1a2b.js',
      '/app/images/x.png',
      '/bridge.js',
      openWindow().pathname,
    ]) {
      const answer = await ask(address, { ...own, ...headers });
      // The address is compared along with the status so that a failure names the one that broke.
      expect([address, answer.status]).toEqual([address, isLetIn ? 200 : 403]);
      if (!isLetIn) expect(answer.body).toBe('');
    }
  });

  test('documents in sandboxed frames get the widget runtime and nothing else', async () => {
    // A sandboxed frame has an opaque origin, which browsers send as the word null, and it brings
    // no cookie here.
    const frame = { host: 'zezar.localhost', origin: 'null' };
    expect(await ask(runtime, frame)).toMatchObject({ status: 200, body: 'app://widget-runtime/sdk.js' });
    expect((await ask(runtime, { ...frame, origin: 'https://example.org' })).status).toBe(403);
    expect((await ask(runtime, { host: 'example.org' })).status).toBe(403);
    // The same step up in three spellings: plain, percent-encoded and with backslashes. Each would
    // leave the runtime's folder, and with it the exception made for frames.
    for (const climbing of ['../images/x.png', '%2e%2e/images/x.png', '..\\images\\x.png']) {
      expect((await ask(`/app/widget-runtime/${climbing}`, frame)).status).toBe(403);
    }
  });

  test('a visitor gets in once, with a key of his own', async () => {
    // The window has to exist first, or makeVisitorAddress throws.
    openWindow();
    const { host, pathname } = new URL(server.makeVisitorAddress(1));
    // Refused under the pages' own host name. The invitation is not used up by this, as the next
    // request still succeeds with it.
    expect((await ask(pathname, { host: 'zezar.localhost' })).status).toBe(403);

    const entry = await ask(pathname, { host });
    const [cookie = ''] = entry.headers['set-cookie'] ?? [];
    expect(cookie).toMatch(/; HttpOnly; SameSite=Strict$/);
    expect(cookie).not.toContain(server.cookie.value);
    // Keeps the name and value and drops the attributes, as a browser does when it sends the
    // cookie back.
    const visitor = { host, cookie: cookie.split(';')[0] ?? '' };
    expect((await ask(entry.headers.location ?? '', visitor)).body).toContain('<title>页</title>');

    // The invitation is spent by now, and the page it led to stays closed without the visitor's
    // cookie.
    expect((await ask(pathname, { host })).status).toBe(403);
    expect((await ask(entry.headers.location ?? '', { host })).status).toBe(403);
  });
});

describe('pages', () => {
  test('a window gets its page with the bridge before all else', async () => {
    const { pathname, search, origin } = openWindow();
    expect([origin, search]).toEqual(['http://zezar.localhost', '?type=note&id=7']);
    const { headers, body } = await ask(pathname + search);
    // The ticket and the bridge come first in the head, so they are there before any script of the
    // page runs. The html tag is unchanged, since a frameless window with the system's theme needs
    // no extra attributes.
    expect(body).toMatch(
      /^<!doctype html><html lang="zh"><head><meta name="zezar-ticket" content="\w+"><script src="\/bridge.js"><\/script><title>/,
    );
    expect(headers).toMatchObject({
      'content-type': 'text/html; charset=utf-8',
      'cache-control': 'no-store',
    });
    // The window was admitted for index, so its token opens no other page.
    expect((await ask(pathname.replace('index', 'standalone'))).status).toBe(404);
  });

  test('the root tells when the frame is the system’s, and the theme as it is chosen by then', async () => {
    const { pathname } = openWindow(false);
    // Set after the window was admitted but before its page is asked for; the later value must
    // win.
    themeSource = 'dark';
    expect((await ask(pathname)).body).toContain(
      '<html data-theme="dark" data-frame="system" data-pin="none" lang="zh">',
    );
  });

  test('a script cannot fetch a page for its ticket', async () => {
    const { pathname } = openWindow();
    // Browsers set this header themselves and scripts cannot change it: a fetch carries empty, a
    // navigation carries document.
    expect((await ask(pathname, { ...own, 'sec-fetch-dest': 'empty' })).status).toBe(403);
    expect((await ask(pathname, { ...own, 'sec-fetch-dest': 'document' })).status).toBe(200);
  });

  test('the address dies with the window', async () => {
    const { pathname } = openWindow();
    server.dismissWindow(1);
    // Not 403: the browser still has the right key, but the address leads nowhere any more.
    expect((await ask(pathname)).status).toBe(404);
  });

  test('the hook’s policy and the page’s own stand side by side', async () => {
    const hook = vi.fn((_url: string, headers: object) => ({
      ...headers,
      'Content-Security-Policy': "img-src 'self'",
    }));
    server.addresses.setHeaderHook(hook);
    const { pathname, search, href } = openWindow();
    const { headers } = await ask(pathname + search);
    // A comma separates two policies in one header, and the browser enforces both, so neither can
    // loosen the other.
    expect(headers['content-security-policy']).toMatch(
      /^img-src 'self', sandbox allow-scripts allow-same-origin /,
    );
    expect(headers['content-security-policy']).not.toContain('allow-popups');
    expect(hook).toHaveBeenCalledWith(
      href,
      expect.objectContaining({ 'content-type': 'text/html; charset=utf-8' }),
    );
  });

  test('assets are kept by the browser, and nothing outside the folder is served', async () => {
    const asset = await ask('/assets/index-1a2b.js');
    expect(asset).toMatchObject({
      body: 'start()',
      headers: {
        'content-type': 'text/javascript; charset=utf-8',
        'cache-control': expect.stringMatching('immutable'),
      },
    });
    // Four ways to write a climb to secret.txt, with dots or slashes encoded in turn. They pass
    // the door with a good key and must fail at the file lookup.
    const paths = [
      '/../secret.txt',
      '/%2e%2e/secret.txt',
      '/..%2fsecret.txt',
      '/assets/..%5c..%5csecret.txt',
    ];
    for (const outside of [...paths, '//', '/assets']) {
      expect([outside, (await ask(outside)).status]).toEqual([outside, 404]);
    }
    expect((await ask('/index.html', own, 'POST')).status).toBe(405);
  });

  test('in development they come from the page build server, if it runs', async () => {
    const builder = createServer(({ url, headers }, response) => {
      // Echoes the path and the accept header, to show what was passed on.
      response
        .setHeader('content-type', 'text/html')
        .end(`<html><head></head>${url} ${headers.accept}</html>`);
    });
    const devServer = await listen(builder);
    // The server from beforeEach must stop before the variable is overwritten; afterEach stops
    // only the new one.
    await server.stop();
    server = new LoopbackPageServer({ pagesFolder: '', bridgeScript: '', requests, devServer });
    const hook = vi.fn((_url: string, headers: Readonly<Record<string, string>>) => headers);
    server.addresses.setHeaderHook(hook);
    port = await server.start();
    // The new server has a key of its own, so the old cookie no longer opens the door.
    own.cookie = `${server.cookie.name}=${server.cookie.value}`;

    const { pathname } = openWindow();
    expect((await ask(pathname)).body).toMatch(/<script src="\/bridge.js"><\/script><\/head>\/index.html /);
    expect((await ask('/a.css?v=1', { ...own, accept: 'text/css' })).body).toContain('/a.css?v=1 text/css');
    // The hook is told the window's path on the build server, although the builder itself was
    // asked for /index.html.
    expect(hook.mock.calls.map(([url]) => url)).toEqual([devServer + pathname, `${devServer}/a.css?v=1`]);

    builder.close();
    // close alone leaves busy connections open; after this nothing answers at that address, and
    // the 502 must name it.
    builder.closeAllConnections();
    expect(await ask(pathname)).toMatchObject({ status: 502, body: expect.stringContaining(devServer) });
  });
});

describe('addresses of the program', () => {
  test('the handler sees them as they are written, without the cookie', async () => {
    const handler = vi.fn(async () => ({ status: 201, headers: { 'X-Kind': 'picture' }, body: 'data' }));
    server.addresses.setHandler(handler);
    const answer = await ask('/app/images/%E5%9B%BE.png?t=1', { ...own, range: 'bytes=0-' });
    expect(answer).toMatchObject({ status: 201, headers: { 'x-kind': 'picture' }, body: 'data' });
    // The whole set, compared exactly: a cookie passed on to the handler would fail the test.
    const headers = { host: 'zezar.localhost', range: 'bytes=0-', connection: 'close' };
    expect(handler).toHaveBeenCalledWith({ url: 'app://images/%E5%9B%BE.png?t=1', headers });
  });

  test('shown as documents they cannot reach the pages, whose origin they share', async () => {
    server.addresses.setHandler(async () => ({ status: 200, body: '<svg/>' }));
    expect((await ask('/app/images/x.svg')).headers['content-security-policy']).toBe('sandbox allow-scripts');
  });

  test('a handler that fails is answered with 500', async () => {
    // Keeps the expected error out of the test output and lets the test check that it was logged.
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    server.addresses.setHandler(() => Promise.reject(new Error('disk')));
    expect(await ask('/app/images/x.png')).toMatchObject({ status: 500, body: '' });
    expect(log).toHaveBeenCalled();
  });

  test.each(['while it is answered', 'before it is answered'])('a browser goes away %s', async (moment) => {
    // Never ends by itself, so its close event can come only from the server destroying it. If the
    // server forgot the stream, the test would run into its time limit.
    const endless = new Readable({ read: () => endless.push('x'.repeat(1000)) });
    const isClosed = new Promise((resolve) => endless.on('close', resolve));
    const sent = request({ port, path: '/app/audio/x.mp3', headers: own, agent: false }).end();
    // Destroying an unanswered request raises an error event, which would be thrown without a
    // listener.
    sent.on('error', () => {});
    server.addresses.setHandler(async () => {
      if (moment.startsWith('before')) {
        sent.destroy();
        // Gives the server time to notice the closed connection before the handler hands over its
        // stream.
        await sleep(50);
      }
      return { status: 200, body: endless };
    });
    sent.on('response', (response) => response.destroy());
    await isClosed;
  });

  test('files are answered whole or in parts', async () => {
    const file = path.join(folder, 'a.mp3');
    writeFileSync(file, '0123456789');
    server.addresses.setHandler(({ headers }) => server.addresses.fetchFile(file, headers));
    const whole = await ask('/app/audio/a.mp3');
    expect(whole).toMatchObject({
      status: 200,
      headers: { 'content-type': 'audio/mpeg', 'content-length': '10', 'accept-ranges': 'bytes' },
      body: '0123456789',
    });
    // Both ends of a range count: bytes 2 to 4 are three bytes, 234.
    expect(await ask('/app/audio/a.mp3', { ...own, range: 'bytes=2-4' })).toMatchObject({
      status: 206,
      headers: { 'content-range': 'bytes 2-4/10', 'content-length': '3' },
      body: '234',
    });
    // The last of ten bytes has index 9, so a range from 10 starts past the end.
    expect(await ask('/app/audio/a.mp3', { ...own, range: 'bytes=10-' })).toMatchObject({
      status: 416,
      headers: { 'content-range': 'bytes */10' },
    });
    expect(await ask('/app/audio/a.mp3', own, 'HEAD')).toMatchObject({
      headers: { 'content-length': '10' },
      body: '',
    });

    // An empty file has no valid byte range at all, yet asked for whole it is still a success.
    writeFileSync(file, '');
    expect(await ask('/app/audio/a.mp3')).toMatchObject({ status: 200, headers: { 'content-length': '0' } });
  });
});
