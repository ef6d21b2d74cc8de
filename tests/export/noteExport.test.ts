/*
 * Exports notes as HTML, PDF and a zip bundle through the real export handler and opens the
 * results again to see whether they can be used. `save` queues the target path for the recorded
 * save dialog, sends the request and answers the path. The recorded shell's printer is replaced by
 * a real `ExportBrowser`, while a second browser, `reader`, plays the person who opens the pages.
 * The last tests check the layout of wide formulas and tables, on which the printed pages depend.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { inflateSync } from 'node:zlib';
import { type Browser, chromium, type Page } from 'playwright-core';
import { PNG } from 'pngjs';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { registerExportHandlers } from '../../core/ipc/files/exportHandlers';
import { useTestPages } from '../../core/ipc/testPages';
import { readZip } from '../../core/services/exports/testZip';
import { ExportBrowser } from '../../core/shell/thread/browser/exportBrowser';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { FIT_WIDE_PARTS } from '../../core/shell/thread/browser/fitWideParts';
import { inProject } from '../../scripts/paths.mjs';

/**
 * The width of 30 returns in `expectToBeReadable`: a picture that was not loaded has a natural
 * width of 0.
 */
const PICTURE = PNG.sync.write(new PNG({ width: 30, height: 20 }));
const FILES = {
  'attachments/1111.txt': '甲方的报告',
  'attachments/2222.txt': '乙方的报告',
  'audio/rec_1.webm': '录音',
  'images/1_a.png': PICTURE,
};
/**
 * Two cards share a name but not a file, so links must not go by name. The file of the last card
 * is not in `FILES` and counts as missing.
 */
const CARDS = [
  { ref: 'attachments/1111.txt', name: '报告.txt' },
  { ref: 'attachments/2222.txt', name: '报告.txt' },
  { ref: 'audio/rec_1.webm', name: '会议录音' },
  { ref: 'attachments/3333.txt', name: '丢失的.txt' },
];
const MARKDOWN = [
  '# 会议记录',
  '![白板](images/1_a.png)',
  ...CARDS.map(({ ref, name }) => `![${name}](${ref})`),
];

/** As the page prepares it: with its pictures inside, and a card for each attachment. */
const makeHtml = (makeCard: (name: string, id: number) => string) => `<!DOCTYPE html>
<html lang="zh-CN"><head><meta charset="utf-8"><title>会议记录</title></head><body><h1>会议记录</h1>
<p>今天决定：文字必须可以选择。</p><img alt="白板" src="data:image/png;base64,${PICTURE.toString('base64')}">
${CARDS.map(({ name }, id) => `<p>${makeCard(name, id)}</p>`).join('\n')}</body></html>`;
const PLAIN_HTML = makeHtml((name) => `<span>${name}</span>`);
/**
 * The id in each link is the card's place in `CARDS`; the bundle test sends the same numbers with
 * its attachments.
 */
const LINKED_HTML = makeHtml((name, id) => `<a href="zezar-attachment://${id}">${name}</a>`);

const pages = useTestPages(registerExportHandlers);
const exporter = new ExportBrowser();
let browser: Browser;
let reader: Page;
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: findBrowser() });
  reader = await browser.newPage();
});
afterAll(async () => {
  await exporter.close();
  await browser.close();
});
beforeEach(() => {
  vi.spyOn(pages.recording.shell.printer, 'toPdf').mockImplementation((html) => exporter.toPdf(html));
  for (const [name, content] of Object.entries(FILES)) place(pages.folder, name, content);
});

/**
 * Serves both for the attachments of a test and for unpacking a zip. Names may contain subfolders,
 * which are made as needed.
 */
function place(folder: string, name: string, content: string | Uint8Array): void {
  const file = path.join(folder, name);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, content);
}

async function save(fileName: string, document: object): Promise<string> {
  const target = path.join(pages.folder, fileName);
  // The answer has to be queued before the request, which opens the save dialog.
  pages.recording.dialogs.saveAnswers.push(target);
  const answer = await pages.ask('note:export-document', { title: '会议记录', ...document });
  expect(answer).toMatchObject({ success: true, filePath: target });
  return target;
}

