// @vitest-environment jsdom
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { subscribeNotify } from '../../ui/notify/notify';
import { pasteToMarkdown } from './pasteToMarkdown';

// Expected file names carry the time and a random letter, as in `clipboard_1000_i.png`, so both
// are pinned: 0.5 is `0.i` in base 36. Only `Date` is faked, which leaves real timers running for
// code that awaits.
beforeEach(() => {
  vi.useFakeTimers({ now: 1000, toFake: ['Date'] });
  vi.spyOn(Math, 'random').mockReturnValue(0.5);
  // Each path starts with the number of bytes received, so an expected text also proves that the
  // right content arrived. Names ending in `.zip` are refused, to reach the failure path.
  startFakeCore({
    'image:save-from-buffer': (bytes, name) => ({ success: true, data: `images/${bytes.length}-${name}` }),
    'attachments:save-from-buffer': (bytes, displayName) =>
      displayName.endsWith('.zip')
        ? { success: false, error: '太大' }
        : { success: true, data: { relativePath: `attachments/${bytes.length}`, displayName } },
  });
});

/** Those of jsdom don't give their bytes away. */
function makeFile(content: string, name: string, type = '') {
  // An own property set on the file hides the method of its prototype. The bytes are UTF-8, so
  // `abc` counts as 3.
  const arrayBuffer = async () => new TextEncoder().encode(content).buffer;
  return Object.assign(new File([content], name, { type }), { arrayBuffer });
}

/**
 * An array stands in for the list of files, and a type that was not given reads as an empty
 * string, as on a real clipboard.
 */
function copy(texts: Readonly<Record<string, string>>, ...files: readonly File[]) {
  return { files, getData: (type: string) => texts[type] ?? '' };
}

/**
 * Three bytes, hence `images/3-` in `STORED`. Its own name, `image.png`, must not show up in the
 * note.
 */
const SCREENSHOT = makeFile('abc', 'image.png', 'image/png');
const STORED = '![clipboard_1000_i.png](images/3-clipboard_1000_i.png)';
const CONTRACT = makeFile('ab', '合同 1.pdf', 'application/pdf');
const CELLS = 'a\tb\n1\t2';
const PICTURE = '<img src="https://e.com/x.png" alt="x">';

// Text comes first, then a blank line, then the files in their order with one line break between
// them. The cases differ mostly in what counts as a repeat: a lone picture in the HTML gives way
// to the file, the file gives way to an HTML table, and tab-separated plain text keeps both.
it.each([
  ['a screenshot', copy({}, SCREENSHOT), STORED],
  ['files', copy({}, SCREENSHOT, CONTRACT, SCREENSHOT), `${STORED}\n![合同 1.pdf](attachments/2)\n${STORED}`],
  [
    'a file by its path',
    copy({ 'text/plain': '/home/a/合同 1.pdf' }, CONTRACT),
    '![合同 1.pdf](attachments/2)',
  ],
  [
    'a file by its address',
    copy({ 'text/plain': 'file:///a/%E5%90%88%E5%90%8C%201.pdf\r\n' }, CONTRACT),
    '![合同 1.pdf](attachments/2)',
  ],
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
  [
    'a picture that its page has not loaded yet',
    copy({ 'text/html': '<p>a<img data-src="//a.cn/1.jpg" src="data:image/svg+xml,x"></p>' }),
    'a![](https://a.cn/1.jpg)',
  ],
  [
    'a diagram, and the words of one whose looks are left behind',
    copy({
      'text/html': `<p>a</p><svg width="300" height="90"><text>提交</text></svg>
        <p>b</p><svg width="300" height="90"><rect class="x"/><text>审批</text></svg><canvas></canvas>`,
    }),
    'a\n\n![](images/115-paste_1000_i.svg)\n\nb\n\n审批［图片］',
  ],
])('turns %s into Markdown', async (_what, clipboard, markdown) => {
  expect(await pasteToMarkdown(clipboard)).toBe(markdown);
});

it('leaves plain text to the text area', () => {
  // No `await` here: the answer must be `undefined` itself and not a promise of it, since the
  // caller has to know during the paste event whether to leave it to the text area.
  expect(pasteToMarkdown(copy({ 'text/plain': 'a', 'text/html': '<div>a</div>' }))).toBeUndefined();
});

// A TIFF has an image type but is not one of the shown pictures, so it goes to the attachments.
// The refused files leave no empty line between the two that were stored.
it('attaches pictures that no note can show, and names the files that are refused', async () => {
  const notices: unknown[] = [];
  // What subscribing returns runs when the test ends, so later tests don't add to this list.
  onTestFinished(subscribeNotify((event) => notices.push(event.type === 'toast' && event.message)));
  const scan = makeFile('a', 'a.tiff', 'image/tiff');
  const refused = ['a.zip', 'b.zip'].map((name) => makeFile('a', name));
  expect(await pasteToMarkdown(copy({}, scan, ...refused, SCREENSHOT))).toBe(
    `![a.tiff](attachments/1)\n${STORED}`,
  );
  // One entry for two refusals: `storeEach` gathers them and notifies once.
  expect(notices).toEqual(['附件 a.zip 保存失败：太大；附件 b.zip 保存失败：太大']);
});
