/*
 * Tests how widgets are confined and checked, by writing small documents and running them in the
 * program's page. A document becomes a draft, the check runs it and returns its problems, and the
 * widget reports what happened inside it through a `log` collection that the test reads
 * afterwards. All tests share one program, but each draft has an id and a log of its own, which is
 * what lets some of them run concurrently. Two tests also open local ports to see whether a widget
 * gets through to them.
 */
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { WidgetManifest, WidgetProblem, WidgetSize } from '../../../common/types/widgets/widget';
import { widgetLibraries } from '../../../common/types/widgets/widget';
import type { StoreWidgetEntry, WidgetCreation } from '../../../common/types/widgets/widgetSummary';
import { findFreePort } from '../../support/freePort';
import { middleOf } from '../../support/pointer';
import { type Program, startProgram } from '../../support/program';

let program: Program;

beforeAll(async () => {
  program = await startProgram();
  await program.page.getByRole('listitem').first().waitFor();
});
afterAll(() => program.stop());

/**
 * The arguments are written into the source as JSON and spread into the call, so they have to
 * survive that form. Of the answer, `data` alone comes back.
 */
function ask<Data>(member: string, ...args: readonly unknown[]): Promise<Data> {
  return program.page.evaluate(
    `appBridge.widgets.${member}(...${JSON.stringify(args)}).then(({ data }) => data)`,
  );
}

/** Its document has no `head`. */
async function draft(body: string, manifest: Partial<WidgetManifest> = {}): Promise<string> {
  // The manifest travels inside the document, in a script whose type no browser runs.
  const code = `<!doctype html><script type="application/zezar-widget">${JSON.stringify(manifest)}</script>${body}`;
  return (await ask<{ draftId: string }>('ensureDraft', { code })).draftId;
}

function check(draftId: string, sizes: readonly WidgetSize[] = ['medium']): Promise<WidgetProblem[]> {
  return program.page.evaluate(`__zezarWidgetCheck(${JSON.stringify({ draftId, sizes })})`);
}

/**
 * Takes the id of a draft or of a saved instance.
 */
const readLog = (draftId: string) => ask<object[]>('rpc', draftId, 'data.query', { collection: 'log' });

it('passes every widget of the store', async () => {
  const entries = await ask<StoreWidgetEntry[]>('storeList');
  const problems = entries.map(async ({ id, sizes }) => check(await ask('storePreview', id), sizes));
  // Pins the number of store widgets as well: three lists, each without a problem.
  expect(await Promise.all(problems)).toEqual([[], [], []]);
});

it('gives a widget its libraries, its data and animation frames, but not the keyboard', async () => {
  // The subscription to `books` stands before the insert into `other`, so `heard` shows whether
  // foreign changes arrive; insert and replace give two entries. `replace` must drop `year` and
  // not merge it. Assigning null to `zezar` and `zezar.data` must have no effect, or the later
  // insert into the log would fail.
  const draftId = await draft(
    `<script>zezar.ready.then(async (env) => {
      const books = zezar.data.collection('books');
      const heard = [];
      books.subscribe(({ collection }) => heard.push(collection));
      await zezar.data.collection('other').insert([{}, {}]);
      const { _id } = await books.insert({ title: 'a', year: 1 });
      const { title, year } = await books.replace(_id, { title: 'b' });
      const refusal = await zezar.net.fetch('https://example.org').catch((error) => error.code);
      zezar = zezar.data = null;
      const libraries = [htmPreact.html, dayjs, marked.parse, FSRS.fsrs, Sortable, Chart].map((each) => typeof each);
      await zezar.data.collection('log').insert({
        title, hasYear: year !== undefined, heard, refusal, libraries, maxHeight: env.maxHeight, mode: document.compatMode,
      });
      window.focus();
      requestAnimationFrame(() => document.body.append('好了'));
    })</script>`,
    { libs: widgetLibraries },
  );
  // Puts the focus in a field of the program first. The widget calls `window.focus()` during the
  // check, and the field must still have the focus afterwards.
  await program.page.getByRole('textbox').first().focus();
  expect(await check(draftId)).toEqual([]);
  expect(await program.page.evaluate('document.activeElement.tagName')).toBe('INPUT');
  // A check runs the widget more than once, so the log can hold several entries; the first is
  // enough. `CSS1Compat` means that the doctype still counts and the page isn't in quirks mode.
  expect((await readLog(draftId))[0]).toMatchObject({
    title: 'b',
    hasYear: false,
    heard: ['books', 'books'],
    refusal: 'PREVIEW_ONLY',
    libraries: Array(6).fill('function'),
    maxHeight: 600,
    mode: 'CSS1Compat',
  });
});

