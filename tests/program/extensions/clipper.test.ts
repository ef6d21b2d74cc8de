/*
 * Clips pages of a locally served book into notes, once through the MCP address of the program and
 * once with the browser extension. The program's local server must be running first, so beforeAll
 * waits for its status, whose port and extension folder the tests then use. Results are read back
 * as notes over the bridge, newest first, and the second test counts on the order in which it made
 * its clips.
 */
import { existsSync } from 'node:fs';
import { createServer } from 'node:http';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import { chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { ClipperStatus } from '../../../common/types/plugins/ingress';
import { listenOnFirstFree, PORTS } from '../../../core/services/clipper/ingress/listen';
import { findBrowser } from '../../../core/shell/thread/browser/findBrowser.mjs';
import { serveDebianReference } from '../../support/peers/debianReference';
import { callMcpTool } from '../../support/peers/mcpClient';
import { type Program, startProgram } from '../../support/program';
import { waitFor } from '../../support/waitFor';
import { waitForBridge } from '../../support/waitForBridge';

/**
 * Not fixed after the start: findStatus may replace it with a new program, so it has to be read
 * afresh at each use.
 */
let program: Program;
let book: Awaited<ReturnType<typeof serveDebianReference>>;
let status: ClipperStatus;

/**
 * Turns an error in the answer into an exception, which lets a test expect a rejection.
 */
async function ask<Data>(member: string, ...args: unknown[]): Promise<Data> {
  const answer: { data: Data; error?: string } = await program.page.evaluate(
    `appBridge.${member}(...${JSON.stringify(args)})`,
  );
  if (answer.error) throw new Error(answer.error);
  return answer.data;
}

/**
 * The meta field is a JSON string and is searched as text. Higher ids come first, so the latest
 * clip is at index 0.
 */
async function listClips(): Promise<NoteRecord[]> {
  const { notes } = await ask<{ notes: NoteRecord[] }>('notes.getAll');
  return notes.filter(({ meta }) => meta?.includes('"type":"clip"')).sort((a, b) => b.id - a.id);
}

/** Programs that run side by side share five ports, and one that finds none never looks again. */
async function findStatus(): Promise<ClipperStatus | undefined> {
  // The message in the output means that no port was free. A new start looks again, and undefined
  // as the answer keeps waitFor asking.
  if (program.output().includes('端口均被占用')) {
    await program.stop();
    program = await startProgram();
  }
  await waitForBridge(program.page);
  const now = await ask<ClipperStatus>('clipper.status');
  return now.running ? now : undefined;
}

/** Another user's program, which passes for Zezar by handing on every question. Answers the secrets that it got. */
async function listenInBetween(): Promise<readonly string[]> {
  const secrets: string[] = [];
  const server = createServer(async (request, response) => {
    const { method, url, headers } = request;
    // Authorization is named beside the star because the wildcard does not cover that header.
    response
      .setHeader('Access-Control-Allow-Origin', '*')
      .setHeader('Access-Control-Allow-Headers', '*, Authorization');
    // Preflight questions are answered here and not handed on, so they never count as secrets.
    if (method === 'OPTIONS') return void response.end();
    const body = await text(request);
    // Empty strings are dropped, so a plain question such as a ping leaves the list empty.
    secrets.push(...[headers.authorization ?? '', body].filter(Boolean));
    // The headers are not passed on. An empty body becomes undefined, because fetch throws on a
    // GET request that has one, even an empty string.
    const answer = await fetch(`http://127.0.0.1:${status.port}${url}`, { method, body: body || undefined });
    response.writeHead(answer.status).end(await answer.text());
  });
  await listenOnFirstFree(server, PORTS);
  // Closing alone would wait for connections that are kept alive, so they are cut as well.
  onTestFinished(() => void server.close().closeAllConnections());
  return secrets;
}

beforeAll(async () => {
  [program, book] = await Promise.all([startProgram(), serveDebianReference()]);
  // The long limit leaves time for other programs to give up a port and for several new starts.
  status = await waitFor('the ingress server', findStatus, 150_000);
});
afterAll(() => Promise.all([program.stop(), book.stop()]));

it('clips a real chapter in GB18030 for an MCP client, with tables and pictures', async () => {
  const { token } = await ask<{ token: string }>('clipper.issueToken');
  const address = new URL(`http://127.0.0.1:${status.port}/mcp`);
  const requestInit = { headers: { Authorization: `Bearer ${token}` } };
  const client = new Client({ name: 'test', version: '1' });
  await client.connect(new StreamableHTTPClientTransport(address, { requestInit }));
  onTestFinished(() => client.close());
  expect((await client.listTools()).tools).toHaveLength(18);

  await callMcpTool(client, 'clip_url', { url: `${book.url}/gb18030.html` });
  // The refused PDF must not leave a note behind, which the empty rest of the list shows next.
  await expect(ask('clipper.clipUrl', `${book.url}/debian-reference.zh-cn.pdf`)).rejects.toThrow('暂不支持');
  const [note, ...others] = await listClips();
  expect(others).toEqual([]);
  expect(note?.title).toContain('认证和访问控制');
  expect(note?.content).toMatch(/^\| 文件 \| 权限 \|.*\n\| --- /m);
  // With the flags m and s, ^ fits at each line and the dot crosses lines, so both headings must
  // be there, in this order and at levels 2 and 3.
  expect(note?.content).toMatch(/^## 4\.1\..*^### 4\.6\.1\./ms);
  // Takes the path of the first picture in the note. Without one, the word none stands in and the
  // file check fails.
  const picture = /\]\((images\/.+?)\)/.exec(note?.content ?? '')?.[1] ?? 'none';
  expect(existsSync(path.join(program.userDataFolder, picture))).toBe(true);
});

it('pairs the installed extension, clips in three ways and asks to pair again', async () => {
  // Listens before the browser starts, so the extension can come upon it when it looks for the
  // program.
  const secrets = await listenInBetween();
  // The empty path gives a temporary profile. Playwright turns extensions off by default, so that
  // argument is taken out, and the headless mode is chosen by hand.
  const browser = await chromium.launchPersistentContext('', {
    executablePath: findBrowser(),
    headless: false,
    args: ['--headless=new', `--load-extension=${status.extensionDir}`],
    ignoreDefaultArgs: ['--disable-extensions'],
  });
  onTestFinished(() => browser.close());
  const worker = await waitFor('the extension', () => browser.serviceWorkers()[0]);
  const [popup, tab] = [await browser.newPage(), await browser.newPage()];
  // The popup is loaded as an ordinary page here. The book's tab is brought to the front first, so
  // that it is the active one which the extension clips.
  const openPopupOver = async (file: string) => {
    await tab.goto(`${book.url}/${file}`);
    await tab.bringToFront();
    await popup.goto(new URL('popup.html', worker.url()).href);
  };
  const clip = async (answer: string) => {
    await popup.getByRole('button', { name: '剪藏', exact: true }).press('Enter');
    await popup.getByText(answer).waitFor();
  };

  await openPopupOver('pr01.zh-cn.html');
  // Asked from the page itself, not from the extension. The browser must keep the answer from a
  // foreign page, so the fetch has to reject.
  const ping = `fetch('http://127.0.0.1:${status.port}/v1/ping').then(() => 'answered', () => 'refused')`;
  expect(await tab.evaluate(ping)).toBe('refused');
  await popup.getByLabel('配对码').fill((await ask<{ code: string }>('clipper.createPairingCode')).code);
  await popup.getByRole('button', { name: '配对' }).press('Enter');
  await popup.getByLabel('标签').fill('手册');
  // Only the browser gets this one, as behind a login, and only the page knows what it has drawn.
  await tab.route('**/members', (route) => route.fulfill({ contentType: 'image/png', body: 'picture' }));
  // Here the layout lies in the styles and not in the tags: small elements stand as blocks and a
  // div is preformatted. The clip must follow what is seen, which gives a line break between 甲 and
  // 乙 and a fenced block for the code.
  await tab.evaluate(`document.querySelector('.toc ~ p').insertAdjacentHTML('afterend',
    '<p><img alt="内网" width="0" src="members"></p><p><canvas aria-label="图表"></canvas></p>' +
    '<style>img { width: 9px } small { display: block } .code { white-space: pre; font-family: Courier }</style>' +
    '<p><small>甲</small><small>乙</small></p><div class="code"><b>if</b> a:\\n  b()</div>')`);
  await tab.evaluate(
    `document.head.insertAdjacentHTML('beforeend', '<meta property="og:title" content="自序">')`,
  );
  await clip('已剪藏：自序');
  // The same page a second time makes no new note. The list of four further down would be shifted
  // otherwise.
  await clip('已经剪藏过');

  await tab.evaluate("getSelection().selectAllChildren(document.querySelector('pre'))");
  const choose = (click: object) =>
    worker.evaluate(`chrome.tabs.query({ active: true }).then(([tab]) =>
      chrome.contextMenus.onClicked.dispatch(${JSON.stringify(click)}, tab))`);
  // The text of the click is only x, but the note must hold the whole fenced block, so the
  // selection is read from the page.
  await choose({ selectionText: 'x' });
  await tab.getByText('已剪藏').waitFor();
  // As for a frame of another site, which the extension cannot read.
  await choose({ selectionText: 'a <b>', frameId: 99 });
  // With an unreadable frame only the text of the click is left. Its < must be escaped, so that a
  // <b> stays text and does not become markup.
  await expect.poll(async () => (await listClips())[0]?.content).toMatch(/\n\na \\<b>$/);

  await openPopupOver('apa.zh-cn.html');
  await popup.getByLabel('书签').waitFor();
  await popup.getByLabel('书签').press('Space');
  await clip('已剪藏');
  // Newest first: the bookmark, the clip from the frame, which was checked above, the selected
  // block and the article. The chapter from the first test comes after these.
  const [bookmark, , selection, article] = await listClips();
  expect(bookmark).toMatchObject({ tags: '剪藏', meta: expect.stringContaining('"kind":"bookmark"') });
  expect(selection?.content).toMatch(/\d\n\n```\n[^`]+```$/);
  expect(article?.tags).toBe('手册');
  expect(article?.content).toMatch(
    /!\[内网]\(images\/.+\.png\)\n\n!\[图表]\(images\/.+\.png\)\n\n甲 +\n乙\n\n```\nif a:\n {2}b\(\)\n```\n/,
  );

  const { clients } = await ask<ClipperStatus>('clipper.status');
  // Takes away the access of the last client in the list. The popup learns of it only at its next
  // clip, and must then show the field for the code again.
  await ask('clipper.revokeClient', clients.at(-1)?.id);
  await clip('配对已失效');
  expect(await popup.getByLabel('配对码').isVisible()).toBe(true);
  // Checked at the end, after pairing, clipping and revoking: the program in between got neither
  // an authorization header nor a body in all that time.
  expect(secrets).toEqual([]);
});
