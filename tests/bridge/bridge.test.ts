/*
 * Tests the connection between a page in a real browser and the core, whose answers are mocked.
 * Requests of the page arrive at `requests.answer` and one-way messages at `requests.hear`; in the
 * other direction `pages.server` pushes events, calls the page's functions and reads its values.
 * The tests share one server, but before each of them the mocks are reset and a page is opened
 * under a new window id.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { PagesInBrowser } from './pagesInBrowser';

/** Against hanging only: a busy computer must not make a test fail. */
const PATIENCE_MS = 30_000;

const requests = { answer: vi.fn(), hear: vi.fn() };
let pages: PagesInBrowser;
let page: Page;
let windowId = 0;

// What the page's first own script finds, and what it offers to the core.
const script = `
  var found = [typeof appBridge, document.querySelector('meta[name="zezar-ticket"]')];
  var heard = [];
  var hear = (...args) => heard.push(args);
  var takeHeard = () => heard.splice(0);
  var visibleNote = 7;
  async function flush({ reason }) {
    if (reason === 'never') await new Promise(() => {});
    if (reason === 'fail') throw new Error('保存失败');
    return { success: true, reason };
  }`;

beforeAll(async () => {
  pages = await PagesInBrowser.start(requests, '', script);
});
afterAll(() => pages.stop());

beforeEach(async () => {
  // This drops the implementations as well, so the echo below has to be set again each time.
  vi.resetAllMocks();
  // Answers with the channel followed by the arguments, which lets a test read from the result
  // what the core was sent.
  requests.answer.mockImplementation(async (_id, channel, args) => [channel, ...args]);
  windowId++;
  page = await pages.open(windowId);
});

/** Runs in the page. */
const run = (expression: string): Promise<unknown> => page.evaluate(expression);

test('the bridge is there before the page’s own scripts, fixed, and without its ticket', async () => {
  expect(await run('found')).toEqual(['object', null]);
  // In strict mode a write to a fixed property throws. Without it the write would fail silently
  // and count as a success here.
  const change = `(() => {
    'use strict';
    const attempts = [
      () => { appBridge = {}; },
      () => { delete window.appBridge; },
      () => { appBridge.invoke = () => {}; },
      () => { appBridge.ai.session.more = 1; },
      () => { appBridge.notes.create.x = 1; },
    ];
    return attempts.filter((attempt) => { try { attempt(); return true; } catch { return false; } }).length;
  })()`;
  expect(await run(change)).toBe(0);
  // No other way to a ticket either.
  expect(await run('fetch(location.href).then(({ status }) => status)')).toBe(403);
});

test('members send their arguments on their channel', async () => {
  // The undefined in the middle has to stay distinct from the null after it; plain JSON would turn
  // both into null.
  expect(await run(`appBridge.notes.update(1, { title: '题' }, undefined, null)`)).toEqual([
    'note:update',
    1,
    { title: '题' },
    undefined,
    null,
  ]);
  expect(await run('appBridge.ai.session.cancel()')).toEqual(['ai:session-cancel']);
  expect(await run(`appBridge.whiteboard.savePreview('id', 'png')`)).toEqual([
    'whiteboard:save-preview',
    { syncId: 'id', pngBase64: 'png' },
  ]);
  // Nothing is answered on this channel, so the core's side has to be waited for. The string 'yes'
  // arrives there as true.
  expect(await run(`appBridge.widgets.setDesktopMouseCapture('yes')`)).toBeUndefined();
  await vi.waitFor(() => {
    expect(requests.hear).toHaveBeenCalledWith(windowId, 'widget:desktop-mouse-capture', true);
  }, PATIENCE_MS);
});

test('requests by name pass only where they may', async () => {
  // The channel is pasted in as source text: a name needs its own quotes inside the string, and
  // '42' becomes a number.
  const invoke = (channel: string) => run(`appBridge.invoke(${channel}, 1).catch(({ message }) => message)`);
  expect(await invoke(`'todo:getSubtasks'`)).toEqual(['todo:getSubtasks', 1]);
  // Forgets the permitted call but keeps the echo, so the last check speaks of the refused
  // requests alone.
  requests.answer.mockClear();
  expect(await invoke(`'system:get-version'`)).toBe('IPC channel not allowed: system:get-version');
  expect(await invoke('42')).toBe('IPC channel not allowed: 42');
  expect(requests.answer).not.toHaveBeenCalled();
});

test('a request fails with the message of the core’s error, and with a plain one when it cannot be sent', async () => {
  requests.answer.mockRejectedValue(new Error('数据库未初始化'));
  expect(await run('appBridge.notes.getAll().catch(({ message }) => message)')).toBe('数据库未初始化');
  // The failure has to come as a rejected promise: an exception thrown at once would pass by the
  // catch.
  const sendFunction = 'appBridge.notes.create({ done() {} }).catch(({ message }) => message)';
  expect(await run(sendFunction)).toBe('Functions cannot cross the bridge');
});

