import { fenceCode } from '../../../common/markdown/fenceCode';
import { escapeInline } from '../../../common/markdown/plainText';
import { type HtmlElement, type HtmlNode, isElement, type Rule } from './dom';

/** How an item is counted, where that isn't a single number. */
export const LABEL = 'data-zezar-label';

/** Code, a list, a table, a quotation or a heading. In words, such signs are escaped. */
export const BLOCK_START = /^(?:```|[|>#]|- |\d+[.)] )/;

/** What shows something without words. */
const SHOWN = 'img, hr, input, audio, video, iframe, li';

/** Behind the numbers of the items that have been written. */
const signs = new WeakMap<HtmlElement, string>();

export const BLOCK_RULES: readonly Rule[] = [
  { tags: ['pre'], write: (_content, block) => writeCode(block) },
  // The library takes them for words.
  { tags: ['details', 'dialog', 'summary'], write: (content) => `\n\n${content}\n\n` },
  { tags: ['ul', 'ol'], write: writeList },
  { tags: ['li'], write: writeItem },
  // The box of a task. What else a page asks was written before.
  { tags: ['input'], write: (_content, box) => (box.hasAttribute('checked') ? '[x] ' : '[ ] ') },
];

function writeCode(block: HtmlElement): string {
  const code = block.textContent?.trimEnd() ?? '';
  const [, language = ''] =
    /\blanguage-(\S+)/.exec(block.querySelector('code')?.getAttribute('class') ?? '') ?? [];
  return code && `\n\n${fenceCode(code, language)}\n\n`;
}

function writeList(content: string, list: HtmlElement): string {
  const around = list.parentNode;
  const isLast = around?.nodeName === 'LI' && !around.hasAttribute(LABEL) && !list.nextElementSibling;
  return isLast ? `\n${content}` : `\n\n${content}\n\n`;
}

function writeItem(content: string, item: HtmlElement): string {
  const label = item.getAttribute(LABEL);
  if (label) {
    const text = content.trim();
    return `\n\n${escapeInline(label)}${BLOCK_START.test(text) ? '\n\n' : ' '}${text}\n\n`;
  }
  const marker = findMarker(item);
  const text = content.trim().replace(/^(\[[ x]\])\s+/, '$1 ');
  return `${marker}${indentBelow(marker, text)}\n`;
}

function indentBelow(marker: string, text: string): string {
  return text.replace(/\n(?=.)/g, `\n${' '.repeat(marker.length)}`);
}

function findMarker(item: HtmlElement): string {
  const list = item.parentNode;
  return list?.nodeName === 'OL' ? `${findNumber(item)}${findSign(item)} ` : '- ';
}

function findItemBefore(part: HtmlElement): HtmlElement | null {
  let before = part.previousElementSibling;
  while (before && before.nodeName !== 'LI') before = before.previousElementSibling;
  return before;
}

/** A note takes two lists in a row for one, and counts on where a number doesn't follow the one before it. */
function findSign(item: HtmlElement): string {
  const before = findItemBefore(item);
  const last = before ?? findItemAbove(item.parentNode);
  let sign = '.';
  if (last && !last.hasAttribute(LABEL)) {
    const isCounted = before && !item.hasAttribute('value');
    const former = signs.get(last) ?? '.';
    const goesOn = isCounted || findNumber(item) === findNumber(last) + 1;
    sign = goesOn ? former : former === '.' ? ')' : '.';
  }
  signs.set(item, sign);
  return sign;
}

/** The last one of a numbered list with nothing but blank lines between. */
function findItemAbove(list: HtmlElement | null): HtmlElement | undefined {
  let above = list?.previousSibling;
  while (above && isBlank(above)) above = above.previousSibling;
  return above && isElement(above) && above.nodeName === 'OL'
    ? Array.from(above.children).findLast(({ nodeName }) => nodeName === 'LI')
    : undefined;
}

function isBlank(node: HtmlNode): boolean {
  if (node.textContent?.trim()) return false;
  return !isElement(node) || !(node.matches(SHOWN) || node.querySelector(SHOWN));
}

function findNumber(item: HtmlElement): number {
  let count = 0;
  for (let one: HtmlElement | null = item; one; one = findItemBefore(one)) {
    const number = Number.parseInt(one.getAttribute('value') ?? '', 10);
    if (number >= 0) return number + count;
    count++;
  }
  const start = Number.parseInt(item.parentNode?.getAttribute('start') ?? '', 10);
  return (start >= 0 ? start : 1) + count - 1;
}
