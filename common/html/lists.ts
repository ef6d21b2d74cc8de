import { findLetters } from '../markdown/listLetters';
import {
  childrenOf,
  findAll,
  type HtmlElement,
  type HtmlNode,
  isBlock,
  isElement,
  type Maker,
  moveInto,
  nodesOf,
  type Root,
  unwrap,
} from './dom';
import { findBefore, OpenLists } from './OpenLists';
import { restoreTasks } from './tasks';
import { restoreWordLists } from './wordLists';

const LISTS = ':is(ul, ol)';
const SIGN = /^\s*(?:[•◦▪]|\w{1,4}\.)\s*$/;
const LEVEL = /(?:^|\s)(?:list-[a-z]+|ql-indent-)(\d)/;

/** Each program writes its lists in a way of its own. Here an inner list stands in its item, as in any page. */
export function settleLists(root: Root, maker: Maker): void {
  restoreWordLists(root, maker);
  restoreTasks(root, maker);
  for (const box of findAll(root, '.list-wrapper:is(.bullet-list, .ordered-list)')) restoreDrawn(box, maker);
  for (const list of findAll(root, ':is(ul, ol) > :is(ul, ol)')) moveToItem(list);
  for (const item of findAll(root, 'li')) unwrapWords(item);
  for (const list of findAll(root, 'ol')) writeLetters(list, maker);
  joinLines(root, maker);
}

/** Feishu writes the sign or number of an item into a box beside its words. */
function restoreDrawn(box: HtmlElement, maker: Maker): void {
  const sign = findAll(box, 'div').find(({ textContent }) => SIGN.test(textContent ?? ''));
  if (!sign) return;
  const [number] = /\d+/.exec(sign.textContent ?? '') ?? [];
  const [list, item] = [maker.createElement(number ? 'ol' : 'ul'), maker.createElement('li')];
  if (number) list.setAttribute('start', number);
  sign.remove();
  moveInto(item, box);
  list.append(item);
  box.replaceWith(list);
}

/** Several editors put an inner list beside the item that it belongs to. */
function moveToItem(list: HtmlElement): void {
  const item = list.previousElementSibling;
  if (item?.nodeName === 'LI') item.append(list);
  else unwrap(list);
}

/** A single paragraph is the words of its item. Several editors write each so, and then a note would part the items by blank lines. */
function unwrapWords(item: HtmlElement): void {
  const [words, ...others] = nodesOf(item).filter((node) => isSeen(node));
  if (!words || !isElement(words) || !/^(?:P|DIV)$/.test(words.nodeName)) return;
  const areLists = others.every((other) => isElement(other) && other.matches(LISTS));
  if (areLists && !findAll(words, '*').some(isBlock)) unwrap(words);
}

function isSeen(node: HtmlNode): boolean {
  if (isElement(node)) return !node.matches('input');
  return node.nodeName !== '#comment' && Boolean(node.textContent?.trim());
}

/** Online documents have a list for each line, or one for all, and tell only by a name how far in each item stands. */
function joinLines(root: Root, maker: Maker): void {
  const lists = new OpenLists(maker);
  for (const list of findAll(root, LISTS)) {
    const line = findLine(list, root);
    const isFlat = list.querySelector(':scope > [class*="ql-indent-"]');
    const isOneOfSeveral =
      childrenOf(list).length === 1 && [findBefore(line), line.nextElementSibling].some(isLine);
    if (list.closest('li') || !(isFlat || isOneOfSeveral)) continue;
    const start = Number(list.getAttribute('start') ?? 1);
    for (const [index, item] of childrenOf(list).entries()) {
      const isNumbered = list.nodeName === 'OL' && !/^bullet/.test(item.getAttribute('data-list') ?? '');
      const names = `${item.getAttribute('class')} ${list.getAttribute('class')}`;
      const level = Number(LEVEL.exec(names)?.[1] ?? 0);
      const number = isNumbered && !isFlat ? start + index : undefined;
      lists.add({ place: line, item, tag: isNumbered ? 'ol' : 'ul', level, number });
    }
    line.remove();
  }
}

/** The largest box that holds nothing but this list. */
function findLine(list: HtmlElement, root: Root): HtmlElement {
  const around = list.parentElement;
  return around?.nodeName === 'DIV' && around !== root && childrenOf(around).length === 1 && isLine(around)
    ? findLine(around, root)
    : list;
}

function isLine(part: HtmlElement | null | undefined): boolean {
  if (!part) return false;
  if (part.matches(LISTS)) return true;
  const [only, ...others] = childrenOf(part);
  const isWhole = others.length === 0 && only?.textContent?.trim() === part.textContent?.trim();
  return part.nodeName === 'DIV' && isWhole && isLine(only);
}

/**
 * Paragraphs take the place of items that count by letters, or down to the best: notes know only digits that rise, while other texts
 * refer to these.
 */
function writeLetters(list: HtmlElement, maker: Maker): void {
  const step = list.hasAttribute('reversed') ? -1 : 1;
  const write = findLetters(list) ?? (step < 0 ? (number: number) => `${number}.` : undefined);
  if (!write) return;
  let number = Number(list.getAttribute('start') ?? (step < 0 ? childrenOf(list).length : 1));
  for (const item of childrenOf(list)) {
    number = Number(item.getAttribute('value') ?? number);
    const part = maker.createElement('div');
    moveInto(part, item);
    // Behind a space that breaks no line, it begins no list.
    findFirstLine(part).prepend(`${write(number)}${step < 0 ? '\u00a0' : ' '}`);
    number += step;
    list.before(part);
  }
  list.remove();
}

/** The innermost box in which its text begins. */
function findFirstLine(part: HtmlElement): HtmlElement {
  const first = nodesOf(part).find((node) => node.textContent?.trim());
  const isBox = first && isElement(first) && first.matches('div, p, h1, h2, h3, h4, h5, h6');
  return isBox ? findFirstLine(first) : part;
}
