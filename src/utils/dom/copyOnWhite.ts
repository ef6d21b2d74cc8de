/** The id outweighs the rules of the page: the browser copies those that win without regard to `!important`. */
const ON_WHITE = `
  :not(#none, [style*="color"]) { color: inherit; background: none; border-color: lightgray; }
  a:not(#none) { color: blue; }`;

/**
 * The browser copies the colours of a page, too: the pale words and lines of the dark mode would vanish in a letter. They are back
 * before the next frame is drawn. What the user has coloured stays so.
 */
export function copyOnWhite(page: HTMLElement): void {
  const { color, backgroundColor } = page.style;
  const sheet = Object.assign(document.createElement('style'), { textContent: ON_WHITE });
  Object.assign(page.style, { color: 'black', backgroundColor: 'white' });
  document.head.append(sheet);
  requestAnimationFrame(() => {
    Object.assign(page.style, { color, backgroundColor });
    sheet.remove();
  });
}
