// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';
import { copyForOthers } from './copyForOthers';

/**
 * Answers without any event, as the pictures must be embedded before the copy event ends. Its text
 * "a" is the YQ== expected below.
 */
class PictureRequest {
  readonly status = 200;
  readonly responseText = 'a';
  readonly getResponseHeader = () => 'image/png';
  readonly open = () => {};
  readonly overrideMimeType = () => {};
  readonly send = () => {};
}

// While the copy stands in, the original stays on the page, hidden. Afterwards it must be the same
// element, visible again, and the image that had no src must still have none.
it('lets the browser copy pictures whole, and shows the same elements as before', async () => {
  vi.stubGlobal('XMLHttpRequest', PictureRequest);
  const page = document.createElement('div');
  page.innerHTML =
    '<img src="/app/images/a.png" data-original-src="app://images/a.png"><img data-original-src="app://images/later.png">';
  document.body.append(page);
  const shown = [...page.children];
  getSelection()?.selectAllChildren(page);

  copyForOthers(page);
  expect(page.innerHTML).toContain('src="data:image/png;base64,YQ==" data-stored-src="images/a.png"');
  await new Promise(requestAnimationFrame);
  expect([...page.children]).toEqual(shown);
  expect(page.querySelector('img')?.style.display).toBe('');
  expect(page.lastElementChild?.hasAttribute('src')).toBe(false);
});

// The first link resolves to the window's own origin and the second has the app's scheme, so both
// lose their href until the next frame. Only the third leads anywhere outside.
it('lets the browser copy no address of its own, and nothing that only a page can say', async () => {
  const page = document.createElement('div');
  page.innerHTML =
    '<p><a href="#note/1">甲</a> <a href="app://todo/1">乙</a> <a href="https://a.cn/">丙</a> ' +
    '<span data-type="math-inline" data-latex="x^2"><math><mi>x</mi><mn>2</mn></math></span></p>';
  document.body.append(page);
  const { innerHTML } = page;
  getSelection()?.selectAllChildren(page);

  copyForOthers(page);
  copyForOthers(page); // before the next frame, as with a key that is held in a long note
  expect([...page.querySelectorAll('[href]')].map(({ textContent }) => textContent)).toEqual(['丙']);
  expect(page.querySelector('[data-note-html]')?.textContent).toBe('$x^2$');
  await new Promise(requestAnimationFrame);
  // A style attribute left empty doesn't count as a difference here.
  expect(page.innerHTML.replace(' style=""', '')).toBe(innerHTML);
});

// The title and 护照 stand bare in summary and details, so each gets a span. 签证 has its paragraph
// already and stays as it is.
it('leaves no words bare in folded parts, where word processors lose them, and the selection as it is', async () => {
  const page = document.createElement('div');
  page.innerHTML = '<details open=""><summary>行李</summary>护照<p>签证</p></details>';
  document.body.append(page);
  const { innerHTML } = page;
  const title = page.querySelector('summary')?.firstChild;
  const end = page.querySelector('p')?.firstChild;
  if (!title || !end) throw new Error('no words');
  // Starts after the first character of the title and ends after the first of the last paragraph,
  // which leaves 李护照签 selected.
  getSelection()?.setBaseAndExtent(title, 1, end, 1);

  copyForOthers(page);
  expect(page.innerHTML).toContain('<summary><span>行李</span></summary><span>护照</span><p>');
  // Moving a text node into a span pulls the ends of the selection away from it, so they must be
  // set again, both now and when the spans go.
  expect(String(getSelection())).toBe('李护照签');
  await new Promise(requestAnimationFrame);
  expect(page.innerHTML).toBe(innerHTML);
  expect(String(getSelection())).toBe('李护照签');
});
