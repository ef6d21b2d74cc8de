import MarkdownIt, { type Token } from 'markdown-it';
import { mathPlugin } from './syntax/math';

const parser = new MarkdownIt();
mathPlugin(parser, { render: false });
parser.core.ruler.enableOnly(['block']);

/**
 * The blocks of a text with their lines, as `split('\n')` counts them, but not what stands inside. Marks that preserve
 * blanks are read as blanks: a text has the same blocks with them and without.
 */
export function parseBlocks(markdown: string): readonly Token[] {
  return parser.parse(markdown.replace(/[\r\u00a0\u200b]/g, ' '), {});
}
