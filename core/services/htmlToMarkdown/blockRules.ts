import { findCodeSource } from '../../../common/markdown/codeSource';
import { fenceCode } from '../../../common/markdown/fenceCode';
import { readField } from '../../../common/markdown/formFields';
import { findLetters } from '../../../common/markdown/listLetters';
import { escapeInline } from '../../../common/markdown/plainText';
import { isQuestion } from '../clipper/page/answers';
import { holdsArticle, isServiceForm } from '../clipper/page/forms';
import { type HtmlElement, type HtmlNode, isElement, type Rule } from './dom';
import { writeRaised } from './inlineRules';

const DROPPED = ['script', 'style', 'noscript', 'iframe', 'svg'];

/** How an item is counted, where that isn't a single number. */
export const LABEL = 'data-zezar-label';

/** Code, a list, a table, a quotation or a heading. In words, such signs are escaped. */
const BLOCK_START = /^(?:```|[|>#]|- |\d+[.)] )/;
const CHOICES = 'input[type="checkbox"], input[type="radio"]';
const LINE_NUMBERS = '.hljs-ln-numbers, .pre-numbering, .code-snippet__line-index';

export const CODE_RULE: Rule = { tags: ['pre'], write: (_content, element) => writeCode(element) };
export const LIST_RULES: readonly Rule[] = [
  { tags: ['ul', 'ol'], write: writeList },
  { tags: ['li'], write: writeItem },
];
export const FIELD_RULE: Rule = {
  tags: ['input', 'select', 'textarea'],
  write: (_content, field) => (isBox(field) ? writeBox(field) : escapeInline(readField(field))),
};

export const BLOCK_RULES: readonly Rule[] = [
  { tags: DROPPED, write: () => '' },
  { tags: ['button'], write: (content, button) => (isQuestion(button) ? content : '') },
  CODE_RULE,
  ...LIST_RULES,
  FIELD_RULE,
  {
    tags: ['form'],
    write: (content, form) =>
      holdsArticle(form) || (form.querySelector(CHOICES) && !isServiceForm(form)) ? content : '',
  },
];

function writeCode(block: HtmlElement): string {
  if (isLineCount(block)) return '';
  const code = readCode(findCodeSource(block)).replace(/^\n+/, '').trimEnd();
  return code && `\n\n${fenceCode(code, findLanguage(block))}\n\n`;
}

/** Many blogs have a table of two blocks: the first only counts the lines of the second. */
function isLineCount({ parentNode: cell, textContent }: HtmlElement): boolean {
  if (cell?.nodeName !== 'TD' || !/^[\s\d]+$/.test(textContent ?? '')) return false;
  return Boolean(cell.nextElementSibling?.querySelector('pre'));
}

/** Highlighters part the lines by elements, and put their "copy" button among them. */
function readCode(node: HtmlNode): string {
  const name = node.nodeName.toLowerCase();
  if (name === '#text') return node.textContent ?? '';
  if (name === 'br') return '\n';
  if (name === 'button' || DROPPED.includes(name)) return '';
  if (isElement(node) && (node.matches(LINE_NUMBERS) || (name === 'pre' && isLineCount(node)))) return '';
  const text = Array.from(node.childNodes, readCode).join('');
  if (name === 'sup' && isElement(node)) return writeRaised(text, node);
  const isLine = ['div', 'p', 'li', 'tr'].includes(name) || (name === 'code' && isOneOfSeveral(node));
  return isLine && !text.endsWith('\n') ? `${text}\n` : text;
}

/** Some sites put each line of code into an element of its own. */
function isOneOfSeveral({ parentNode }: HtmlNode): boolean {
  const children = Array.from(parentNode?.childNodes ?? []).filter(
    ({ nodeName, textContent }) => nodeName !== '#text' || textContent?.trim(),
  );
  return children.length > 1 && children.every(({ nodeName }) => nodeName === 'CODE');
}

function findLanguage(block: HtmlElement): string {
  const holders = [block.querySelector('code'), block, block.parentNode];
  const classes = holders.map((element) => element?.getAttribute('class') ?? '').join(' ');
  return /\b(?:language|lang|highlight-source)-([\w+#-]+)/.exec(classes)?.[1] ?? '';
}

function writeList(content: string, list: HtmlElement): string {
  const around = list.parentNode;
  const item = around && isList(around) && findItemBefore(list);
  // Several editors put a nested list beside the item that it belongs to.
  if (item) {
    const gap = content.startsWith('\n\n') ? '\n\n' : '\n';
    return `${indentBelow(findMarker(item), gap + content.trim())}\n`;
  }
  const isLast = around?.nodeName === 'LI' && !findLabel(around) && !list.nextElementSibling;
  return isLast ? `\n${content}` : `\n\n${content}\n\n`;
}

function writeItem(content: string, item: HtmlElement): string {
  const label = findLabel(item);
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

/** Such an item becomes a paragraph. */
function findLabel(item: HtmlElement): string | undefined {
  const list = item.parentNode;
  const write = list?.nodeName === 'OL' ? findLetters(list) : undefined;
  return item.getAttribute(LABEL) ?? write?.(findNumber(item));
}

function findMarker(item: HtmlElement): string {
  if (findLabel(item)) return '';
  const list = item.parentNode;
  return list?.nodeName === 'OL' ? `${findNumber(item)}${findSign(list)} ` : '- ';
}

function isList({ nodeName }: HtmlElement): boolean {
  return nodeName === 'UL' || nodeName === 'OL';
}

function findItemBefore(part: HtmlElement): HtmlElement | null {
  let before = part.previousElementSibling;
  while (before && before.nodeName !== 'LI') before = before.previousElementSibling;
  return before;
}

/** Two lists in a row would be one, and the second would lose its numbers. */
function findSign(list: HtmlElement): string {
  let sign = '.';
  for (
    let before = list.previousElementSibling;
    before?.nodeName === 'OL' && !(before.children[0] && findLabel(before.children[0]));
    before = before.previousElementSibling
  ) {
    sign = sign === '.' ? ')' : '.';
  }
  return sign;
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

/** At the beginning of an item it is a task. In the middle of a text, as in "☒同意 ☐不同意", it is the answer of a form. */
function writeBox(box: HtmlElement): string {
  const isTicked = box.hasAttribute('checked');
  const item = [box.parentNode, box.parentNode?.parentNode].find((above) => above?.nodeName === 'LI');
  if (item && !findLabel(item) && !box.previousSibling?.textContent?.trim())
    return isTicked ? '[x] ' : '[ ] ';
  return isTicked ? '☒' : '☐';
}

function isBox(field: HtmlElement): boolean {
  return field.getAttribute('type')?.toLowerCase() === 'checkbox';
}
