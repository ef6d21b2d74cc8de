/*
 * Renders chat Markdown to HTML, parses it into a detached element and asks the result what it
 * holds. The cases cover which addresses become links, what is left of markup and pictures, and
 * where the chat dialect differs from plain Markdown.
 */
import { expect, it } from 'vitest';
import { renderChatMarkdown } from './renderChatMarkdown';

/**
 * The element is never attached to the page; queries work on it all the same.
 */
function draw(text: string): HTMLElement {
  return Object.assign(document.createElement('div'), { innerHTML: renderChatMarkdown(text) });
}

// Full-width punctuation ends an address, and a file name such as README.md is no link. Addresses
// other than http and https lose their `href`. A picture turns into a link, but inside another
// link only its label is left, so the outer address is found once.
it.each([
  ['见 https://example.org/a，然后再说', ['https://example.org/a']],
  [
    '见：www.example.org/a。以及（https://example.org/b）',
    ['http://www.example.org/a', 'https://example.org/b'],
  ],
  ['读 README.md 和 example.org', ['http://example.org']],
  ['[a](javascript:alert(1)) [b](file:///etc/passwd) [c](/w/other) [d](app://note/1)', []],
  ['![图](https://example.org/?q=secret)', ['https://example.org/?q=secret']],
  ['[![图](https://example.org/a.png)](https://example.org/b)', ['https://example.org/b']],
])('links in %s', (text, addresses) => {
  // Reads the attribute as written, since the `href` property would give a normalised address.
  expect([...draw(text).querySelectorAll('a[href]')].map((link) => link.getAttribute('href'))).toEqual(
    addresses,
  );
});

it.each([
  '<script>alert(1)</script><img src=x onerror=alert(1)>',
  '![<img src=x>](https://example.org/a.png)',
  '![](data:image/png;base64,AAAA)',
  '[a](<https://example.org/" onclick="alert(1)>)',
  '```"><img src=x>\ncode\n```',
])('neither runs nor fetches anything for %s', (text) => {
  expect(draw(text).querySelector('script, img, [onclick]')).toBeNull();
});

// Marks of the notes' dialect must come through letter by letter.
it('leaves the marks of notes as they are, and draws tasks that cannot be ticked', () => {
  const drawn = draw('- [x] $a$ #tag ==b== [[c]]');
  expect(drawn.textContent.trim()).toBe('$a$ #tag ==b== [[c]]');
  expect(drawn.querySelector('input')).toMatchObject({ checked: true, disabled: true });
});

// Under the plain CommonMark rule, `**` after a punctuation mark and before a letter cannot close
// bold text.
it('draws bold words that end with a Chinese sign', () => {
  expect(draw('**重点：**这是').querySelector('strong')?.textContent).toBe('重点：');
});

// A single line break has to become `<br>`; the pattern lets a newline follow it.
it('keeps the lines of a poem', () => {
  expect(draw('床前明月光\n疑是地上霜').querySelector('p')?.innerHTML).toMatch(/光<br>\s*疑/);
});
