// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';
import { carryPictures } from './carryPictures';

/**
 * Has its answer ready from the start and fires no events, so the picture has to be read right
 * after send. The text "a" becomes YQ== in base64.
 */
class PictureRequest {
  readonly status = 200;
  readonly responseText = 'a';
  readonly getResponseHeader = () => 'image/png';
  readonly open = () => {};
  readonly overrideMimeType = () => {};
  readonly send = () => {};
}

// The second image has no src yet, so it gets no copy and must not gain an address.
it('lets the browser copy pictures whole, and shows the same elements as before', async () => {
  vi.stubGlobal('XMLHttpRequest', PictureRequest);
  const page = document.createElement('div');
  page.innerHTML =
    '<img src="/app/images/a.png" data-original-src="app://images/a.png"><img data-original-src="app://images/later.png">';
  document.body.append(page);
  const shown = [...page.children];
  getSelection()?.selectAllChildren(page);

  carryPictures(page);
  expect(page.innerHTML).toContain('src="data:image/png;base64,YQ==" data-stored-src="images/a.png"');
  // Frame callbacks run in the order of their requests, so this one resolves after carryPictures
  // has put the page back.
  await new Promise(requestAnimationFrame);
  expect([...page.children]).toEqual(shown);
  expect(page.querySelector('img')?.style.display).toBe('');
  expect(page.lastElementChild?.hasAttribute('src')).toBe(false);
});
