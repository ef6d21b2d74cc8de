import {
  childrenOf,
  classOf,
  filterAll,
  findAll,
  type HtmlElement,
  isBlock,
  type Page,
  styleOf,
  unwrap,
} from './dom';
import { countLetters } from './pageParts';

export const UNDRAWN = '[style*="display:none" i], [style*="display: none" i]';
const FOLDED = `[hidden], ${UNDRAWN}`;
/** Words for those who can't see the page. */
const SPOKEN = /(?:^|\s)(?:sr-only|visually-?hidden|screen-reader-text)(?:\s|$)/;
/** Of these a page shows one at a time, or the first few, whatever their names. */
const ONE_OF_MANY = /^(?:LI|TR|SECTION|ARTICLE)$/;
const WORD = /[\p{L}\p{N}]/u;
const SENTENCE = /[。！？]|\p{Ll}{4}[.!?](?:\s|$)/u;
/** How much of a page waits for its scripts, where any does. */
const MOST = 0.8;

/** Some sites show all by scripts, and for readers without any they have the same page once more, below its title. */
export function showPlainPage(page: Page): void {
  const title = page.querySelector('title')?.textContent ?? '';
  const plain = findAll(page, 'noscript:has(h1)').find((part) => {
    const heading = part.querySelector('h1')?.textContent?.trim();
    return heading && title.includes(heading);
  });
  if (plain && countLetters(plain) > countLetters(page.querySelector('body') ?? page)) unwrap(plain);
}

/**
 * Takes out what no reader sees. What can be unfolded stays: a tab, a slide or a row whose neighbours are seen, and a text that only
 * a script of the page shows.
 */
export function removeHidden(page: Page): void {
  // Mails say the second of what stands only in a list of them.
  const isNeverSeen = (part: HtmlElement) =>
    SPOKEN.test(classOf(part)) || /mso-hide:\s*all/.test(styleOf(part));
  for (const part of filterAll(page, isNeverSeen)) part.remove();
  // The first letter of a text, drawn large, can stand there once more to be read out. Signs between words are alike, too.
  for (const { nextElementSibling: spoken, textContent } of findAll(page, 'span[aria-hidden="true"]'))
    if (
      WORD.test(textContent ?? '') &&
      !spoken?.hasAttribute('aria-hidden') &&
      spoken?.textContent === textContent
    )
      spoken.remove();
  // A choice can be hidden behind a drawing of its box.
  const folded = findAll(page, FOLDED).filter(({ nodeName }) => nodeName !== 'INPUT');
  if (folded.length === 0) return;
  const length = countLetters(page.querySelector('body') ?? page);
  const isOneOfMany = findKinds(page);
  for (const part of folded) {
    if (isOneOfMany(part) || isRest(part) || countLetters(part) > length * MOST) unfold(part);
    else part.remove();
  }
}

/** Sentences below a line that is seen, such as an answer or the rest of a text: a press shows them. */
function isRest(part: HtmlElement): boolean {
  const line = part.previousElementSibling;
  if (!line || line.matches(FOLDED) || !/^(?:DIV|SECTION|DD)$/.test(part.nodeName)) return false;
  return SENTENCE.test(part.textContent ?? '') && isText(part) && (!isBlock(line) || isText(line));
}

function isText(part: HtmlElement): boolean {
  return countLetters(part, 'a, button') > countLetters(part) / 2;
}

export function unfold(part: HtmlElement): void {
  for (const name of ['hidden', 'aria-hidden']) part.removeAttribute(name);
  if (/display:\s*none/i.test(styleOf(part))) part.removeAttribute('style');
}

/** What is seen in a box is looked up once: it can have thousands of parts. */
function findKinds(page: Page): (part: HtmlElement) => boolean {
  const shown = new Map<Page, ReadonlySet<string>>();
  return (part) => {
    const { parentElement, nodeName } = part;
    const kind = kindOf(part);
    if (!ONE_OF_MANY.test(nodeName) && (nodeName !== 'DIV' || kind === nodeName)) return false;
    const box = parentElement ?? page;
    const listKinds = () => childrenOf(box).flatMap((one) => (one.matches(FOLDED) ? [] : kindOf(one)));
    const kinds = shown.get(box) ?? new Set(listKinds());
    shown.set(box, kinds);
    return kinds.has(kind);
  };
}

function kindOf(part: HtmlElement): string {
  const [name = part.getAttribute('role') ?? ''] = part.getAttribute('class')?.trim().split(/\s+/) ?? [];
  return part.nodeName + name;
}
