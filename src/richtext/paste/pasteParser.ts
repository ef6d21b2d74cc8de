import MarkdownIt, { type Token } from 'markdown-it';
import { findAddressesInChinese } from '../../../common/markdown/addressEdges';
import { footnotePlugin } from '../../../common/markdown/footnotes';
import { mathPlugin } from '../../markdown/syntax/math';

export const pasteParser = new MarkdownIt();
mathPlugin(pasteParser, { render: false });
// Which targets make a link is for `normalizeLinkHref` to say. The parser would refuse those of files.
pasteParser.validateLink = () => true;
pasteParser
  .use(footnotePlugin)
  .use(findAddressesInChinese)
  .linkify.add('app:', 'http:')
  .add('file:', { validate: /^\/\/\S*[^\s\p{P}]/u });

export function isBlockFormula({ type }: Token): boolean {
  return type === 'zezar_math_block';
}

export function normalizeLineEndings(text: string): string {
  return text.replace(/\r\n?/g, '\n');
}
