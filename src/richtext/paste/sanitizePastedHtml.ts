import { normalizeLinkHref } from '../../markdown/links/normalizeLinkHref';
import { mathElement, parsePastedHtml } from '../../markdown/paste/html/parsePastedHtml';
import { textWithBreaks } from '../../markdown/paste/html/textWithBreaks';
import { onlyBlockFormula } from './pasteParser';
import { splitLine } from './splitLine';

/**
 * Prepares HTML for the editor, which takes from it only the nodes and attributes that it knows. Links lose targets
 * that can't be trusted, and formulas in any form become those of the editor.
 */
export function sanitizePastedHtml(html: string): string {
  const template = parsePastedHtml(html);
  const { content } = template;
  for (const link of content.querySelectorAll('a[href]')) {
    const href = normalizeLinkHref(link.getAttribute('href'), { allowRelative: true });
    if (href) link.setAttribute('href', href);
    else link.removeAttribute('href');
  }
  if (!isCopiedFromEditor(html)) {
    replaceBlockFormulas(content);
    replaceInlineFormulas(content);
  }
  return template.innerHTML;
}

/** What is text there was meant as text. */
export function isCopiedFromEditor(html: string): boolean {
  return html.includes(' data-pm-slice="');
}

function replaceBlockFormulas(content: DocumentFragment): void {
  for (const block of content.querySelectorAll('p, div')) {
    if (block.closest('pre, code, [data-latex]') || block.querySelector('p, div, img, [data-latex]'))
      continue;
    const latex = onlyBlockFormula(textWithBreaks(block, '\n').trim());
    if (latex) block.replaceWith(mathElement(latex, true));
  }
}

function replaceInlineFormulas(content: DocumentFragment): void {
  const walker = content.ownerDocument.createTreeWalker(content, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) if (walker.currentNode instanceof Text) texts.push(walker.currentNode);
  for (const node of texts) {
    if (node.parentElement?.closest('pre, code, math, [data-latex], .katex, style, script')) continue;
    const pieces = splitLine(node.data);
    if (!pieces.some(({ kind }) => kind === 'formula')) continue;
    node.replaceWith(
      ...pieces.map(({ kind, text }) => (kind === 'formula' ? mathElement(text, false) : text)),
    );
  }
}