test('events reach those who listen, in order', async () => {
  // The member's listener gets the payload alone, those added by name get an object with the
  // channel first. The tag 'member' tells them apart.
  await run(`
    window.end = appBridge.todos.onChanged((...args) => hear('member', ...args));
    appBridge.on('todo:changed', hear);
    appBridge.on('obsidian-import-started', hear);
    appBridge.on('note:created', hear);
    appBridge.legacyIpc.on('todo:changed', hear)`);
  const push = async (channel: string) => {
    // The second event is a marker. When it is heard alone, the first one was not delivered,
    // rather than merely late.
    for (const [name, payload] of [
      [channel, 1],
      ['obsidian-import-started', 2],
    ] as const) {
      pages.server.push(windowId, name, payload);
    }
    // Order is kept, so by then the page has heard them.
    return pages.server.callPage(windowId, 'takeHeard', 0, PATIENCE_MS);
  };
  const last = [{ channel: 'obsidian-import-started' }, 2];
  const byName = [{ channel: 'todo:changed' }, 1];

  expect(await push('todo:changed')).toEqual([['member', 1], byName, byName, last]);
  // There is a listener for this name too, but the event is not passed on to it.
  expect(await push('note:created')).toEqual([last]);
  // Takes away the member's listener and the one added with `on`; the one from `legacyIpc`
  // remains.
  await run(`end(); appBridge.removeListener('todo:changed', hear)`);
  expect(await push('todo:changed')).toEqual([byName, last]);
  // Removing all by name also takes the listener that was just added through the member.
  await run(`appBridge.todos.onChanged(hear); appBridge.legacyIpc.removeAllListeners('todo:changed')`);
  expect(await push('todo:changed')).toEqual([last]);
  await run(`appBridge.removeListener('obsidian-import-started', hear)`);
  expect(await push('todo:changed')).toEqual([]);
});

test('the core calls functions of the page and reads its values', async () => {
  const { server } = pages;
  const flush = (reason: string, timeoutMs = PATIENCE_MS) =>
    server.callPage(windowId, 'flush', { reason }, timeoutMs);
  expect(await flush('close')).toEqual({ success: true, reason: 'close' });
  await expect(flush('fail')).rejects.toMatchObject({ reason: 'failed', message: '保存失败' });
  // This function never settles, so the short limit only keeps the test quick.
  await expect(flush('never', 300)).rejects.toMatchObject({ reason: 'timed-out' });
  // A value that can't be called is told apart from a function that fails.
  await expect(server.callPage(windowId, 'visibleNote', 0, PATIENCE_MS)).rejects.toMatchObject({
    reason: 'no-function',
  });
  expect(await server.readPageValue(windowId, 'visibleNote', PATIENCE_MS)).toBe(7);
  expect(await server.readPageValue(windowId, 'nothing', PATIENCE_MS)).toBeUndefined();
});

test('10,000 requests at once all come back to their callers', async () => {
  requests.answer.mockImplementation(async (_id, _channel, [index]) => {
    // Every third answer is late by up to 49 ms: request 3 waits while 4 is answered at once.
    // Answers thus come back out of order and have to be matched to their requests.
    if (index % 3 === 0) await sleep(index % 50);
    return index;
  });
  // Counts the answers that differ from the index they were asked with, so 0 means that none was
  // lost or mixed up.
  const wrong = `Promise.all(Array.from({ length: 10_000 }, (_, index) => appBridge.notes.getById(index)))
    .then((answers) => answers.filter((answer, index) => answer !== index).length)`;
  expect(await run(wrong)).toBe(0);
});

test('the page survives a lost connection, what was under way fails', async () => {
  // This one request stays open, so it is still waiting when the connection is cut. Later ones get
  // the echo again.
  requests.answer.mockReturnValueOnce(new Promise(() => {}));
  // The 0 at the end is what the evaluation returns; otherwise it would wait for the promise that
  // is meant to stay open.
  await run('window.underWay = appBridge.notes.getAll().catch(({ message }) => message); 0');
  // Cutting before the core has the request would test a different case.
  await expect.poll(() => requests.answer).toHaveBeenCalled();
  pages.cutConnections();
  expect(await run('underWay')).toBe('与程序的连接已断开');
  expect(await run('appBridge.notes.getAll(1)')).toEqual(['note:get-all', 1]);
  expect(await pages.server.readPageValue(windowId, 'visibleNote', PATIENCE_MS)).toBe(7);
});

test('without its window a page gives up', async () => {
  pages.server.dismissWindow(windowId);
  const request = `appBridge.notes.getAll().catch(({ message }) => message)`;
  // Asks anew each time, since the page may take a moment to notice that its window is gone.
  await expect.poll(() => run(request)).toBe('与程序的连接已断开');
});
