import MarkdownIt from 'markdown-it';
import { ADDRESS_EDGE, findAddressesInChinese } from '../../../common/markdown/addressEdges';
import { TEXT_COLOR } from '../../../common/markdown/colors';
import { hideCodeAndMath } from '../../../common/markdown/hideCodeAndMath';
import { blankOutCode, WIKI_LINK } from '../../../common/markdown/wikiLinks';
import { parseBlocks } from '../../markdown/parseBlocks';
import { findBracketLinks, type Span } from './findBracketLinks';

/** None of these reads the text again and again, whatever is left open in it. */
const MARKUP: readonly RegExp[] = [
  // Wiki links, also with escaped brackets.
  new RegExp(WIKI_LINK, 'g'),
  /\\?\[\\?\[[^[\]\n]*\]\\?\]/g,
  // HTML: comments, elements that hold no prose, tags, entities.
  /<!--.*?(?:-->|$)/gs,
  /<(a|code|pre|script|style)\b[^<>]*>(?:(?!<\1\b).)*?<\/\1>/gis,
  /<\/?[a-z](?:[^<>\n]|\n(?!\s*\n))*>/gi,
  /&#?\w+;/g,
  // Addresses of any scheme.
  new RegExp(
    String.raw`\b(?:[a-z][a-z\d+.-]{0,30}:\/\/|mailto:|data:\w+\/|www\.)(?:(?!${ADDRESS_EDGE})[^\s<>])+`,
    'giu',
  ),
  // Names of files.
  /(?<![\p{L}\p{N}_-])[\p{L}\p{N}_-]+\.[a-z]\w{0,3}(?!\w)/giu,
  // Hashtags.
  /(?<![\p{L}\p{N}_])#[\p{L}_][\p{L}\p{N}_-]*/gu,
  // A table block that the parser has passed over, as in a quote.
  /:::zezar-table.*\r?\n.*/g,
  // The first lines of containers and callouts, whose titles are shown as plain text. Then the numbers of lists.
  /^[ \t>]*(?::::|>[ \t]*\[!\w+\]).*/gm,
  /^[ \t>]*\d+[.)](?=\s)/gm,
  // Colours.
  new RegExp(String.raw`\{(?:color:)?(?:${TEXT_COLOR})\}|\{/color\}|@(?:${TEXT_COLOR})\{`, 'gi'),
];

const { linkify } = new MarkdownIt().use(findAddressesInChinese);

/** The text with blanks in the place of all that is no prose. Every other character keeps its place and its line. */
export function maskMarkup(markdown: string): string {
  const text = maskCodeSpans(markdown);
  const spans = [
    ...findBracketLinks(text),
    ...MARKUP.flatMap((pattern) =>
      [...text.matchAll(pattern)].map(({ index, 0: found }): Span => [index, index + found.length]),
    ),
    ...(linkify.match(text) ?? []).map(({ index, lastIndex }): Span => [index, lastIndex]),
  ];
  return blankSpans(text, spans);
}

/** Blanks code, formulas and the data of table blocks. */
function maskCodeSpans(markdown: string): string {
  const text = hideCodeAndMath(
    markdown,
    { hideSpan: blank, hideBlock: (block) => blank(block.text) },
    parseBlocks,
  );
  // What the index of links takes for code counts too: it would not see a link there.
  return blankOutCode(text).replace(/ +/g, (blanks, at: number) => blank(text.slice(at, at + blanks.length)));
}

function blankSpans(text: string, spans: readonly Span[]): string {
  let masked = '';
  let done = 0;
  for (const [start, end] of spans.toSorted((one, other) => one[0] - other[0])) {
    if (end <= done) continue;
    const from = Math.max(start, done);
    masked += text.slice(done, from) + blank(text.slice(from, end));
    done = end;
  }
  return masked + text.slice(done);
}

function blank(text: string): string {
  return text.replace(/[^\n]/g, ' ');
}
