/*
 * Parses pasted HTML and rewrites it in place, each step working on what the last one left. Parts
 * of drawn notes become plain elements first, then the page is settled, its fields are written
 * out, and formulas and missing pictures are replaced. HTML from the editor is returned as soon as
 * it is parsed.
 */
import { findAll } from '../../../../common/html/dom';
import { writeFields } from '../../../../common/html/fields';
import { readFormula } from '../../../../common/html/formulas';
import { drawAlone, MISSING_PICTURE } from '../../../../common/html/media';
import { type SettleOptions, settleHtml } from '../../../../common/html/settleHtml';
import { mathHtml } from '../../mathHtml';
import { isCopiedFromEditor } from './ownMarkup';
import { parseHtml } from './parseHtml';

/** HTML as a reader sees it, with its formulas as those of notes. What was copied in the editor has all that it needs. */
export function parsePastedHtml(html: string, tables?: SettleOptions['tables']): HTMLTemplateElement {
  const template = parseHtml(html);
  if (isCopiedFromEditor(html)) return template;
  const { content } = template;
  const { ownerDocument: document } = content;
  restoreDrawn(content);
  const serializer = new XMLSerializer();
  const draw = drawAlone((drawing) => (drawing instanceof Node ? serializer.serializeToString(drawing) : ''));
  settleHtml(content, { document, draw, tables, hasTypedFormulas: true });
  writeFields(content, document);
  for (const math of findAll(content, 'math')) {
    const { tex, isBlock } = readFormula(math);
    // Within an element that has `data-latex`, the source is already at hand, so the drawing
    // stays.
    if (!math.closest('[data-latex]')) math.replaceWith(mathElement(tex, isBlock));
  }
  for (const picture of findAll(content, `img[src="${MISSING_PICTURE}"]`)) picture.replaceWith('［图片］');
  return template;
}

/** The callouts of a drawn note, and its links that lead nowhere else. */
function restoreDrawn(content: DocumentFragment): void {
  // The boxes are listed before the first one changes, so a callout inside another is still found
  // after it has moved into the new quote.
  for (const box of content.querySelectorAll('.markdown-callout')) {
    const quote = document.createElement('blockquote');
    quote.append(...box.childNodes);
    box.replaceWith(quote);
  }
  // Only links without an address get the stored one; a present `href` is never overwritten.
  for (const link of content.querySelectorAll('a[data-stored-href]:not([href])')) {
    link.setAttribute('href', link.getAttribute('data-stored-href') ?? '');
  }
}

function mathElement(latex: string, isBlock: boolean): DocumentFragment {
  return parseHtml(mathHtml(latex, isBlock, false)).content;
}
