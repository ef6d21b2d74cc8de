import { isOwnAddress } from '../../../../common/addresses';
import { restoreTasks } from '../../../../common/markdown/exportedTasks';
import { writeFaces } from '../../../../common/markdown/faces';
import { readField } from '../../../../common/markdown/formFields';
import { formulaLine, isDrawnFormula } from '../../../../common/markdown/formulaMarkup';
import { findLetters } from '../../../../common/markdown/listLetters';
import { HIGHLIGHTED } from '../../../../common/markdown/officeMarkup';
import { PLAYERS, readPlayer } from '../../../../common/markdown/players';
import { isNoteMark, raisedText } from '../../../../common/markdown/raisedText';
import { readTexSources } from '../../../../common/markdown/texSources';
import { IN_WINGDINGS, showWingdings } from '../../../../common/markdown/wingdings';
import { restoreLists } from '../../../../common/markdown/wordLists';
import { mathHtml } from '../../mathHtml';
import { parseHtml } from './parseHtml';
import { boxText } from './takeTick';

/**
 * HTML of another program, with its formulas and lists as those of notes. Its powers become text, and so do the fields of its
 * forms but for tasks: notes know neither.
 */
export function parsePastedHtml(html: string): HTMLTemplateElement {
  const template = parseHtml(html);
  restoreLists<Element, Node>(template.content.querySelectorAll('p'), (tag) => document.createElement(tag));
  for (const list of template.content.querySelectorAll('ol')) writeLetters(list);
  restoreTasks<Element, Node>(template.content, (tag) => document.createElement(tag));
  showWingdings(template.content.querySelectorAll(IN_WINGDINGS));
  // The editor passes over all that stands in one.
  for (const box of template.content.querySelectorAll('object:not([data], [classid], [type])')) {
    box.replaceWith(...box.childNodes);
  }
  for (const words of template.content.querySelectorAll('[style*="-highlight:"]')) markHighlighted(words);
  replaceTypesetFormulas(template.content);
  writeFaces(template.content);
  writePowers(template.content);
  linkPlayers(template.content);
  for (const field of template.content.querySelectorAll('input, select, textarea')) {
    if (!field.matches('input[type="checkbox"]')) field.replaceWith(readField(field));
    else if (!field.closest('li')) field.replaceWith(boxText(field));
  }
  return template;
}

/** Paragraphs take the place of items that count by letters. */
function writeLetters(list: HTMLOListElement): void {
  const write = findLetters(list);
  if (!write) return;
  let number = list.start;
  const parts = [...list.children].map((item) => {
    if (!(item instanceof HTMLLIElement)) return item;
    number = item.value || number;
    const part = document.createElement('div');
    part.append(...item.childNodes);
    const [first] = [...part.childNodes].filter((node) => node.textContent?.trim());
    (first instanceof HTMLParagraphElement ? first : part).prepend(`${write(number)} `);
    number++;
    return part;
  });
  // Several editors put a nested list beside the item that it belongs to.
  const item = list.parentElement?.matches('ol, ul') && list.previousElementSibling;
  if (item) item.append(...parts);
  else list.before(...parts);
  list.remove();
}

function markHighlighted(words: Element): void {
  if (!HIGHLIGHTED.test(words.getAttribute('style') ?? '')) return;
  const mark = document.createElement('mark');
  mark.append(...words.childNodes);
  words.append(mark);
}

export function mathElement(latex: string, isBlock: boolean): DocumentFragment {
  return parseHtml(mathHtml(latex, isBlock, false)).content;
}

function replaceTypesetFormulas(content: DocumentFragment): void {
  readTexSources<Element>(content, (tag) => document.createElement(tag));
  for (const formula of content.querySelectorAll('.katex-display, .katex, math')) {
    const latex = formula.querySelector('annotation[encoding="application/x-tex"]')?.textContent;
    if (!latex || !content.contains(formula)) continue;
    formula.replaceWith(mathElement(latex, formula.matches('.katex-display, math[display="block"]')));
  }
  writeFormulas(content);
}

/** What a browser copies lacks the LaTeX, which the page doesn't show. */
function writeFormulas(content: DocumentFragment): void {
  if (!content.querySelector('math')) return;
  const isForeign = (element: Element) => !element.closest('[data-latex]');
  for (const drawing of content.querySelectorAll('[aria-hidden="true"]')) {
    if (isForeign(drawing) && isDrawnFormula(drawing)) drawing.remove();
  }
  for (const formula of content.querySelectorAll('math')) {
    if (!isForeign(formula)) continue;
    const line = document.createElement(formula.getAttribute('display') === 'block' ? 'div' : 'span');
    line.textContent = formulaLine(formula);
    formula.replaceWith(line);
  }
}

/** Those of the program's own notes are told by their addresses. */
function linkPlayers(content: DocumentFragment): void {
  for (const player of content.querySelectorAll(PLAYERS)) {
    const played = readPlayer(player);
    if (!played || isOwnAddress(played.address)) continue;
    const [line, link] = [document.createElement('p'), document.createElement('a')];
    link.href = played.address;
    link.textContent = played.label;
    line.append(link);
    player.replaceWith(line);
  }
}

function writePowers(content: DocumentFragment): void {
  for (const element of content.querySelectorAll('sup, [style*="super"]')) {
    const isRaised =
      element.localName === 'sup' || /vertical-align:\s*super/i.test(element.getAttribute('style') ?? '');
    if (!isRaised || !content.contains(element) || isNoteMark(element)) continue;
    if (element.querySelector('[data-latex], img') === null) {
      element.replaceWith(raisedText(element.textContent.trim()));
    }
  }
}
