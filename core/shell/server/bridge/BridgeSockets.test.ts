/*
 * Runs a real LoopbackPageServer on a loopback port and plays the pages with bare WebSocket
 * clients. Each test starts with one admitted window; `getTicket` loads its page and reads a
 * ticket from the HTML, `Page.connect` spends that ticket, and `say` and `hears` then exchange
 * packed messages. Behind the server stand the mocks in `requests`, so the tests decide what the
 * core answers. Server, folder and mocks are renewed or reset around each test.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import {
  CLOSED_FOR_GOOD,
  type CoreMessage,
  type PageMessage,
  packMessage,
  unpackCoreMessage,
} from '../../../../common/bridgeMessages';
import { LoopbackPageServer } from '../LoopbackPageServer';

const WINDOW = 3;
/** Against hanging only: a busy computer must not make a test fail. */
const PATIENCE_MS = 30_000;

let folder: string;
let server: LoopbackPageServer;
let port: number;
/**
 * Shared by all tests; `resetAllMocks` takes away the answers one test has set before the next
 * begins.
 */
const requests = { answer: vi.fn(), hear: vi.fn() };

/** Speaks for a page, without a browser. */
class Page {
  /**
   * Holds what has arrived and was not yet asked for; `hears` takes messages out.
   */
  readonly heard: CoreMessage[] = [];

  private constructor(readonly socket: WebSocket) {
    // Attached before the socket opens, because the server sends its welcome as soon as the
    // handshake is done.
    socket.on('message', (data: Buffer) => this.heard.push(unpackCoreMessage(data)));
  }

  /**
   * The given headers are spread last and so replace the proper host, origin or cookie, which lets
   * a test spoil exactly one of them.
   */
  static async connect(ticket: string, headers: Record<string, string> = {}): Promise<Page> {
    const { name, value } = server.cookie;
    const page = new Page(
      new WebSocket(`ws://127.0.0.1:${port}/bridge?ticket=${ticket}`, {
        headers: {
          host: 'zezar.localhost',
          origin: 'http://zezar.localhost',
          cookie: `${name}=${value}`,
          ...headers,
        },
      }),
    );
    // `once` rejects when the socket emits an error first. A refused upgrade therefore rejects
    // `connect` with the status in its message, which is where the tests find 403.
    await once(page.socket, 'open');
    return page;
  }

  say(message: PageMessage): void {
    this.socket.send(packMessage(message));
  }

  /** The next message of a kind. */
  async hears<Type extends CoreMessage['type']>(type: Type): Promise<Extract<CoreMessage, { type: Type }>> {
    // Tries again until the callback stops throwing. The message found is removed, so asking twice
    // for 'push' gives the first and then the second; messages of other kinds stay in `heard` and
    // their order relative to this one goes unchecked.
    return vi.waitFor(() => {
      const index = this.heard.findIndex((message) => message.type === type);
      if (index < 0) throw new Error(`No ${type} among ${JSON.stringify(this.heard)}`);
      return this.heard.splice(index, 1)[0] as Extract<CoreMessage, { type: Type }>;
    }, PATIENCE_MS);
  }
}

/** Loads the page as the browser does and takes the ticket out of it. */
async function getTicket(): Promise<string> {
  const { pathname } = new URL(address);
  const { name, value } = server.cookie;
  const headers = { cookie: `${name}=${value}` };
  const html = await (await fetch(`http://127.0.0.1:${port}${pathname}`, { headers })).text();
  // Without a match the ticket is empty, and the server refuses an empty ticket.
  return /content="(\w+)"/.exec(html)?.[1] ?? '';
}

let address: string;

beforeEach(async () => {
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-bridge-'));
  writeFileSync(path.join(folder, 'index.html'), '<html><head></head></html>');
  server = new LoopbackPageServer({ pagesFolder: folder, bridgeScript: '', requests });
  port = await server.start();
  ({ address } = server.admitWindow({
    windowId: WINDOW,
    page: 'index',
    query: {},
    isFrameless: true,
    canStayOnTop: true,
  }));
});

