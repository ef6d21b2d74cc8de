import { LAZY_SOURCES } from '../../../../common/markdown/lazySources';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import type { Root } from './parts';
import { removeSwitches } from './switches';

const PICTURE = /^(?:https?:)?\/\/|^\.{0,2}\/|\.(?:jpe?g|png|gif|webp|avif|bmp|svg)(?:[?#]|$)/i;

/**
 * As the page's own `base` element wants it, which its parts know nothing of. Links within the page stay as they are: the
 * extractor drops a part that is mostly links, but hardly counts these.
 */
export function settleAddresses(root: Root, base: string): void {
  loadLazyImages(root, true);
  for (const element of Array.from(root.querySelectorAll('a[href]:not([href^="#"]), [src]'))) {
    const name = element.hasAttribute('src') ? 'src' : 'href';
    element.setAttribute(name, toAbsolute(element.getAttribute(name) ?? '', base));
  }
}

/** What the user has ticked in a live page stands in no attribute. What opens its menus is no choice. */
export function settleChoices(root: Root): void {
  removeSwitches(root);
  for (const choice of Array.from(root.querySelectorAll('input'))) {
    if (!('checked' in choice)) continue;
    if (choice.checked) choice.setAttribute('checked', '');
    else choice.removeAttribute('checked');
  }
}

export function toAbsolute(address: string, base: string): string {
  return address && URL.canParse(address, base) ? new URL(address, base).href : address;
}

/** Until then a page can also show a file, such as "loading.gif". One that was saved has its real pictures there. */
export function loadLazyImages(root: Root, areFilesReplaced = false): void {
  for (const image of Array.from(root.querySelectorAll('img'))) {
    const shown = image.getAttribute('src');
    const isEmpty = !shown || /^(?:data|about):/.test(shown);
    const sources = [...LAZY_SOURCES.map((name) => image.getAttribute(name)), readLargest(image)];
    const real = sources.find((source) => source && (isEmpty || (areFilesReplaced && PICTURE.test(source))));
    if (real) image.setAttribute('src', real);
  }
}

function readLargest(image: HtmlElement): string | undefined {
  return image.getAttribute('data-srcset')?.trim().split(/,\s+/).at(-1)?.split(/\s/)[0];
}