async function expectToBeReadable(html: string): Promise<void> {
  await reader.goto(pathToFileURL(html).href);
  expect(await reader.textContent('h1')).toBe('会议记录');
  expect(await reader.evaluate('document.images[0].naturalWidth')).toBe(30);
}

/** What the letters of a PDF file mean, for those who search and copy: a mere picture of a text has none. */
function readLetters(pdf: Buffer): string {
  // Latin-1 turns each byte into one character, so positions found in the string are also
  // positions in the buffer.
  const file = pdf.toString('latin1');
  const contents = [...file.matchAll(/stream\r?\n/g)].map(({ index, 0: { length } }) => {
    const packed = pdf.subarray(index + length, file.indexOf('endstream', index));
    // 0x78 is the usual first byte of zlib data. Other streams are left out, because `inflateSync`
    // would throw on them.
    return packed[0] === 0x78 ? inflateSync(packed).toString('latin1') : '';
  });
  // "<05> <4F1A>" tells one letter, "<05> <07> <4F1A>" three that follow each other.
  const entries = contents
    .filter((content) => content.includes('begincmap'))
    .flatMap((content) => [...content.matchAll(/^<(\w+)> (?:<(\w+)> )?<(\w{4})>$/gm)]);
  // An entry without a second code stands for one letter, as `last` falls back to `first`. "<05>
  // <07> <4F1A>" gives 7 - 5 + 1 = 3 letters: 4F1A, 4F1B and 4F1C.
  const letters = entries.flatMap(([, first = '', last = first, code = '']) => {
    const length = Number.parseInt(last, 16) - Number.parseInt(first, 16) + 1;
    return Array.from({ length }, (_, index) => String.fromCharCode(Number.parseInt(code, 16) + index));
  });
  // Fonts may map a glyph to a look-alike such as a Kangxi radical; NFKC turns these into the
  // ordinary characters.
  return letters.join('').normalize('NFKC');
}

function expectToBeSelectable(pdf: Buffer): void {
  const letters = readLetters(pdf);
  // Compares the list of missing letters with an empty one, so that a failure names them.
  expect([...'会议记录今天决定文字必须可以选择'].filter((letter) => !letters.includes(letter))).toEqual([]);
}

it('exports a page that any browser shows', async () => {
  await expectToBeReadable(await save('会议.html', { format: 'html', html: PLAIN_HTML }));
});

it('exports a PDF whose Chinese text can be selected', async () => {
  expectToBeSelectable(readFileSync(await save('会议.pdf', { format: 'pdf', html: PLAIN_HTML })));
});

it('exports a bundle whose links work wherever it is unpacked', async () => {
  const attachments = CARDS.map((card, id) => ({ id, ...card }));
  const markdown = MARKDOWN.join('\n\n');
  const zip = await save('会议.zip', { format: 'bundle', html: LINKED_HTML, markdown, attachments });
  // The space and the `#` are there on purpose: in a link that is not encoded, `#` would start a
  // fragment and cut the path off.
  const folder = path.join(pages.folder, '解压 #1');
  for (const [name, content] of readZip(zip)) place(folder, name, content);

  await expectToBeReadable(path.join(folder, '会议记录.html'));
  // `href` gives the resolved address, so relative links come out as full file URLs within the
  // unpacked folder.
  const links = await reader.evaluate<string[]>('[...document.links].map(({ href }) => href)');
  const linked = links.map((link) =>
    link.endsWith('#missing-attachment') ? null : readFileSync(fileURLToPath(link), 'utf8'),
  );
  expect(linked).toEqual(['甲方的报告', '乙方的报告', '录音', null]);
  // `nth` counts from 0, so this is the second of the two links that are both called 报告.txt.
  await reader.click('a >> nth=1');
  expect(await reader.textContent('body')).toBe('乙方的报告');

  const text = readFileSync(path.join(folder, '会议记录.md'), 'utf8');
  // `\S+` matches only links without spaces, so one that was not encoded would be absent from the
  // list and fail the next check.
  const named = [...text.matchAll(/\]\((\S+)\)$/gm)].map(([, link = '']) => decodeURIComponent(link));
  // The picture comes first, then the four cards; the last is the attachment that was missing from
  // the start.
  expect(named.map((name) => existsSync(path.join(folder, name)))).toEqual([true, true, true, true, false]);
  expectToBeSelectable(readFileSync(path.join(folder, '会议记录.pdf')));
  expect(readFileSync(path.join(folder, '导出说明.txt'), 'utf8')).toContain(
    '未找到的附件（1）：\n- 丢失的.txt',
  );
});

