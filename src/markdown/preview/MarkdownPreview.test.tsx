/*
 * Checks the preview as a user meets it: a text is rendered, an element is clicked or otherwise
 * used, and the test looks at what changed on the page, which requests reached the core and which
 * toasts appeared. renderPreview draws the component and gives back ways to find elements and
 * change the text, while startFakeCore answers the channels named in a test and records what was
 * asked. Requests go out during the click and can be checked at once, but toasts that follow an
 * answer need waitFor.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderPreview, shownToasts } from './renderPreview';

const done = () => ({ success: true }) as const;

// One test stops the clock and another replaces navigator, and either would otherwise reach into
// the tests after it.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// 5000 characters are still drawn at once, 5001 wait for 80 ms without a change. The text of b's
// has waited 79 ms when the c's replace it, which starts the pause anew, so after 158 ms the a's
// still stand there and the b's are never drawn. Blank text brings the hint without any pause.
it('draws short texts at once and long ones after a pause', () => {
  vi.useFakeTimers();
  // Inside act, so that React has applied what the timer set off before the next expectation reads
  // the page.
  const wait = (milliseconds: number) => act(() => void vi.advanceTimersByTime(milliseconds));
  const { container, change } = renderPreview('a'.repeat(5000));
  const text = () => container.textContent?.trim();
  expect(text()).toBe('a'.repeat(5000));

  change('b'.repeat(5001));
  wait(79);
  change('c'.repeat(5001));
  wait(79);
  expect(text()).toBe('a'.repeat(5000));
  wait(1);
  expect(text()).toBe('c'.repeat(5001));

  change(' \n');
  expect(text()).toBe('开始输入内容以查看Markdown预览');
});

// The core gets plain paths: %20 becomes a space, and a Windows path loses the slash before its
// drive. Web addresses go out as they are.
it.each([
  ['[f](<attachments/a b.pdf>)', ['attachments:open', 'attachments/a b.pdf']],
  ['[f](file:///C:/dir/a%20b.pdf)', ['system:open-path', 'C:/dir/a b.pdf']],
  ['[f](https://example.com/a)', ['system:open-external', 'https://example.com/a']],
])('opens %s', (markdown, request) => {
  const core = startFakeCore({
    'attachments:open': done,
    'system:open-path': done,
    'system:open-external': done,
  });
  const { container } = renderPreview(markdown);
  // fireEvent returns false when a handler has prevented the default, so this also shows that the
  // browser doesn't follow the link itself.
  expect(fireEvent.click(container.querySelector('a') ?? container)).toBe(false);
  expect(core.requests.map(({ channel, args }) => [channel, ...args])).toEqual([request]);
});

// The addresses stand for a heading with its number and spaces turned into hyphens, a
// percent-encoded repeated heading with its counter, an element with an id but no words, and a
// target that doesn't exist. The last scrolls nowhere and brings one toast instead.
it.each([
  ['#1-背景-与-目标', '1. 背景 与 目标'],
  ['#%E5%B0%8F%E7%BB%93-1', '小结'],
  ['#there', ''],
  ['#none', undefined],
])('goes to %s in the same text', async (address, words) => {
  const seen: (string | null)[] = [];
  // jsdom has no scrollIntoView. This one notes the text of the element that it is called on.
  Element.prototype.scrollIntoView = function () {
    seen.push(this.textContent);
  };
  const { find } = renderPreview(
    `<a href="${address}">s</a>\n\n## 小结\n\n## 1. 背景 与 目标\n\n## 小结\n\n<a id="there"></a>`,
  );
  fireEvent.click(find('a'));
  expect(seen).toEqual(words === undefined ? [] : [words]);
  await waitFor(() => expect(shownToasts()).toHaveLength(words === undefined ? 1 : 0));
});

it('opens links relative to a document outside the notes', () => {
  const core = startFakeCore({ 'system:open-path': done });
  const { find } = renderPreview('[d](sub/b.md)', { baseFileUrl: 'file:///home/me/a.md' });
  fireEvent.click(find('a'));
  expect(core.asked('system:open-path')).toEqual([['/home/me/sub/b.md']]);
});

// An empty address resolves to that of the page, and the second to the same origin. The click must
// be stopped all the same, or target="_blank" would open a window.
it.each(['', '/w/key', 'http://zezar.localhost/w/key'])('hands its own address "%s" to nobody', (address) => {
  const core = startFakeCore({ 'system:open-external': done });
  const { find } = renderPreview(`<a href="${address}" target="_blank">x</a>`);
  expect(fireEvent.click(find('a'))).toBe(false);
  expect(core.asked('system:open-external')).toEqual([]);
});

// The first link fails in the core's answer, whose error ends up in the toast. The second asks for
// a task that the empty list doesn't hold.
it('says when a link leads nowhere', async () => {
  startFakeCore({
    'attachments:open': () => ({ success: false, error: '文件不存在' }),
    'todo:getAll': () => ({ success: true, data: [] }),
  });
  const { find } = renderPreview('[f](attachments/a.pdf) [t](app://todo/7)');
  fireEvent.click(find('a'));
  await waitFor(() => expect(shownToasts()).toEqual(['打开失败：文件不存在']));
  fireEvent.click(find('a:last-of-type'));
  await waitFor(() => expect(shownToasts()).toEqual(['引用内容已删除或尚未同步']));
});

// The owner gets the whole inner text of a wiki link, with section and alias, but a tag without
// its #.
it('hands clicks on wiki links and tags to its owner', () => {
  const onWikiLinkClick = vi.fn();
  const onTagClick = vi.fn();
  const { find } = renderPreview('[[Note#Part|x]] [[Other]] #tag', { onWikiLinkClick, onTagClick });
  fireEvent.click(find('a'));
  fireEvent.click(find('a:last-of-type'));
  fireEvent.click(find('.markdown-tag'));
  expect(onWikiLinkClick.mock.calls).toEqual([['Note#Part|x'], ['Other']]);
  expect(onTagClick.mock.calls).toEqual([['tag']]);
});

it('copies an image, and draws it anew where the clipboard refuses its type', async () => {
  // copyImage logs each failed try, which the second half of this test brings about on purpose.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const write = vi.fn(async (_items: readonly unknown[]) => {});
  vi.stubGlobal('navigator', { ...navigator, clipboard: { write } });
  // Keeps its parts in the open, so that the expectation below can compare them.
  vi.stubGlobal(
    'ClipboardItem',
    class {
      constructor(readonly parts: Record<string, Blob>) {}
    },
  );
  const { find } = renderPreview('![x](data:image/png;base64,iVBORw0KGgo=)');
  expect(fireEvent.contextMenu(find('img'))).toBe(false);
  await waitFor(() => expect(shownToasts()).toEqual(['图片已复制到剪贴板']));
  expect(write.mock.calls).toEqual([[[{ parts: { 'image/png': expect.any(Blob) } }]]]);

  // Each write fails from here on, so drawing the image anew can't help either, and the user hears
  // of it once.
  write.mockRejectedValue(new Error('not allowed'));
  fireEvent.contextMenu(find('img'));
  await waitFor(() => expect(shownToasts()).toEqual(['复制图片失败']));
});

it('enlarges an image', () => {
  const { find } = renderPreview('![x](https://example.com/a.png)');
  fireEvent.doubleClick(find('img'));
  expect(screen.getByRole('dialog').querySelector('img')?.src).toBe('https://example.com/a.png');
});