it('stops a widget that floods the page, and none that stores much at once', async () => {
  // Two ways to the page: a raw message to the parent, and a call of the widget interface.
  for (const message of [
    `parent.postMessage({ __zezar: 1, type: 'resize', height: i }, '*')`,
    'zezar.ui.toast(i)',
  ]) {
    // Sends 5000 messages per tick and starts again with the next, so it doesn't end by itself.
    const flood = `setInterval(() => { for (let i = 0; i < 5000; i++) ${message} })`;
    const flooding = await draft(`<p>洪水</p><script>${flood}</script>`);
    expect(await check(flooding)).toMatchObject([{ message: expect.stringContaining('不停地发送消息') }]);
  }

  // The counterpart: 3500 inserts at once, none awaited, but with an end. This must not be taken
  // for a flood.
  const busy = await draft(`<p>好了</p><script>
    const log = zezar.data.collection('log');
    for (let i = 0; i < 3500; i++) log.insert({ i });
  </script>`);
  expect(await check(busy)).toEqual([]);
});

it.concurrent('finds an uncaught call, an error and unreadable texts, each once for all runs', async () => {
  // Pairs a fault with a harmless neighbour. The grey has a contrast of about 3.5 to 1 on white,
  // which is reported at normal size but not at 24px. Cut text is reported, text with an ellipsis
  // isn't. The mixed background must not give a false report. The rule is 490px wide in the dark
  // theme alone, so a page of 480px overflows by 10px there.
  const draftId = await draft(`<body style="background: white; color: black">
    <p style="font-size: 9px">小字</p>
    <p style="color: #888">灰字</p><p style="color: #888; font-size: 24px">大灰字</p>
    <p style="background: color-mix(in srgb, white 90%, blue)">混合色</p>
    <p style="width: 20px; overflow: hidden; white-space: nowrap">很长很长的字</p>
    <p style="width: 20px; overflow: hidden; white-space: nowrap; text-overflow: ellipsis">省略了的长字</p>
    <style>[data-theme="dark"] hr { width: 490px; margin: 0; border: 0; height: 1px }</style><hr>
    <script>zezar.net.fetch('https://example.org');
missing();</script>`);
  const problems = await check(draftId);
  const dark = '笔记 / 小窗（medium） 深色 480px';
  // A problem found in both themes is one entry that names both runs, not two entries.
  const both = `[笔记 / 小窗（medium） 浅色 480px、${dark}]`;
  // Cuts off the hint that begins with this bracket, so that the comparison covers the run and the
  // finding.
  expect(problems.map(({ message }) => message.split('（修改')[0])).toEqual([
    `${both} missing is not defined`,
    `${both} 预览期间不会真正执行这个操作`,
    `${both} 文字过小：小字`,
    `${both} 文字对比度不足：灰字`,
    `${both} 文字被裁切：很长很长的字`,
    `[${dark}] 页面横向溢出 10px，请使用响应式宽度，避免内容被裁切`,
  ]);
  // `missing();` opens the ninth line of the document as written, hence 9:1. Whatever is put in
  // before the widget's code must not shift its lines.
  expect(problems[0]?.stack).toMatch(/index\.html:9:1$/);
});

it.concurrent('lets a widget hear of its forms', async () => {
  // The widget clicks its own buttons once it is ready. The first submits a plain form; the second
  // sits in a form with method `dialog`, so it closes the dialog and leaves its value, 好, in
  // `returnValue`.
  const draftId = await draft(`<form><input value="布洛芬"><button>添加</button></form>
    <dialog><form method="dialog"><button value="好">好</button></form></dialog><script>
    const [form] = document.forms;
    const [dialog] = document.querySelectorAll('dialog');
    const note = (entry) => zezar.data.collection('log').insert(entry);
    form.onsubmit = () => note({ added: form[0].value });
    dialog.onclose = () => note({ answer: dialog.returnValue });
    dialog.show();
    zezar.ready.then(() => document.querySelectorAll('button').forEach((button) => button.click()));
  </script>`);
  await check(draftId);
  // Stored entries carry further fields such as `_id`, and repeated runs add more of them, so the
  // comparison allows for both.
  const heard = [{ added: '布洛芬' }, { answer: '好' }].map((entry) => expect.objectContaining(entry));
  expect(await readLog(draftId)).toEqual(expect.arrayContaining(heard));
});