afterEach(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
  vi.resetAllMocks();
});

test('a ticket connects one page, and brings the next one', async () => {
  // Loading the page issues one ticket. The first connection spends it, so the second attempt
  // fails, and the welcome message carries the ticket for the next connection.
  const ticket = await getTicket();
  const page = await Page.connect(ticket);
  await expect(Page.connect(ticket)).rejects.toThrow('403');
  const { ticket: next } = await page.hears('welcome');
  await Page.connect(next);
});

test('a ticket alone does not open the door', async () => {
  // The same ticket serves all attempts. It still works at the end because the door is checked
  // before the ticket is taken, so a refusal there does not use it up.
  const ticket = await getTicket();
  await expect(Page.connect(ticket, { cookie: '' })).rejects.toThrow('403');
  await expect(Page.connect(ticket, { origin: 'http://127.0.0.1:8080' })).rejects.toThrow('403');
  await expect(Page.connect('')).rejects.toThrow('403');
  await Page.connect(ticket);
});

test.each([
  ['socket', 'Connection: Upgrade\r\nUpgrade: websocket'],
  ['request', 'Content-Length: 1000000'],
])('a stranger whose %s is refused cannot hold on to the connection', async (_kind, headers) => {
  // With `allowHalfOpen` the client keeps its side open after the server has ended its own. The
  // connection then goes away only if the server destroys it.
  const stranger = connect({ port, host: '127.0.0.1', allowHalfOpen: true }).on('error', () => {});
  // The second case announces a body of a million bytes that never comes, so the server must not
  // wait for it before letting go.
  stranger.write(`GET /bridge HTTP/1.1\r\nHost: x\r\n${headers}\r\n\r\n`);
  expect(String(await once(stranger, 'data'))).toContain('403');
  // Writing fails only once the other side has let go.
  await vi.waitFor(() => {
    stranger.write('x');
    expect(stranger.destroyed).toBe(true);
  }, 4000);
});

test('each request gets its own answer, whenever that comes', async () => {
  const page = await Page.connect(await getTicket());
  // The promise's executor runs at once and puts the real `resolve` here, so the test can answer
  // the first request after the second.
  let answerFirst = (_answer: unknown) => {};
  requests.answer.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
  // Echoes its arguments, which shows what the server passes on: the window's id, the channel and
  // the argument list, with an `undefined` in it kept.
  requests.answer.mockImplementationOnce(async (...asked) => asked);
  page.say({ type: 'request', id: 1, channel: 'note:get-all', args: [] });
  page.say({ type: 'request', id: 2, channel: 'note:create', args: [{ title: '' }, undefined] });
  expect(await page.hears('answer')).toMatchObject({
    id: 2,
    answer: [WINDOW, 'note:create', [{ title: '' }, undefined]],
  });
  answerFirst('late');
  expect(await page.hears('answer')).toMatchObject({ id: 1, answer: 'late' });
});

test.each([
  ['an error', new Error('数据库未初始化'), '数据库未初始化'],
  ['a text', 'plain text', 'plain text'],
  ['nothing', undefined, 'undefined'],
])('a handler that throws %s makes the request fail with it', async (_what, thrown, message) => {
  const page = await Page.connect(await getTicket());
  // Rejects with the value as it is. Something that is no Error still has to give the page a text,
  // down to 'undefined' for nothing at all.
  requests.answer.mockImplementation(async () => {
    throw thrown;
  });
  page.say({ type: 'request', id: 1, channel: 'note:get-all', args: [] });
  expect(await page.hears('error')).toMatchObject({ id: 1, message });
});

