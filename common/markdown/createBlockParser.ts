import type { MarkdownIt, Token } from 'markdown-it';
import { footnotePlugin } from './footnotes';
import { addMathBlocks } from './mathBlock';

/**
 * The blocks of a text with their lines, as `split('\n')` counts them, but not what stands inside. Marks that preserve
 * blanks are read as blanks: a text has the same blocks with them and without.
 */
export type ParseBlocks = (markdown: string) => readonly Token[];

/** Takes a fresh parser from its caller, so that the core can start without loading the library. */
export function createBlockParser(parser: MarkdownIt): ParseBlocks {
  parser.use(addMathBlocks).use(footnotePlugin);
  parser.core.ruler.enableOnly(['block']);
  return (markdown) => parser.parse(markdown.replace(/[\r\u00a0\u200b]/g, ' '), {});
}
