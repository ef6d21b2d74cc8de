import type { HtmlElement } from '../../htmlToMarkdown/dom';

export type Root = Pick<HtmlElement, 'querySelector' | 'querySelectorAll'>;

export function unwrap(box: HtmlElement): void {
  box.replaceWith(...Array.from(box.childNodes));
}