test('an answer that is no data makes the request fail', async () => {
  const page = await Page.connect(await getTicket());
  // The handler succeeds here; it is the packing of its answer that throws, and the page must hear
  // of that as an error instead of waiting on.
  requests.answer.mockResolvedValue({ close() {} });
  page.say({ type: 'request', id: 1, channel: 'note:get-all', args: [] });
  expect(await page.hears('error')).toMatchObject({ id: 1, message: 'Functions cannot cross the bridge' });
});

test('pushes wait for the first page as they were, and for no later one', async () => {
  const note = { title: 'before' };
  server.push(WINDOW, 'note:updated', note);
  server.push(WINDOW, 'note:updated', 2);
  // Changed after the push but before any page connects. The page still hears 'before', since a
  // push is packed when it is made.
  note.title = 'changed';
  // Listens before connecting, as the event may be emitted before the client knows its socket is
  // open.
  const isConnected = once(server, 'connected');
  const first = await Page.connect(await getTicket());
  expect(await isConnected).toEqual([WINDOW]);
  expect((await first.hears('push')).payload).toEqual({ title: 'before' });
  expect((await first.hears('push')).payload).toBe(2);

  first.socket.close();
  await once(first.socket, 'close');
  // The client's close says nothing about whether the server has dropped the page yet, so a call
  // serves as the probe. While the page is still listed the call times out after 1 ms with another
  // message and is tried again; once it is gone, the call waits 2000 ms for a return and then
  // fails with the expected one.
  await vi.waitFor(
    () => expect(server.callPage(WINDOW, 'any', 0, 1)).rejects.toThrow('shows no page'),
    PATIENCE_MS,
  );
  // The queue ended with the first connection, so a push made while no page is connected is
  // dropped.
  server.push(WINDOW, 'note:updated', 'lost');
  const second = await Page.connect(await getTicket());
  server.push(WINDOW, 'note:updated', 'heard');
  expect((await second.hears('push')).payload).toBe('heard');
});

test('a call into the page ends in one of these ways', async () => {
  // No page has connected yet, so the call fails at once instead of waiting for a page to return.
  await expect(server.callPage(WINDOW, 'flush', 0, 1000)).rejects.toMatchObject({ reason: 'no-function' });
  const page = await Page.connect(await getTicket());
  const call = async (timeoutMs = 10_000) => {
    const answer = server.callPage(WINDOW, 'flush', { reason: 'close' }, timeoutMs);
    // Keeps a rejection from counting as unhandled while the helper still waits for the message;
    // with 20 ms the call may time out before that. The caller still sees the rejection through
    // `answer`.
    answer.catch(() => {});
    const { id, ...asked } = await page.hears('call');
    expect(asked).toEqual({ type: 'call', name: 'flush', argument: { reason: 'close' } });
    // Wrapped in an object, because an async function that returned the promise itself would wait
    // for it to settle.
    return { id, answer };
  };

  const good = await call();
  page.say({ type: 'called', id: good.id, answer: 'saved' });
  expect(await good.answer).toBe('saved');

  const bad = await call();
  page.say({ type: 'call-failed', id: bad.id, message: '磁盘已满' });
  await expect(bad.answer).rejects.toMatchObject({ reason: 'failed', message: '磁盘已满' });

  const missing = await call();
  page.say({ type: 'no-function', id: missing.id });
  await expect(missing.answer).rejects.toMatchObject({ reason: 'no-function' });

  const late = await call(20);
  await expect(late.answer).rejects.toMatchObject({ reason: 'timed-out' });
  // By now nobody waits under this id, so the answer is ignored and the next call works as usual.
  page.say({ type: 'called', id: late.id, answer: 'too late' });

  const cut = await call();
  // Drops the connection without a closing handshake. The open call must fail then and not wait
  // out its 10 seconds.
  page.socket.terminate();
  await expect(cut.answer).rejects.toMatchObject({ reason: 'closed' });
});

