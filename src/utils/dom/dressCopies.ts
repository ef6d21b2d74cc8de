import { untilCopied } from './untilCopied';

/**
 * The browser copies the styles of a page, too, and LibreOffice reads some in ways of its own. The id outweighs the rules of the page:
 * the browser copies those that win without regard to `!important`.
 */
const READABLE = `
  /* Behind the weight of the letters, it would end that. */
  :where(h1, h2, h3, h4, h5, h6, b, strong, em, i) { font-variant: normal; }
  /* Otherwise that of the paragraph holds. */
  :is(em, i):not(#none) { font-style: italic; }
  /* If it doesn't have the first font, it takes one for text. */
  code:not(#none) { font-family: Consolas, "Courier New", monospace; }
  /* With a colour, a second line stands below the words. */
  li[data-checked="true"]:not(#none) { text-decoration-color: currentcolor; }
  /* A length that it understands pushes the words against the signs before them. Without the 0%, a list within another would get one. */
  :is(ul, ol):not(#none) { text-indent: calc(0% + 0.01px); }
  /* Otherwise only the first paragraph goes by the quotation. */
  blockquote > p:not(#none) { margin-left: 0; }`;

/** The pale words and lines of the dark mode would vanish in a letter. What the user has coloured stays so. */
const ON_WHITE = `
  :not(#none, [style*="color"]) { color: inherit; background: none; border-color: lightgray; }
  body:not(#none) { color: black; background: white; }
  a:not(#none) { color: blue; }`;

/** In every window: until the next frame is drawn, the page looks as copies of it should in other programs. */
export function dressCopies(): void {
  // The last to hear of it. Editors and whiteboards have then copied in their own way.
  window.addEventListener('copy', ({ defaultPrevented, target }) => {
    if (defaultPrevented || !(target instanceof Element) || target.matches('input, textarea')) return;
    // What the user wrote to the assistant is white on a colour.
    const isOnWhite = document.documentElement.dataset.theme !== 'dark' && !target.closest('[data-messages]');
    const sheet = Object.assign(document.createElement('style'), {
      textContent: isOnWhite ? READABLE : READABLE + ON_WHITE,
    });
    document.head.append(sheet);
    untilCopied(() => sheet.remove());
  });
}