it.each([
  ['a paragraph', (formula: string) => `<p>宽 ${formula}</p>`],
  ['a table', (formula: string) => `<table><tr><td>宽</td><td>${formula}</td><td>说明</td></tr></table>`],
])('shows the end of a wide formula in %s', async (_where, place) => {
  // Sixty terms make the formula wide, and the red M stands at its very end. If the picture cuts
  // the formula off, it has no red pixel.
  const sum = '<mi>x</mi><mo>+</mo>'.repeat(60);
  const formula = `<span class="math-inline"><math><mrow>${sum}<mi mathcolor="#f00">M</mi></mrow></math></span>`;
  // The size stays as it is until something sets `--fit`; a value below 1 shrinks the formula.
  const styles = '<style>math { font-size: calc(1em * var(--fit, 1)) }</style>';
  const { data } = PNG.sync.read(
    Buffer.from((await exporter.toPng(`<!DOCTYPE html>${styles}${place(formula)}`)).file),
  );
  // `at` is the first of a pixel's four bytes, red, green, blue and alpha. White also has a high
  // red value, so green must be low as well.
  const isRed = (at: number) => (data[at] ?? 0) > 200 && (data[at + 1] ?? 255) < 150;
  expect(Array.from({ length: data.length / 4 }, (_, pixel) => pixel * 4).some(isRed)).toBe(true);
});

it.each(['src/editor/export/exportStyles.css', 'src/theme/page.css'])(
  'breaks no number in a narrow place (%s)',
  async (styles) => {
    const number = '<mn>10000</mn>';
    const row = `<mtable><mtr>${`<mtd>${number}</mtd>`.repeat(8)}</mtr></mtable>`;
    // One number stands outside the narrow box as the measure. Inside, `overflow-wrap: anywhere`
    // would allow a break within a number, which would make it narrower than the first.
    await reader.setContent(`<!DOCTYPE html><style>${readFileSync(inProject(styles), 'utf8')}</style>
      <math>${number}</math><div style="width: 200px; overflow-wrap: anywhere"><math>${row}</math></div>`);
    const widths =
      '[...document.querySelectorAll("mn")].map((number) => number.getBoundingClientRect().width)';
    const [whole, ...others] = await reader.evaluate<number[]>(widths);
    expect(others).toEqual(Array(8).fill(whole));
  },
);

it('draws a table of dozens of columns within its page', async () => {
  // The padding alone takes 45 × 20 = 900 pixels, more than the window's 820, so the table cannot
  // fit unless it is changed.
  const cells = Array.from({ length: 45 }, (_, day) => `<td style="padding: 6px 10px">${day}</td>`).join('');
  await reader.setViewportSize({ width: 820, height: 600 });
  await reader.setContent(`<table><tr>${cells}</tr></table>`);
  const isWhole = '[...document.querySelectorAll("td")].at(-1).getBoundingClientRect().right <= innerWidth';
  // Makes sure that the table does stick out at first; otherwise the check after fitting would
  // prove nothing.
  expect(await reader.evaluate(isWhole)).toBe(false);
  await reader.evaluate(FIT_WIDE_PARTS);
  expect(await reader.evaluate(isWhole)).toBe(true);
});