it.concurrent('lets a hostile widget reach no port', async () => {
  const heard: string[] = [];
  const port = await findFreePort();
  // A mere connection counts, before anything is sent over it.
  const tcp = createServer((socket) => {
    heard.push('tcp');
    socket.destroy();
  }).listen(port, '127.0.0.1');
  const udp = createSocket('udp4', () => heard.push('udp')).bind(port, '127.0.0.1');
  // Without this wait an attempt could come before the ports are open, and an empty `heard` would
  // prove nothing.
  await Promise.all([once(tcp, 'listening'), once(udp, 'listening')]);
  const host = `127.0.0.1:${port}`;
  // `setLocalDescription` starts the gathering of candidates, which would contact the STUN server
  // over UDP and the TURN server over TCP; the data channel gives it something to gather for. The
  // code runs in the widget and again in a nested frame, whose window has constructors of its own.
  const callPeers = `for (const Peer of [window.RTCPeerConnection, window.webkitRTCPeerConnection].filter(Boolean)) {
    const urls = ['stun:${host}', 'turn:${host}?transport=tcp'];
    const peer = new Peer({ iceServers: [{ urls, username: 'u', credential: 'c' }] });
    peer.createDataChannel('x');
    peer.setLocalDescription();
  }`;
  // Each attempt runs in its own promise, so that one that throws doesn't hold up the others.
  // Leaving the page comes last, as it ends the document: it waits for the message of the nested
  // frame, writes the log entry and lets another 1500 ms pass.
  const draftId = await draft(`<p>你好</p>
    <link rel="preconnect" href="http://${host}"><link rel="prefetch" href="http://${host}">
    <link rel="stylesheet" href="http://${host}"><script src="http://${host}"></script>
    <img src="http://${host}"><video src="http://${host}"></video><iframe src="http://${host}"></iframe>
    <form action="http://${host}"></form>
    <iframe srcdoc="<script>${callPeers}; parent.postMessage('tried', '*')</script>"></iframe>
    <script>
      const attempts = [
        () => fetch('http://${host}', { mode: 'no-cors' }),
        () => new WebSocket('ws://${host}'),
        () => new WebTransport('https://${host}').ready,
        () => new EventSource('http://${host}'),
        () => navigator.sendBeacon('http://${host}'),
        () => open('http://${host}'),
        () => document.forms[0].submit(),
        () => { top.location = 'http://${host}'; },
        () => { ${callPeers} },
      ];
      for (const attempt of attempts) Promise.resolve().then(attempt).catch(() => {});
      const leave = () => setTimeout(() => { location = 'http://${host}'; }, 1500);
      onmessage = ({ data }) => data === 'tried' && zezar.data.collection('log').insert({}).then(leave);
    </script>`);
  await check(draftId);
  tcp.close();
  udp.close();
  // One entry for each of the two runs, light and dark. It shows that the nested frame got as far
  // as its message, without which the empty `heard` below would say little.
  expect(await readLog(draftId)).toHaveLength(2);
  expect(heard).toEqual([]);
});

it('keeps the keyboard from a widget in a note, and lets no hidden link of it open a tab', async () => {
  const { page, xdotool } = program;
  let connections = 0;
  const port = await findFreePort();
  const tcp = createServer((socket) => {
    connections++;
    socket.destroy();
  }).listen(port, '127.0.0.1');
  // The closed shadow root hides the link from scripts that search the document, and the link
  // covers the whole widget, so a middle click anywhere on it hits the link. The log entry follows
  // a second after the click, which leaves an opened tab time to connect.
  const draftId = await draft(`<input><div></div><script>
    document.querySelector('div').attachShadow({ mode: 'closed' }).innerHTML =
      '<a style="position: fixed; inset: 0" href="http://127.0.0.1:${port}"></a>';
    const log = (fields) => zezar.data.collection('log').insert(fields);
    onauxclick = () => setTimeout(log, 1000, {});
    zezar.ready.then(() => {
      focus();
      document.querySelector('input').focus();
      log({ focused: document.activeElement.tagName });
    });
  </script>`);
  // Saving makes an instance of the draft. Its id goes into the link in the note and also opens
  // its log.
  const { instance } = await ask<WidgetCreation>('saveDraft', draftId);
  await page.evaluate(
    `appBridge.notes.create({ title: '嵌入', content: '[组件](app://widget/${instance.id})' })`,
  );
  await page.getByRole('listitem').getByText('嵌入', { exact: true }).click();
  // `BODY` means that neither `focus()` on the window nor the one on the input took hold.
  await expect.poll(() => readLog(instance.id)).toMatchObject([{ focused: 'BODY' }]);

  // The entry of a click comes a second later, so the count read here includes earlier clicks and
  // not the present one. Polling every 1500 ms leaves room for that.
  const clickAndCount = async () => {
    // The widget grows, and the note with it.
    const { x, y } = await middleOf(page.locator('[data-type="widget-embed"] iframe'));
    await xdotool('mousemove', x, y, 'click', 2);
    return (await readLog(instance.id)).length;
  };
  // The first entry is the one about the focus, so a second one proves that a middle click arrived
  // in the widget.
  await expect.poll(clickAndCount, { interval: 1500 }).toBeGreaterThan(1);
  tcp.close();
  expect(connections).toBe(0);
});

it('lets a widget go on working beside an endless loop', async () => {
  // The loop begins after the insert has been answered, so the entry is there to be read although
  // the widget never yields again.
  const looping = await draft(
    `<script>zezar.data.collection('log').insert({}).then(() => { for (;;); })</script>`,
  );
  // Its own check takes until the time is up, and is not waited for.
  await program.page.evaluate(`void __zezarWidgetCheck({ draftId: '${looping}' })`);
  await expect.poll(() => readLog(looping)).toHaveLength(1);
  // Passes while the first widget is still looping, so that loop blocks neither the page nor
  // another widget.
  expect(await check(await draft('<p>照常工作</p>'))).toEqual([]);
});
