/*
 * Puts things into the rich text by paste, drop and drag, and checks the Markdown that is stored
 * as well as the elements on the page. The tests share one program, but before each of them a new
 * note is opened and emptied, so the caret stands in an empty text. The helper for pasting goes
 * through the real clipboard, the one for dropping sends an event made in the page, and the one
 * for reading saves by key first. Pictures are expected back as files under images, other files
 * under attachments.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type Program, startProgram } from '../../support/program';
import { RICH_TEXT } from '../../support/screens/editors';

/**
 * One picture serves the data addresses, the dropped files and the local server, so the same bytes
 * can be looked for wherever they end up.
 */
const PIXEL =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';
let program: Program;
let page: Page;
/**
 * Set anew before each test. The stored text is read from this note, whichever one is open.
 */
let noteId: number;

beforeAll(async () => {
  program = await startProgram({ env: { LC_ALL: 'zh_CN.UTF-8' } });
  page = program.page;
  await page.getByRole('listitem').first().waitFor();
});
afterAll(() => program.stop());

beforeEach(async ({ task }) => {
  // The id of the test gives each note a title of its own. The text leaves out the underscores,
  // which Markdown could read as marks.
  const note = JSON.stringify({ title: task.id, content: task.id.replaceAll('_', '') });
  noteId = await page.evaluate<number>(`appBridge.notes.create(${note}).then(({ data }) => data.id)`);
  await page.getByRole('listitem').getByText(task.id, { exact: true }).click();
  // This click waits for the words of the new note, so the two keys below empty it and not the
  // note that was open before.
  await text().getByText(JSON.parse(note).content).click();
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Backspace');
});

const text = () => page.locator(RICH_TEXT);

/**
 * The key does not tell when the save is done, so the tests often poll this.
 */
async function stored(): Promise<string> {
  await page.keyboard.press('Control+s');
  return page.evaluate<string>(`appBridge.notes.getById(${noteId}).then(({ data }) => data.content)`);
}

/** Through the clipboard of the system, and by the keys. */
async function paste(flavours: Record<string, string>, keys = 'Control+v'): Promise<void> {
  // The listener takes the copy event in the capture phase, before the editor can, and fills in
  // each flavour in place of the selection. It serves one event and is then gone, so later copies
  // work as usual.
  await page.evaluate(`{
    addEventListener('copy', (event) => {
      event.preventDefault();
      event.stopPropagation();
      for (const flavour of ${JSON.stringify(Object.entries(flavours))}) event.clipboardData.setData(...flavour);
    }, { once: true, capture: true });
    document.execCommand('copy');
  }`);
  await page.keyboard.press(keys);
}

/** Each file is a name and a type, and holds a picture of one pixel. */
function drop(files: readonly (readonly [string, string])[], html = ''): Promise<unknown> {
  // The drop lands near the start of the first paragraph, so the text must have one. The HTML is
  // set just when it is not empty.
  return page.evaluate(`{
    const dataTransfer = new DataTransfer();
    const bytes = Uint8Array.from(atob('${PIXEL}'), (letter) => letter.charCodeAt(0));
    for (const [name, type] of ${JSON.stringify(files)}) dataTransfer.items.add(new File([bytes], name, { type }));
    if (${JSON.stringify(html)}) dataTransfer.setData('text/html', ${JSON.stringify(html)});
    const line = document.querySelector('${RICH_TEXT} p');
    const { left, top } = line.getBoundingClientRect();
    line.dispatchEvent(new DragEvent('drop', { dataTransfer, clientX: left + 2, clientY: top + 5, bubbles: true, cancelable: true }));
  }`);
}

it('pastes Markdown as what it means, or as it stands when asked to', async () => {
  await paste({ 'text/plain': '# 标题\n- 一\n- 二' });
  await text().getByRole('heading', { name: '标题' }).waitFor();
  // The button takes back the meaning of the paste: the heading and the list become plain lines,
  // and their marks are stored with a backslash, so they stay plain when the note is read again.
  await page.getByRole('button', { name: '保持原文' }).click();
  // With Shift the dollars make no formula and the bare address no link.
  await paste({ 'text/plain': ' $x$ a.com' }, 'Control+Shift+v');
  await expect.poll(stored).toBe('\\# 标题\n\\- 一\n\\- 二 \\$x\\$ a.com');
});

