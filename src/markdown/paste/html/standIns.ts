import { parseHtml } from './parseHtml';

/** Holds the HTML by which a note knows again what other programs are shown in other words. */
const ATTRIBUTE = 'data-note-html';

/** An element for other programs in place of `own`, which comes back when it is pasted here. */
export function standIn(own: string, tag: 'span' | 'div', ...shown: readonly (Node | string)[]): HTMLElement {
  const element = document.createElement(tag);
  element.setAttribute(ATTRIBUTE, own);
  element.append(...shown);
  return element;
}

/** Copied HTML as a note had it. What the clipboard tells of the whole copy stands on its first element, and stays there. */
export function restoreStandIns(html: string): string {
  if (!html.includes(` ${ATTRIBUTE}="`)) return html;
  const template = parseHtml(html);
  for (const element of template.content.querySelectorAll(`[${ATTRIBUTE}]`)) {
    const { content } = parseHtml(element.getAttribute(ATTRIBUTE) ?? '');
    for (const { name, value } of element.attributes) {
      if (name !== ATTRIBUTE) content.firstElementChild?.setAttribute(name, value);
    }
    element.replaceWith(content);
  }
  return template.innerHTML;
}
