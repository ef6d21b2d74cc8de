import { isAudioSource } from '../../markdown/text/imageSources';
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

const FENCE = '```';
export const BODY_SIZE = 16;
const CODE_SIZE = 14;
const LINK_END = /^\]\(([^()\s]*)[^()]*\)/;

/** What of a text gets a place of its own on a whiteboard: each line, each picture, each piece of code. */
export function parseMarkdownBlocks(markdown: unknown, options?: ReadingOptions): MarkdownBlock[] {
  if (typeof markdown !== 'string') return [];
  const blocks: MarkdownBlock[] = [];
  let code: OpenCode | undefined;
  for (const written of markdown.split('\n')) {
    const line = written.trim();
    if (line.startsWith(FENCE)) {
      if (code) blocks.push(codeBlock(code));
      code = code ? undefined : { language: line.slice(FENCE.length).trim(), lines: [] };
    } else if (code) code.lines.push(written);
    else if (line !== '') blocks.push(...(splitAtImages(line, options) ?? [readLine(line, options)]));
  }
  return code ? [...blocks, codeBlock(code)] : blocks;
}

interface OpenCode {
  readonly language: string;
  readonly lines: string[];
}

function codeBlock({ language, lines }: OpenCode): MarkdownBlock {
  return { type: 'codeblock', text: lines.join('\n'), language, fontSize: CODE_SIZE };
}

/** Nothing for a line without a picture. */
function splitAtImages(line: string, options?: ReadingOptions): MarkdownBlock[] | undefined {
  const images: MarkdownBlock[] = [];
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
  const [, number, item] = /^(?:[-*+]|(\d+\.))\s+(.+)/s.exec(line) ?? [];
  if (item) {
    const { text, link } = read(item);
    return bodyText('listitem', { text: `${number ?? '•'} ${text}`, link });
  }
  if (line.startsWith('>')) return bodyText('quote', read(line.slice(1).trimStart()));
  if (/^[-*_]{3,}$/.test(line)) return { type: 'divider' };
  return bodyText('paragraph', readWords(line, false, options));
}

function bodyText(type: 'paragraph' | 'listitem' | 'quote', words: Words): MarkdownBlock {
  return { type, ...words, fontSize: BODY_SIZE };
}
