import { isOwnAddress } from '../../../../common/addresses';
import { escapeWords } from '../../../../common/markdown/escapeWords';
import { angleBracketUrl } from '../../../utils/links/linkTargets';
import { normalizeLinkHref } from '../../links/normalizeLinkHref';
import { collapseSpaces } from '../../text/pastedText';
import { isBlockElement } from './blockElements';
import { codeSpan } from './code';
import { imageToMarkdown } from './imageToMarkdown';
import { joinLines } from './joinLines';
import { findOwnMarkdown, restoreAppAddress } from './ownMarkup';

const MARKERS: Readonly<Record<string, string>> = {
  strong: '**',
  b: '**',
  em: '*',
  i: '*',
  del: '~~',
  s: '~~',
  strike: '~~',
  mark: '==',
};

/** Nodes that follow each other on a line. In the text of a link, brackets would end the link. */
export function inlineHtmlToMarkdown(nodes: Iterable<Node>, isLinkText = false): string {
  let markdown = '';
  let marker = '';
  let text = '';
  for (const node of nodes) {
    const nextMarker = markerOf(node);
    // Office programs begin a new element with each change of font or language: stars between two of them would show.
    if (nextMarker !== marker) {
      markdown += mark(text, marker);
      marker = nextMarker;
      text = '';
    }
    text += convert(node, isLinkText);
  }
  return markdown + mark(text, marker);
}

/** All of a table's cell in one line. */
export function cellToMarkdown(cell: Element): string {
  return joinLines(inlineHtmlToMarkdown(cell.childNodes));
}

/** Markers work only where they touch the words. */
function mark(text: string, marker: string): string {
  const words = text.trim();
  if (marker === '' || words === '') return text;
  const start = text.indexOf(words);
  return text.slice(0, start) + marker + words + marker + text.slice(start + words.length);
}

function markerOf(node: Node): string {
  return (node instanceof Element && MARKERS[node.localName]) || '';
}

function convert(node: Node, isLinkText: boolean): string {
  if (node instanceof Text) {
    const text = escapeWords(collapseSpaces(node.data));
    return isLinkText ? text.replace(/\\.|[[\]]/g, (sign) => (sign.length > 1 ? sign : `\\${sign}`)) : text;
  }
  if (!(node instanceof Element)) return '';
  const own = findOwnMarkdown(node);
  if (own) return own;
  switch (node.localName) {
    case 'br':
      return '\n';
    case 'code':
      return codeSpan(node);
    case 'img':
      return imageToMarkdown(node);
    case 'a':
      return link(node);
    default: {
      const text = inlineHtmlToMarkdown(node.childNodes, isLinkText);
      return isBlockElement(node) ? ` ${text} ` : text;
    }
  }
}

function link(anchor: Element): string {
  const href = restoreAppAddress(anchor.getAttribute('href') ?? '');
  const target = normalizeLinkHref(href, { allowRelative: true });
  // The address of a page leads nowhere after a restart.
  if (target === '' || isOwnAddress(target)) return inlineHtmlToMarkdown(anchor.childNodes);
  const text = joinLines(inlineHtmlToMarkdown(anchor.childNodes, true));
  if (text !== '') return `[${text}](${angleBracketUrl(target)})`;
  // Headings carry links to themselves that nobody sees.
  return target.includes('#') ? '' : target;
}
