// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { pasteToMarkdown } from './pasteToMarkdown';

let core: ReturnType<typeof startFakeCore>;

beforeEach(() => {
  vi.useFakeTimers({ now: 1000, toFake: ['Date'] });
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  core = startFakeCore({
    'image:save-from-buffer': (bytes, name) => ({ success: true, data: `images/${bytes.length}-${name}` }),
  });
});

/** Those of jsdom don't give their bytes away. */
function makeFile(content: string, name: string, type = '') {
  const arrayBuffer = async () => new TextEncoder().encode(content).buffer;
  return Object.assign(new File([content], name, { type }), { arrayBuffer });
}

function copy(texts: Readonly<Record<string, string>>, ...images: readonly File[]) {
  const items = images.map((image) => ({ type: image.type, getAsFile: () => image }));
  return { items, getData: (type: string) => texts[type] ?? '' };
}

const SCREENSHOT = makeFile('abc', 'image.png', 'image/png');
const STORED = '![clipboard_1000_i.png](images/3-clipboard_1000_i.png)';
const CELLS = 'a\tb\n1\t2';
const PICTURE = '<img src="https://e.com/x.png" alt="x">';

it.each([
  ['a screenshot', copy({}, SCREENSHOT), STORED],
  ['a picture that a browser also names', copy({ 'text/html': PICTURE }, SCREENSHOT), STORED],
  ['a picture that a browser only names', copy({ 'text/html': PICTURE }), '![x](https://e.com/x.png)'],
  [
    'a table with a picture beside it',
    copy({ 'text/plain': CELLS }, SCREENSHOT),
    `| a | b |\n| --- | --- |\n| 1 | 2 |\n\n${STORED}`,
  ],
  [
    'cells of a spreadsheet that adds a picture of them',
    copy({ 'text/html': '<table><tr><td>a</td></tr><tr><td>1</td></tr></table>' }, SCREENSHOT),
    '| a |\n| --- |\n| 1 |',
  ],
  [
    'a text with pictures',
    copy({ 'text/plain': 'one\r\ntwo\r\n' }, SCREENSHOT, makeFile('a', '', 'image/avif')),
    `one\ntwo\n\n${STORED}\n![clipboard_1000_i.avif](images/1-clipboard_1000_i.avif)`,
  ],
  [
    'a text that carries its picture in itself',
    copy({ 'text/html': '<p>a<img src="data:image/png;base64,AAEC"></p>' }),
    'a![](images/3-paste_1000_i.png)',
  ],
])('turns %s into Markdown', async (_what, clipboard, markdown) => {
  expect(await pasteToMarkdown(clipboard)).toBe(markdown);
});

it('leaves plain text to the text area', () => {
  expect(pasteToMarkdown(copy({ 'text/plain': 'a', 'text/html': '<div>a</div>' }))).toBeUndefined();
});

it('fails when the clipboard holds a picture that no note can show', async () => {
  const scan = makeFile('a', 'scan.tiff', 'image/tiff');
  await expect(pasteToMarkdown(copy({}, scan))).rejects.toThrow('无法识别图片格式');
  expect(core.requests).toEqual([]);
});