it('lets nothing that is pasted run, and stores the pictures in it', async () => {
  // Each piece of the HTML tries to run this in its own way: by a click, a javascript address, a
  // script, a frame, a formula, and the loading or failing of a picture. One success would set
  // hasRun and show at the end.
  const run = 'window.hasRun = true';
  const html = [
    `<p onclick="${run}">前\n<a href="javascript:${run}" data-stored-href="javascript:${run}">链接</a></p>`,
    `<script>${run}</script><iframe srcdoc="<script>parent.hasRun = true</script>"></iframe>`,
    `<p><span data-type="math-inline" data-latex="\\href{javascript:${run}}{x}<img src=x onerror='${run}'>"></span></p>`,
    `<img src="data:image/png;base64,${PIXEL}" onload="${run}">`,
  ].join('');
  await paste({ 'text/html': html, 'text/plain': '前 链接' });
  await expect.poll(stored).toMatch(/^前 链接\n.*!\[\]\(images\/[^)]+\.png\)/s);
  await text().locator('img[src^="/app/images/"]').waitFor();
  // The click would follow the address of the link or run its handler, if either had come through.
  await text().getByText('链接').click();
  expect(await text().locator('script, iframe, [href], [onclick], [onload], [onerror]').count()).toBe(0);
  expect(await page.evaluate('window.hasRun')).toBeUndefined();
});

it('copies pictures whole for other programs, and pastes them by their file', async () => {
  await paste({ 'text/html': `<p>图</p><img src="data:image/png;base64,${PIXEL}">` });
  await expect.poll(stored).toMatch(/^图\n\n!\[\]\(images\/[^)]+\.png\)/);
  // The dot does not match a line break, so this is the one line with the picture, file name
  // included.
  const picture = /!.*/.exec(await stored())?.[0];
  await text().click();
  for (const keys of ['a', 'c']) await page.keyboard.press(`Control+${keys}`);
  const copied = `navigator.clipboard.read().then(([item]) => item.getType('text/html')).then((html) => html.text())`;
  // A path under images means nothing to another program, so the copied HTML has to carry the
  // bytes themselves.
  expect(await page.evaluate(copied)).toContain(`src="data:image/png;base64,${PIXEL}"`);
  // The first paste replaces the selected text and the second adds to it. The same line then
  // stands there twice, which splits the text into three parts; a picture stored under a new name
  // would not match.
  for (const keys of ['v', 'v']) await page.keyboard.press(`Control+${keys}`);
  await expect.poll(async () => (await stored()).split(picture ?? '').length).toBe(3);
});

it('keeps words that are dragged out of the text into another field', async () => {
  await page.keyboard.type('一句话');
  const search = page.getByPlaceholder('搜索笔记...').first();
  const middleOf = async (place: Locator) => {
    const { x, y, width, height } = (await place.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    // A line can be far wider than its words, so at most 80 pixels of it count, and the point lies
    // no more than 40 from its left edge.
    return [x + Math.min(width, 80) / 2, y + height / 2] as const;
  };
  const line = text().getByText('一句话');
  await line.click({ clickCount: 3 });
  const [x, y] = await middleOf(line);
  await page.mouse.move(x, y);
  await page.mouse.down();
  // A short move with the button down starts the drag, before the long way to the search field.
  await page.mouse.move(x + 20, y + 20, { steps: 5 });
  await page.mouse.move(...(await middleOf(search)), { steps: 10 });
  await page.mouse.up();
  await expect.poll(() => search.inputValue()).toBe('一句话');
  // A further key shows that the field really holds the words and goes on from them.
  await search.press('!');
  expect(await search.inputValue()).toBe('一句话!');
  // Emptied again so that the search cannot keep the notes of later tests out of the list.
  await search.fill('');
  expect(await stored()).toBe('一句话');
});

it('pastes by the context menu what the keys would', async () => {
  const choose = async () => {
    // Just paragraphs at the top level count, not those inside a table or a list.
    await text().locator('> p').last().click({ button: 'right' });
    await page.getByRole('menuitem', { name: /^粘贴/ }).click();
  };
  // The data is an expression for the page to work out, which is why the HTML below comes with
  // quotes of its own.
  const write = (flavour: string, data: string) =>
    page.evaluate(
      `navigator.clipboard.write([new ClipboardItem({ '${flavour}': new Blob([${data}], { type: '${flavour}' }) })])`,
    );
  await write('image/png', `Uint8Array.from(atob('${PIXEL}'), (letter) => letter.charCodeAt(0))`);
  await choose();
  await expect.poll(stored).toMatch(/^!\[[^\]]+\]\(images\/[^)]+\.png\)/);
  await write('text/html', `'<b>a</b><table><tr><td>b</td><td>c</td></tr></table>'`);
  await choose();
  await expect.poll(stored).toMatch(/\*\*a\*\*\n\n\| b \| c \|/);
});

