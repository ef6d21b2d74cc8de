import MarkdownIt, { type Token } from 'markdown-it';
import cjkFriendly from 'markdown-it-cjk-friendly';
import { findAddressesInChinese } from '../../../../common/markdown/addressEdges';
import { footnotePlugin } from '../../../../common/markdown/footnotes';
import { colorTextPlugin } from '../../../markdown/syntax/colorText';
import { highlightPlugin } from '../../../markdown/syntax/highlight';
import { mathPlugin } from '../../../markdown/syntax/math';
import { underlinePlugin } from '../../../markdown/syntax/underline';
import { wikiLinkPlugin } from '../../../markdown/syntax/wikiLinks';
import { keepLabelsPlugin } from './keepLabelsPlugin';
import { keepSourcePlugin } from './keepSourcePlugin';

/** The link definitions of a note, by their labels. */
export type References = Readonly<Record<string, unknown>>;

const parser = createParser();
const blockParser = createParser();
blockParser.core.ruler.enableOnly(['normalize', 'block']);

export function parseMarkdown(text: string, references: References): Token[] {
  return parser.parse(text, { references: Object.create(references) });
}

/** Whether a link or a picture may have a target. */
export function isSafeTarget(target: string): boolean {
  return parser.validateLink(target);
}

/** For the text of a heading or a cell, in which no block can begin. */
export function parseLine(text: string, references: References): Token[] {
  return parser.parseInline(text, { references })[0]?.children ?? [];
}

/** The blocks alone, without what stands inside. */
export function parseOutline(text: string): { readonly tokens: Token[]; readonly references: References } {
  const references = {};
  return { tokens: blockParser.parse(text, { references }), references };
}

/** It has the preview's rules in the preview's order, so that both find the same marks in a text. */
function createParser() {
  const md = new MarkdownIt({ html: true, linkify: true });
  md.use(cjkFriendly).use(findAddressesInChinese).use(footnotePlugin);
  mathPlugin(md, { render: false });
  underlinePlugin(md);
  highlightPlugin(md);
  colorTextPlugin(md);
  wikiLinkPlugin(md);
  keepSourcePlugin(md);
  keepLabelsPlugin(md);

  // Bare addresses stay text. The inline rule for them remains, since no mark opens inside of one.
  // Escapes stay tokens of their own.
  md.core.ruler.disable(['linkify', 'text_join']);
  md.normalizeLink = (target) => target;
  md.normalizeLinkText = (text) => text;
  const isSafe = md.validateLink;
  md.validateLink = (target) => /^(?:file:|app:|data:image\/)/i.test(target) || isSafe(target);
  return md;
}
