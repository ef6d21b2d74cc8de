import { unwrap } from '../../../../common/html/dom';
import { type HtmlElement, type HtmlNode, isElement } from '../../htmlToMarkdown/dom';

/** What a component shows, as browsers save it: the first in web archives, the second in pages. */
const SHADOW_ROOTS = 'template[shadowmode], template[shadowrootmode]';

interface Template extends HtmlElement {
  readonly content: HtmlElement;
}

/** Articles of many sites stand there alone. */
export function openShadowRoots(root: Pick<HtmlElement, 'querySelectorAll'>): void {
  for (const template of Array.from(root.querySelectorAll(SHADOW_ROOTS))) {
    if (!isTemplate(template)) continue;
    const { parentNode: component, content } = template;
    // First those further in: what they hold can be a slot of this one.
    openShadowRoots(content);
    const held = Array.from(component?.childNodes ?? []).filter((node) => node !== template);
    for (const slot of Array.from(content.querySelectorAll('slot'))) {
      const isMeant = (node: HtmlNode) => slotOf(node) === (slot.getAttribute('name') ?? '');
      const shown = held.filter((node) => node.parentNode === component && isMeant(node));
      if (shown.length > 0) slot.replaceWith(...shown);
      else unwrap(slot);
    }
    template.replaceWith(...Array.from(content.childNodes));
  }
}

function isTemplate(element: HtmlElement): element is Template {
  return 'content' in element;
}

function slotOf(node: HtmlNode): string {
  return (isElement(node) && node.getAttribute('slot')) || '';
}
