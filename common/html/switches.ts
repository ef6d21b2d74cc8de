import { findAll, type HtmlElement, type HtmlNode, isElement, type Root } from './dom';
import { HIDDEN } from './pageParts';

const BOXES = 'input[type="checkbox" i], input[type="radio" i]';
const MENUS =
  'nav, header, footer, [role="navigation"], [role="banner"], [role="contentinfo"], [role="menu"]';
const BLOCKS = 'div, p, ul, ol, table, nav, section, article, main, header, footer, aside, form, h1, h2, h3';
/** Words for those who can't see the switch. */
const SPOKEN = '[class*="visually-hidden"], [class*="sr-only"], [class*="screen-reader"]';
const FIELD = /^(?:INPUT|SELECT|TEXTAREA|BUTTON)$/;
const INLINE = /^(?:SPAN|LABEL|B|I|EM|STRONG|FONT|P|LI|DT|DD)$/;

/** What the user has ticked in a live page stands in no attribute. What opens its menus is no choice. */
export function settleChoices(root: Root): void {
  removeSwitches(root);
  for (const choice of findAll(root, 'input')) {
    if (!('checked' in choice)) continue;
    if (choice.checked) choice.setAttribute('checked', '');
    else choice.removeAttribute('checked');
  }
}

/**
 * Pages open their menus and tabs by hidden boxes, which no reader ever sees. Those of a task or a question have words beside
 * them, or stand in a table.
 */
function removeSwitches(root: Root): void {
  const boxes = findAll(root, BOXES);
  // One can lie beside the next, so all are judged before the first goes.
  for (const box of boxes.filter(isSwitch)) box.remove();
}

function isSwitch(box: HtmlElement): boolean {
  if (box.matches('td *, th *')) return false;
  if (box.matches(`:is(${MENUS}) :not(form *)`)) return true;
  if (box.matches(HIDDEN) && !box.matches('form *')) return true;
  return !hasWordsBeside(box, box);
}

function hasWordsBeside(part: HtmlNode, box: HtmlElement): boolean {
  const after = findNext(part, 'nextSibling');
  if (after && isWording(after, box)) return true;
  const before = findNext(part, 'previousSibling');
  // A link leads to the page whose parts the switch shows.
  if (before && before.nodeName !== 'A' && !isBlock(before) && isWording(before, box)) return true;
  const { parentElement } = part;
  if (!parentElement) return false;
  const isAlone = !after && !before;
  if (isAlone && parentElement.nodeName === 'LI') return true; // a task without words
  return (isAlone || INLINE.test(parentElement.nodeName)) && hasWordsBeside(parentElement, box);
}

/** Past what shows nothing, such as the drawing of a box. */
function findNext(part: HtmlNode, direction: 'nextSibling' | 'previousSibling'): HtmlNode | null {
  let next = part[direction];
  while (next && !showsSomething(next)) next = next[direction];
  return next;
}

function showsSomething(node: HtmlNode): boolean {
  if (node.nodeName === '#comment') return false;
  const isField = FIELD.test(node.nodeName);
  return isField || Boolean(node.textContent?.trim()) || (isElement(node) && holdsPicture(node));
}

function holdsPicture(element: HtmlElement): boolean {
  return element.nodeName === 'IMG' || Boolean(element.querySelector('img'));
}

function isBlock(node: HtmlNode): boolean {
  return isElement(node) && node.matches(BLOCKS);
}

/** Whether it can say what the box stands for. */
function isWording(node: HtmlNode, box: HtmlElement): boolean {
  if (!isElement(node)) return true;
  if (FIELD.test(node.nodeName) || node.matches('ul, ol, nav')) return false;
  const target = node.getAttribute('for');
  if (target !== null && target !== box.getAttribute('id')) return false;
  if (node.matches(SPOKEN) || node.querySelector(SPOKEN) || node.querySelectorAll('label').length > 1)
    return false;
  // In an item, the words can come in several paragraphs.
  return box.matches('li *') || !isBlock(node) || !node.querySelector(BLOCKS);
}