test.each([
  ['the newest page speaks', ['old', 'new'], 'new'],
  [
    'a failure speaks for the window',
    [{ success: false, error: 'unsaved' }, true],
    { success: false, error: 'unsaved' },
  ],
  ['a page without the function has no say', ['old', undefined], 'old'],
])('of two pages of a window, %s', async (_rule, answers, expected) => {
  const pages = [await Page.connect(await getTicket()), await Page.connect(await getTicket())];
  const answer = server.callPage(WINDOW, 'flush', 0, 10_000);
  for (const [index, page] of pages.entries()) {
    // Each page counts its own ids, so each reply has to use the id from that page's own message.
    const { id } = await page.hears('call');
    const value = answers[index];
    // An `undefined` in the table stands for a page that lacks the function.
    page.say(value === undefined ? { type: 'no-function', id } : { type: 'called', id, answer: value });
  }
  expect(await answer).toEqual(expected);
});

test('guards in the page report to the shell', async () => {
  const keys = [{ key: 'F12' }, { key: 'I', control: true, shift: true }];
  // Set before any page is there; the window keeps the list and hands it to the page that
  // connects.
  server.holdBackKeys(WINDOW, keys);
  const page = await Page.connect(await getTicket());
  expect(await page.hears('hold-back-keys')).toMatchObject({ keys });
  const key = once(server, 'key-held-back');
  const refused = once(server, 'address-refused');
  // Only two keys are held back, so index 5 names none and emits nothing. The event awaited below
  // must come from index 1.
  page.say({ type: 'key-held-back', index: 5 });
  page.say({ type: 'key-held-back', index: 1 });
  page.say({ type: 'address-refused', url: 'https://example.org/' });
  expect(await key).toEqual([WINDOW, keys[1]]);
  // The page sends only the address; the reason is added by the server.
  expect(await refused).toEqual([WINDOW, { url: 'https://example.org/', reason: 'navigation' }]);
});

test('whoever fails to hear a one-way message harms nobody', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const page = await Page.connect(await getTicket());
  requests.hear.mockImplementation(() => {
    throw new Error('broken listener');
  });
  requests.answer.mockResolvedValue('still here');
  page.say({ type: 'send', channel: 'widget:desktop-mouse-capture', message: true });
  // Sent right after the message whose listener throws, over the same socket: an answer proves
  // that the connection survived.
  page.say({ type: 'request', id: 1, channel: 'note:get-all', args: [] });
  expect(await page.hears('answer')).toMatchObject({ answer: 'still here' });
  expect(requests.hear).toHaveBeenCalledWith(WINDOW, 'widget:desktop-mouse-capture', true);
});

test('a page that sends garbage is cut off, the others stay', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Both pages belong to the same window, so cutting one off must not touch its neighbour.
  const [good, bad] = [await Page.connect(await getTicket()), await Page.connect(await getTicket())];
  bad.socket.send(Buffer.from([0xc1, 0x00, 0xff]));
  expect((await once(bad.socket, 'close'))[0]).toBe(CLOSED_FOR_GOOD);
  requests.answer.mockResolvedValue('still here');
  good.say({ type: 'request', id: 1, channel: 'note:get-all', args: [] });
  expect(await good.hears('answer')).toMatchObject({ answer: 'still here' });
});

test('a window that is gone takes its pages and tickets with it', async () => {
  const page = await Page.connect(await getTicket());
  const { ticket } = await page.hears('welcome');
  server.dismissWindow(WINDOW);
  expect((await once(page.socket, 'close'))[0]).toBe(CLOSED_FOR_GOOD);
  // This ticket was never spent; it fails because the lookup goes through the admitted windows and
  // this one is no longer among them.
  await expect(Page.connect(ticket)).rejects.toThrow('403');
  await expect(server.callPage(WINDOW, 'flush', 0, 1)).rejects.toMatchObject({ reason: 'closed' });
  // A push to a dismissed window must not throw, since the core may still send one after the
  // window has gone.
  server.push(WINDOW, 'note:updated', 1);
});
