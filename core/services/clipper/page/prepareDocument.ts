// The browser extension gets a copy of this file, so it imports nothing but types.
import type { HtmlElement } from '../../htmlToMarkdown/dom';

type Root = Pick<HtmlElement, 'querySelectorAll'>;

const LAZY_SOURCES = ['data-src', 'data-original', 'data-actualsrc', 'data-lazy-src'];
const SECTIONS = 'section:not([class]), .section, .simplesect, .sect1, .sect2, .sect3, .sect4';

export function loadLazyImages(root: Root): void {
  for (const image of Array.from(root.querySelectorAll('img'))) {
    const real = LAZY_SOURCES.map((name) => image.getAttribute(name)).find(Boolean);
    const shown = image.getAttribute('src');
    if (real && (!shown || shown.startsWith('data:'))) image.setAttribute('src', real);
  }
}

/**
 * Of a manual's nested sections the extractor keeps only the wordiest, and it drops a heading in a box of its own as
 * too short. Without these boxes a chapter is one text.
 */
export function flattenSections(root: Root): void {
  for (const heading of Array.from(root.querySelectorAll('h2, h3, h4, h5, h6'))) {
    const text = heading.textContent?.trim();
    while (heading.parentNode?.nodeName === 'DIV' && heading.parentNode.textContent?.trim() === text) {
      unwrap(heading.parentNode);
    }
    const section = heading.parentNode;
    if (section?.nodeName !== 'BODY' && section?.matches(SECTIONS)) unwrap(section);
  }
}

function unwrap(box: HtmlElement): void {
  box.replaceWith(...Array.from(box.childNodes));
}
