import { isAudioSource } from '../../markdown/text/imageSources';
import { hideEscapedCharacters, showEscapedCharacters } from '../../utils/previews/escapedCharacters';
import { replaceMarkdownLinks } from '../../utils/previews/markdownLinks';
import { headingFontSize } from '../../utils/whiteboards/canvasText';

export type TextBlock = { readonly text: string; readonly fontSize: number } & (
  | { readonly type: 'paragraph' | 'listitem' | 'quote' }
  | { readonly type: 'header'; readonly level: number }
  | { readonly type: 'codeblock'; readonly language: string }
);

export type MarkdownBlock =
  | TextBlock
  | { readonly type: 'image'; readonly alt: string; readonly url: string }
  | { readonly type: 'divider' };

const FENCE = '```';
const BODY_SIZE = 16;
const CODE_SIZE = 14;

/** What of a text gets a place of its own on a whiteboard: each line, each picture, each piece of code. */
export function parseMarkdownBlocks(markdown: unknown): MarkdownBlock[] {
  if (typeof markdown !== 'string') return [];
  const blocks: MarkdownBlock[] = [];
  let code: OpenCode | undefined;
  for (const written of markdown.split('\n')) {
    const line = written.trim();
    if (line.startsWith(FENCE)) {
      if (code) blocks.push(codeBlock(code));
      code = code ? undefined : { language: line.slice(FENCE.length).trim(), lines: [] };
    } else if (code) code.lines.push(written);
    else if (line !== '') blocks.push(...(splitAtImages(line) ?? [readLine(line)]));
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
function splitAtImages(line: string): MarkdownBlock[] | undefined {
  const images: MarkdownBlock[] = [];
  const texts = replaceMarkdownLinks(line, '![', (alt, url) => {
    images.push(isAudioSource(url) ? bodyText('paragraph', '[语音]') : { type: 'image', alt, url });
    return '\n';
  }).split('\n');
  if (images.length === 0) return undefined;
  return texts.flatMap((text, index) => [
    ...(text.trim() ? [bodyText('paragraph', text.trim())] : []),
    ...images.slice(index, index + 1),
  ]);
}

function readLine(line: string): MarkdownBlock {
  const [, hashes, heading] = /^(#{1,6})\s+(.+)/s.exec(line) ?? [];
  if (hashes && heading) {
    return { type: 'header', level: hashes.length, text: heading, fontSize: headingFontSize(hashes.length) };
  }
  const [, number, item] = /^(?:[-*+]|(\d+\.))\s+(.+)/s.exec(line) ?? [];
  if (item) return bodyText('listitem', `${number ?? '•'} ${item}`);
  if (line.startsWith('>')) return bodyText('quote', line.slice(1).trimStart());
  if (/^[-*_]{3,}$/.test(line)) return { type: 'divider' };
  return bodyText('paragraph', removeMarks(line));
}

/** What a reader sees of a line. */
export function removeMarks(line: string): string {
  const plain = hideEscapedCharacters(line)
    .replace(/\*\*(.+?)\*\*/g, '$1')
    .replace(/\*(.+?)\*/g, '$1')
    .replace(/`(.+?)`/g, '$1');
  return showEscapedCharacters(replaceMarkdownLinks(plain, '[', (label) => label));
}

function bodyText(type: 'paragraph' | 'listitem' | 'quote', text: string): MarkdownBlock {
  return { type, text, fontSize: BODY_SIZE };
}
