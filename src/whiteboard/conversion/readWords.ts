import type { Token } from 'markdown-it';
import { parseLine } from '../../richtext/bridge/reading/parser';

export interface Words {
  readonly text: string;
  /** Where they lead. */
  readonly link?: string;
}

export interface ReadingOptions {
  /** Leaves out what is only there for a later way back into a note: addresses, and the marks in headings, items and tables. */
  readonly wordsOnly?: boolean;
}

/** Without the marks around it, code such as `a*b*c` would lose these signs in a note. */
const MARKUP = /[*~<\\]|\b_/;

/** What a line of Markdown says. A text on a board leads to one place, so further addresses stand beside their words. */
export function readWords(line: string, keepsMarks: boolean, { wordsOnly }: ReadingOptions = {}): Words {
  const links: string[] = [];
  let text = '';
  for (const token of parseLine(line, {})) {
    // An address that stands in the text needs no other.
    const isLink = token.tag === 'a' && token.markup === '' && token.nesting !== 0;
    const isCode = token.type === 'code_inline' && MARKUP.test(token.content);
    if (!isLink) text += writeToken(token, (keepsMarks || isCode) && !wordsOnly);
    else if (token.nesting > 0) links.push(token.attrGet('href') ?? '');
    else if (links.length > 1 && !wordsOnly) text += ` (${links.at(-1)})`;
  }
  return { text, link: links[0] };
}

/** Code that only gives a look, such as a colour, is nothing to read. What is struck through has another meaning without it. */
function writeToken({ type, content, markup }: Token, keepsMarks: boolean): string {
  if (type.startsWith('wiki_') || type.startsWith('s_')) return markup;
  if (type === 'zezar_math_inline') return `$${content}$`;
  if (type === 'html_inline') return /^<br\b/i.test(content) ? '\n' : '';
  // In a table it would begin the next cell.
  if (type === 'text_special' && content === '|' && keepsMarks) return markup;
  if (type === 'code_inline' && keepsMarks) return `${markup}${content}${markup}`;
  return /^(?:strong|em)_/.test(type) && keepsMarks ? markup.replaceAll('_', '*') : content;
}
