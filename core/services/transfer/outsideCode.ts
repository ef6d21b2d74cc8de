import { createBlockParser, type ParseBlocks } from '../../../common/markdown/createBlockParser';
import { exportMarkdown } from '../../../common/markdown/exportMarkdown';
import {
  createProtectCodeAndMath,
  type ProtectCodeAndMath,
} from '../../../common/markdown/protectCodeAndMath';
import { readHtmlBlocks } from './readHtmlBlocks';

interface Tools {
  readonly parseBlocks: ParseBlocks;
  readonly protect: ProtectCodeAndMath;
}

let tools: Promise<Tools> | undefined;

/** Changes a note's text but for its code and formulas, where `[[ -f x ]]` and `a[i](x)` are no links. */
export async function changeOutsideCode(text: string, change: (visible: string) => string): Promise<string> {
  return (await getMarkdownTools()).protect(text, change);
}

/** A note's text for other programs. */
export async function toOtherPrograms(text: string): Promise<string> {
  return exportMarkdown(text, await getMarkdownTools());
}

export async function findOutsideCode<Found>(
  text: string,
  find: (visible: string) => readonly Found[],
): Promise<readonly Found[]> {
  let found: readonly Found[] = [];
  await changeOutsideCode(text, (visible) => {
    found = find(visible);
    return '';
  });
  return found;
}

const TARGET = String.raw`(?:\((?:[^()\s]|\([^()\s]*\))*(?:\s+(?:"[^"]*"|'[^']*'))?\)|\[[^[\]]*\])`;
const PICTURE = String.raw`!\[[^[\]]*\]${TARGET}`;
const MARKED = [
  '(?<code>`[^`]+`)',
  // The badges and remarks of a README.
  String.raw`\[\s*(?:${PICTURE}\s*)+\]${TARGET}|${PICTURE}|<img\b[^<>]*>|<!--.*?-->`,
  String.raw`\[(?<link>(?:\\.|[^[\]\\])+)\]\([^()\s]+\)`,
  String.raw`\*\*(?=\S)(?<bold>(?:\\.|[^*\\])+)(?<=\S)\*\*`,
  '\\\\(?<sign>[!-/:-@[-`{-~])',
  String.raw`<(?<tag>u|mark|span|su[bp]|small|a)(?:\s[^<>]*)?>(?<dressed>.*?)</\k<tag>>`,
].join('|');

/** In a stranger's line of a megabyte, looking for the end of each mark takes minutes. */
const LONGEST_HEADING = 10_000;

/**
 * A heading as the title of a note, which has no format and knows no escapes. Single signs stay, as in "长*宽*高" and "== 和 === 的区别",
 * and so does code with its marks.
 */
export function toTitle(heading = ''): string {
  if (heading.length > LONGEST_HEADING) return heading;
  const title = heading.replace(new RegExp(MARKED, 'g'), (...found) => {
    const { code, link, bold, sign, dressed }: Readonly<Record<string, string | undefined>> = found.at(-1);
    return code ?? sign ?? toTitle(link ?? bold ?? dressed);
  });
  return title === heading ? title : title.replace(/(?:\s|&nbsp;)+/g, ' ').trim();
}

/** By the first `# heading` that says something, or nothing. A comment in a block of code is none. */
export async function findTitle(text: string): Promise<string> {
  const markdown = await readHtmlBlocks(text);
  if (!/^#[ \t]/m.test(markdown)) return '';
  const blocks = (await getMarkdownTools()).parseBlocks(markdown);
  for (const [index, { content }] of blocks.entries()) {
    const { type, markup, level } = blocks[index - 1] ?? {};
    const title = type === 'heading_open' && markup === '#' && level === 0 && toTitle(content);
    if (title) return title;
  }
  return '';
}

export function getMarkdownTools(): Promise<Tools> {
  tools ??= loadTools();
  return tools;
}

async function loadTools(): Promise<Tools> {
  const { default: MarkdownIt } = await import('markdown-it');
  const parseBlocks = createBlockParser(new MarkdownIt());
  return { parseBlocks, protect: createProtectCodeAndMath(parseBlocks) };
}
