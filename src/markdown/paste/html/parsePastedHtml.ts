import { isNoteMark, raisedText } from '../../../../common/markdown/raisedText';
import { mathHtml } from '../../mathHtml';
import { parseHtml } from './parseHtml';

/** HTML of another program, with its formulas as those of notes, and its powers as text: notes know no raised letters. */
export function parsePastedHtml(html: string): HTMLTemplateElement {
  const template = parseHtml(html);
  replaceTypesetFormulas(template.content);
  writePowers(template.content);
  return template;
}

export function mathElement(latex: string, isBlock: boolean): DocumentFragment {
  return parseHtml(mathHtml(latex, isBlock, false)).content;
}

function replaceTypesetFormulas(content: DocumentFragment): void {
  for (const formula of content.querySelectorAll('.katex-display, .katex, math')) {
    const latex = formula.querySelector('annotation[encoding="application/x-tex"]')?.textContent;
    if (!latex || !content.contains(formula)) continue;
    formula.replaceWith(mathElement(latex, formula.matches('.katex-display, math[display="block"]')));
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
