/*
 * Walks down a tree of nodes and gives its Markdown as lines. Inline nodes gather until a block or
 * the end comes, and then become one paragraph; a block is converted by its tag. Quotes, list
 * items and unknown containers send their content through the same walk, so blocks can nest, and
 * each level puts its own prefix or indent before the lines it gets back.
 */
import { collapseSpaces } from '../../text/pastedText';
import { tableToMarkdown } from '../tables/htmlTableToMarkdown';
import { holdsBlocks, isBlockElement } from './blockElements';
import { codeFence } from './code';
import { cellToMarkdown, inlineHtmlToMarkdown } from './inlineHtmlToMarkdown';
import { joinLines } from './joinLines';
import { findOwnMarkdown } from './ownMarkup';
import { takeTick } from './takeTick';

/**
 * The Markdown of nodes that follow each other. A blank line stands between all blocks: without it the text behind a list
 * would belong to its last item, the one behind a table would be a row of it, and the one above a rule a heading.
 */
export function htmlToLines(nodes: Iterable<Node>): string[] {
  const lines: string[] = [];
  const add = (block: readonly string[]) => {
    // Blanks between two blocks give an empty paragraph, which must not leave a second blank line.
    if (block.length === 0) return;
    if (lines.length > 0) lines.push('');
    for (const line of block) lines.push(line);
  };
  let words: Node[] = [];
  for (const node of nodes) {
    // A link around blocks stays a link.
    if (isBlockElement(node) || (holdsBlocks(node) && node.localName !== 'a')) {
      add(paragraph(words));
      words = [];
      add(htmlBlockToMarkdown(node));
    } else {
      words.push(node);
    }
  }
  add(paragraph(words));
  return lines;
}

function htmlBlockToMarkdown(block: Element): string[] {
  const own = findOwnMarkdown(block);
  if (own) return splitLines(own);
  switch (block.localName) {
    case 'h1':
    case 'h2':
    case 'h3':
    case 'h4':
    case 'h5':
    case 'h6': {
      const text = collapseSpaces(joinLines(inlineHtmlToMarkdown(block.childNodes)));
      return text === '' ? [] : [`${'#'.repeat(Number(block.localName.slice(1)))} ${text}`];
    }
    case 'ul':
    case 'ol':
      return htmlListToMarkdown(block);
    case 'pre':
      return splitLines(codeFence(block));
    case 'blockquote':
      return htmlToLines(block.childNodes).map((line) => `> ${line}`);
    case 'table': {
      const cells = block.querySelectorAll('td, th, caption');
      // A number from a spreadsheet.
      if (cells.length === 1) return htmlToLines(cells);
      // The slice gives one blank line behind a caption and none where there is no caption.
      const caption = htmlToLines(block.querySelectorAll('caption'));
      return [
        ...caption,
        ...caption.slice(0, 1).map(() => ''),
        ...splitLines(tableToMarkdown(block, cellToMarkdown)),
      ];
    }
    case 'hr':
      return ['---'];
    default:
      return htmlToLines(block.childNodes);
  }
}

function paragraph(nodes: readonly Node[]): string[] {
  // Three breaks with blanks between them come down to two, so a paragraph holds at most one blank
  // line in a row.
  const text = collapseSpaces(inlineHtmlToMarkdown(nodes))
    .replace(/ ?\n ?/g, '\n')
    .replace(/\n{3,}/g, '\n\n');
  return splitLines(text.trim());
}

function htmlListToMarkdown(list: Element, indent = ''): string[] {
  const isOrdered = list instanceof HTMLOListElement;
  // One less than the first number, as each item counts up before it is written.
  let number = isOrdered ? list.start - 1 : 0;
  /** Below the words of the last item. */
  let inner = `${indent}  `;
  return [...list.children].flatMap((item) => {
    // An item's own value wins and the count goes on from it: a start of 3 with a value of 7 on
    // the second item gives 3, 7, 8. A value of 0 counts as none.
    number = (item instanceof HTMLLIElement && item.value) || number + 1;
    const marker = `${isOrdered ? `${number}.` : '-'} `;
    // What belongs to an item must begin below its words: three blanks behind `9. `, four behind
    // `10. `.
    inner = indent + ' '.repeat(marker.length);
    const isTicked = takeTick(item);
    const box = isTicked === undefined ? '' : `[${isTicked ? 'x' : ' '}] `;
    const content = [...item.childNodes];
    // Lists are left out here, since the walk would put a blank line before them. They follow
    // behind all other content of the item.
    const [first = '', ...further] = htmlToLines(content.filter((node) => !isList(node)));
    const indented = further.map((line) => (line === '' ? '' : inner + line));
    const nested = content.filter(isList).flatMap((part) => htmlListToMarkdown(part, inner));
    return [(indent + marker + box + first).trimEnd(), ...indented, ...nested];
  });
}

function isList(node: Node): node is HTMLUListElement | HTMLOListElement {
  return node instanceof Element && (node.localName === 'ul' || node.localName === 'ol');
}

function splitLines(text: string): string[] {
  // Splitting an empty text would give one empty line, which would count as a block.
  return text === '' ? [] : text.split('\n');
}
