/*
 * Drives the navigator as a user would, next to a made-up preview in the page. Each element with
 * an id records when it is scrolled to, so the tests compare lists of ids to see where a click or
 * a key has led. They cover the outline, the search, the bookmarks and the place of the panel; one
 * table of cases calls the lookup of anchors in the source directly.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { useBookmarkStore } from '../../store/useBookmarkStore';
import { renderInPage } from '../../theme/renderInPage';
import { findAnchorInSource } from './jumps';
import { NoteNavigator } from './NoteNavigator';

// It never reports a size, so no test may rely on one.
vi.stubGlobal(
  'ResizeObserver',
  class {
    observe() {}
    disconnect() {}
  },
);
// A place stored by one test would move the panel of the next.
afterEach(() => localStorage.clear());

/** `shown` are the ids of the elements that were scrolled to. */
function open(html: string, noteContent = '') {
  // The preview has to be in the page before the panel is drawn, as the panel reads it while
  // mounting.
  const editor = document.createElement('div');
  editor.innerHTML = `<div class="markdown-preview">${html}</div>`;
  document.body.append(editor);
  onTestFinished(() => editor.remove());
  const shown: string[] = [];
  for (const element of editor.querySelectorAll('[id]'))
    element.scrollIntoView = () => shown.push(element.id);
  const onClose = vi.fn();
  renderInPage(
    <NoteNavigator open noteId={1} noteContainerRef={{ current: editor }} {...{ noteContent, onClose }} />,
  );
  return { editor, shown, onClose, user: userEvent.setup() };
}

// The quoted heading is in the preview but not in the source. Counting by position alone would
// lead one too far up, to "q" instead of "a".
it('leads to the right one of two equal headings, also behind one that the outline lacks', async () => {
  const html = '<blockquote><h2 id="q">Quoted</h2></blockquote><h2 id="a">Day</h2><p></p><h2 id="b">Day</h2>';
  const { user, shown } = open(html.replace('<p></p>', '<h2 id="c">Night</h2>'), '## Day\n## Night\n## Day');
  for (const row of screen.getAllByRole('button', { name: 'Day' })) await user.click(row);
  expect(shown).toEqual(['a', 'b']);
});

it('goes round the matches in both directions, and follows an edit without scrolling', async () => {
  // "İ" becomes longer in lower case, which would shift the bold part if places were counted in
  // the lowered text. The last paragraph is no match, since a line break parts it.
  const { user, shown, editor, onClose } = open('<p id="a">İ c++</p><p id="b">C++</p><p>c<br>++</p>');
  await user.paste(' C++ ');
  expect(screen.getByRole('button', { current: true }).querySelector('b')?.textContent).toBe('c++');
  // The search itself shows "a". Enter goes to "b", the next one round to "a" again, and
  // Shift+Enter back over the beginning to "b".
  await user.keyboard('{Enter}{Enter}{Shift>}{Enter}{/Shift}');
  expect(shown).toEqual(['a', 'b', 'a', 'b']);

  // The new match comes after the current second one, so 2/2 becomes 2/3, and the list of places
  // shown must not grow.
  editor.querySelector('#b')?.append(' and c++');
  await screen.findByText('正文内容（2/3）');
  expect(shown).toHaveLength(4);
  await user.keyboard('?');
  expect(screen.getByText('没有匹配的大纲、书签或正文内容')).toBeDefined();
  await user.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalled();
});

it('finds words of which some letters are bold or a link, but none across the end of a line', async () => {
  const { user, shown } = open(
    '<p id="a">甲方应在<strong id="b">三十天</strong>内<a href="x">付清</a></p><p>三十天<br>内</p><p>三十天</p><p>内</p>',
  );
  await user.paste('三十天内付');
  expect(screen.getByRole('button', { current: true }).textContent).toBe('甲方应在三十天内付清');
  // Scrolled to is the element in which the match begins, here the bold one.
  expect(shown).toEqual(['b']);
  await user.clear(screen.getByRole('textbox'));
  // Only the first paragraph counts: in the others a line break or the end of the paragraph stands
  // between the two characters.
  await user.paste('天内');
  expect(screen.getByText('正文内容（1/1）')).toBeDefined();
});

it('marks the selection, and leads back to it and to a picture', async () => {
  // Long enough alike that a bookmark which kept only the beginning would lead to "a".
  const same = 'These two paragraphs begin alike';
  const html = `<p id="a">${same}, one</p><p id="b">${same}, two</p><div id="c" data-bookmark-key="images/a.png"></div>`;
  useBookmarkStore.getState().addBookmark(1, { label: 'Picture', anchorText: 'images/a.png' });
  const { user, shown, editor } = open(html);
  // Selected after the panel has opened, so it is the press on the button that has to catch it.
  getSelection()?.selectAllChildren(editor.querySelector('#b') ?? editor);
  await user.click(screen.getByRole('button', { name: /^标记当前位置/ }));
  await user.click(screen.getByRole('button', { name: `${same}, two` }));
  await user.click(screen.getByRole('button', { name: 'Picture' }));
  for (const button of screen.getAllByRole('button', { name: '删除书签' })) await user.click(button);
  expect(shown).toEqual(['b', 'c']);
  expect(screen.getByText('书签（0）')).toBeDefined();
});

it.each([
  [undefined, '896px 316px'],
  ['{"x":"far"}', '896px 316px'],
  ['{"x":5000,"y":-40}', '908px 12px'],
])('opens with the stored place %s at %s', (stored, place) => {
  // Set before opening, since the expected places depend on the size of the window. Without two
  // stored numbers the default place is taken; one outside is brought back to the edge, 5000 to
  // 908 and -40 to 12.
  Object.assign(window, { innerWidth: 1280, innerHeight: 800 });
  if (stored) localStorage.setItem('zezar.noteNavigator.position', stored);
  open('');
  const { left, top } = screen.getByRole('dialog').style;
  expect(`${left} ${top}`).toBe(place);
});

// In turn: a blank stands for any white space and brackets are taken literally; a heading wins
// over an earlier mention; markup between the characters is passed over; a missing text gives
// undefined.
it.each([
  ['so (a)\n  b', '(a) b', '(a)\n  b'],
  ['见第二章\n\n## 第二章', '第二章', '第二章'],
  ['有**重点**词和[链接](https://a.cn)', '有重点词和链接', '有**重点**词和[链接'],
  ['so a b', 'gone', undefined],
])('finds in the source "%s" the anchor "%s"', (source, anchor, found) => {
  const place = findAnchorInSource(source, anchor);
  expect(place && source.slice(place.start, place.end)).toBe(found);
  // Only the case with a heading contains "#". Its anchor must be found at 9, in the heading, and
  // not at 1.
  if (source.includes('#')) expect(place?.start).toBe(source.lastIndexOf(anchor));
});

it('leads from a bookmark that was set in the source to what it has become', async () => {
  const table = '<table><tbody><tr id="c"><td>米</td><td>5</td></tr></tbody></table>';
  const { user, shown } = open(`<p id="a">见第二章</p><h2 id="b">第二章</h2>${table}`);
  const { addBookmark } = useBookmarkStore.getState();
  // Inside `act`, because the panel is already drawn and has to show the new rows. Without a
  // label, a bookmark is listed by its anchor text.
  act(() => void ['## 第二章', '| 米 | 5 |'].map((anchorText) => addBookmark(1, { anchorText })));
  for (const name of ['## 第二章', '| 米 | 5 |']) await user.click(screen.getByRole('button', { name }));
  expect(shown).toEqual(['b', 'c']);
});
