/*
 * Turns Markdown into a flat list of whiteboard blocks in the order of the text. Merged tables are
 * first rewritten as plain rows, then the outline parser finds code and formulas, which become one
 * block each. The lines between them are read one at a time: a line with pictures is split around
 * them, and another becomes a heading, item, quote, divider or paragraph by how it begins.
 */
import type { Token } from 'markdown-it';
import { layOutCells } from '../../../common/markdown/layOutCells';
import { replaceTableBlocks } from '../../../common/markdown/replaceTableBlocks';
import { rowsToMarkdownTable } from '../../../common/markdown/rowsToMarkdownTable';
import { isAudioSource } from '../../markdown/text/imageSources';
import { parseOutline } from '../../richtext/bridge/reading/parser';
import { isTableRow } from '../../utils/previews/markdownBlocks';
import { replaceMarkdownLinks } from '../../utils/previews/markdownLinks';
import { headingFontSize } from '../../utils/whiteboards/canvasText';
import { type ReadingOptions, readWords, type Words } from './readWords';

export type TextBlock = Words & { readonly fontSize: number } & (
    | { readonly type: 'paragraph' | 'listitem' | 'quote' }
    | { readonly type: 'header'; readonly level: number }
    | { readonly type: 'codeblock'; readonly language: string }
  );

interface ImageBlock extends Pick<Words, 'link'> {
  readonly type: 'image';
  readonly alt: string;
  readonly url: string;
}

export type MarkdownBlock = TextBlock | ImageBlock | { readonly type: 'divider' };

const FORMULA = 'zezar_math_block';
/** Their lines belong together. */
const WHOLE_BLOCKS = new Set(['fence', 'code_block', FORMULA]);
export const BODY_SIZE = 16;
export const CODE_SIZE = 14;
/**
 * What follows a picture inside a link, such as `](v "title")`. The group holds the address up to
 * the first space.
 */
const LINK_END = /^\]\(([^()\s]*)[^()]*\)/;

/** What of a text gets a place of its own on a whiteboard: each line, each picture, each piece of code and each formula. */
export function parseMarkdownBlocks(markdown: unknown, options?: ReadingOptions): MarkdownBlock[] {
  if (typeof markdown !== 'string') return [];
  // Comes before both the split and the parse, so that the line numbers in `token.map` fit
  // `lines`.
  const text = mergedTablesToRows(markdown);
  const lines = text.split('\n');
  const blocks: MarkdownBlock[] = [];
  // The first line that no block covers yet. It moves on only behind a whole block.
  let done = 0;
  const readUpTo = (end: number) => {
    for (const line of lines.slice(done, end).map((written) => written.trim())) {
      if (line !== '') blocks.push(...(splitAtImages(line, options) ?? [readLine(line, options)]));
    }
  };
  for (const token of parseOutline(text).tokens) {
    if (!token.map || !WHOLE_BLOCKS.has(token.type)) continue;
    const [start, end] = token.map;
    readUpTo(start);
    const written = lines.slice(start, end).join('\n').trim();
    // A formula keeps its delimiters, as it is taken from the source lines. Code comes from the
    // token, without its fences.
    blocks.push(token.type === FORMULA ? bodyText('paragraph', { text: written }) : readCode(token));
    done = end;
  }
  readUpTo(lines.length);
  return blocks;
}

/** Their own form is nothing to read, and a board merges no cells. */
function mergedTablesToRows(markdown: string): string {
  return replaceTableBlocks(markdown.split('\n'), (_block, rows) =>
    rowsToMarkdownTable(layOutCells(rows)),
  ).join('\n');
}

function readCode({ content, info }: Token): MarkdownBlock {
  // Only one line break goes, so blank lines at the end of the code stay.
  return { type: 'codeblock', text: content.replace(/\n$/, ''), language: info.trim(), fontSize: CODE_SIZE };
}

/** Nothing for a line without a picture. */
function splitAtImages(line: string, options?: ReadingOptions): MarkdownBlock[] | undefined {
  const images: MarkdownBlock[] = [];
  // Each picture leaves a line break, so there is one text more than pictures: `a ![x](u) b` gives
  // `a ` and ` b`, with picture 0 between them.
  const texts = replaceMarkdownLinks(line, '![', (alt, url) => {
    images.push(isAudioSource(url) ? bodyText('paragraph', { text: '[语音]' }) : { type: 'image', alt, url });
    return '\n';
  }).split('\n');
  if (images.length === 0) return undefined;

  // Of a picture that leads somewhere, the link stands around it.
  const links = images.map((_image, index) =>
    texts[index]?.endsWith('[') ? LINK_END.exec(texts[index + 1] ?? '') : null,
  );
  return texts.flatMap((text, index) => {
    // Cuts off the link's own signs. `[![a](u)](v) t` leaves `[` and `](v) t`: the first becomes
    // empty and gives no block, the picture gets `v`, and the second loses four characters and
    // gives `t`.
    const words = text.slice(links[index - 1]?.[0].length ?? 0, links[index] ? -1 : undefined).trim();
    const link = links[index]?.[1];
    return [
      ...(words ? [bodyText('paragraph', readWords(words, false, options))] : []),
      ...images.slice(index, index + 1).map((image) => (link ? { ...image, link } : image)),
    ];
  });
}

function readLine(line: string, options?: ReadingOptions): MarkdownBlock {
  const read = (text: string) => readWords(text, true, options);
  const [, hashes, heading] = /^(#{1,6})\s+(.+)/s.exec(line) ?? [];
  if (hashes && heading) {
    const level = hashes.length;
    return { type: 'header', level, ...read(heading), fontSize: headingFontSize(level) };
  }
  // `---` has no space after its first sign, so it passes on to the divider below. `3. x` keeps
  // its number, while `- x` becomes `• x`.
  const [, number, item] = /^(?:[-*+]|(\d+\.))\s+(.+)/s.exec(line) ?? [];
  if (item) {
    const { text, link } = read(item);
    return bodyText('listitem', { text: `${number ?? '•'} ${text}`, link });
  }
  if (line.startsWith('>')) return bodyText('quote', read(line.slice(1).trimStart()));
  if (/^[-*_]{3,}$/.test(line)) return { type: 'divider' };
  return bodyText('paragraph', readWords(line, isTableRow(line), options));
}

function bodyText(type: 'paragraph' | 'listitem' | 'quote', words: Words): MarkdownBlock {
  return { type, ...words, fontSize: BODY_SIZE };
}
