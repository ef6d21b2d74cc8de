import { createBlockParser, type ParseBlocks } from '../../../common/markdown/createBlockParser';
import { exportMarkdown } from '../../../common/markdown/exportMarkdown';
import {
  createProtectCodeAndMath,
  type ProtectCodeAndMath,
} from '../../../common/markdown/protectCodeAndMath';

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

/**
 * A heading as the title of a note, which has no format and knows no escapes. Single signs stay, as in "长*宽*高" and "== 和 === 的区别",
 * and so does code with its marks.
 */
export function toTitle(heading = ''): string {
  return heading.replace(
    /(`[^`]+`)|\*\*(?=\S)((?:\\.|[^*\\])+)(?<=\S)\*\*|\\([!-/:-@[-`{-~])|<(u|mark|span)(?:\s[^<>]*)?>(.*?)<\/\4>/g,
    (_found, code?: string, bold?: string, sign?: string, _tag?: string, dressed?: string) =>
      code ?? sign ?? toTitle(bold ?? dressed),
  );
}

/** The text of the first `# heading` that says something. A comment in a block of code is none. */
export async function findFirstHeading(text: string): Promise<string | undefined> {
  if (!/^#[ \t]/m.test(text)) return undefined;
  const blocks = (await getMarkdownTools()).parseBlocks(text);
  const isHeading = (index: number) => {
    const { type, markup, level } = blocks[index] ?? {};
    return type === 'heading_open' && markup === '#' && level === 0;
  };
  return blocks.find(({ content }, index) => content && isHeading(index - 1))?.content;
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
