import { decodePercent } from '../../../common/markdown/decodePercent';
import { notifyError } from '../../ui/notify/notify';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';

/** Scrolls to the place in the same text to which a link such as `#第二节` leads, or says that there is none. */
export function followAnchor(address: string, text: Element): void {
  const place = findPlace(decodePercent(address.slice(1)), text);
  if (!place) notifyError('这篇内容里没有链接指向的位置');
  place?.scrollIntoView({ behavior: prefersReducedMotion() ? 'auto' : 'smooth', block: 'start' });
}

function findPlace(name: string, text: Element): Element | undefined {
  const named = [...text.querySelectorAll('[id], a[name]')];
  const marked = named.find((one) => one.id === name || one.getAttribute('name') === name);
  if (marked) return marked;
  const uses = new Map<string, number>();
  const section = [...text.querySelectorAll('h1, h2, h3, h4, h5, h6')].find((heading) => {
    const words = toAnchor(heading.textContent);
    const count = uses.get(words) ?? 0;
    uses.set(words, count + 1);
    return toAnchor(name) === (count > 0 ? `${words}-${count}` : words);
  });
  return section ?? (/^(?:top)?$/i.test(name) ? text : undefined);
}

/** As most programs name a heading: "1. 背景 与 目标" is `#1-背景-与-目标`. */
function toAnchor(words: string): string {
  return words
    .trim()
    .toLowerCase()
    .replace(/[^\p{L}\p{M}\p{N}_\s-]/gu, '')
    .replace(/\s/g, '-');
}