it('asks for the pictures of web pages without saying for whom', async () => {
  const senders: (string | undefined)[] = [];
  // Notes the referer of each request. Port 0 lets the system choose a free port, which can be
  // read once the server listens.
  const host = createServer(({ headers }, answer) => {
    senders.push(headers.referer);
    answer.writeHead(200, { 'Content-Type': 'image/png' }).end(Buffer.from(PIXEL, 'base64'));
  }).listen(0, '127.0.0.1');
  await once(host, 'listening');
  const { port } = host.address() as AddressInfo;
  await paste({ 'text/html': `<p>文章</p><img src="http://127.0.0.1:${port}/a.png">`, 'text/plain': '文章' });
  // One entry that is undefined means that the picture was asked for once, and without a referer.
  await expect.poll(() => senders).toEqual([undefined]);
  host.close();
});

it('inserts what was stored, and says so of what was not', async () => {
  // The picture behind this blob address cannot be read. The paste is then given up as a whole:
  // the user gets a message, and not even the words go in.
  await paste({ 'text/html': '<p>丢失</p><img src="blob:https://example.org/gone">' });
  await page.getByText('图片持久化失败，未插入临时图片：临时图片无法读取').waitFor();
  await expect.poll(stored).toBe('');

  await drop([], `<p>拖来</p><img src="data:image/png;base64,${PIXEL}">`);
  await expect.poll(stored).toMatch(/^拖来\n\n!\[\]\(images\//);
  // The PNG becomes the second picture in the text, after the one dropped above, hence nth(1)
  // below. The other two become attachments that can be opened, the TIFF too, although its type is
  // that of an image.
  await drop([
    ['a.png', 'image/png'],
    ['报告.zip', 'application/zip'],
    ['扫描.tiff', 'image/tiff'],
  ]);
  for (const name of ['报告.zip', '扫描.tiff']) await text().getByTitle(`打开 ${name}`).waitFor();
  await text().locator('img[src^="/app/images/"]').nth(1).waitFor();
  await expect.poll(stored).toMatch(/!\[报告\.zip\]\(attachments\/[\da-f]{40}\.zip\)/);
});

it('writes on behind a table that is the first thing in a new note', async () => {
  // This makes a note other than the one in noteId, so the test looks at the page and not at the
  // stored text.
  await page.keyboard.press('Control+n');
  await page.locator(`${RICH_TEXT}:focus`).waitFor();
  await paste({ 'text/html': '<table><tr><td>一</td><td>二</td></tr></table>', 'text/plain': '一\t二' });
  await text().locator('table').waitFor();
  // The words must go into a paragraph behind the table and not into its last cell, although the
  // note had nothing below the table.
  await page.keyboard.type('三四');
  await expect.poll(() => text().locator('> p').allTextContents()).toEqual(['三四']);
  expect(await text().locator('td').allTextContents()).toEqual(['一', '二']);
});
