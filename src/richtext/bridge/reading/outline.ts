/*
 * Cuts a text into its top-level blocks, given as offsets into the whole text. Front matter is
 * split off first, and only the rest is parsed. The parser tells blocks by line numbers, which the
 * list of lines turns back into offsets.
 */
import { findFrontMatter } from '../../../../common/markdown/withoutFrontMatter';
import { parseOutline, type References } from './parser';

/** A top-level block of a text. Its line end, and the blank lines below it, are no part of it. */
export interface OutlineBlock {
  /** The type of its first token, or "front_matter". */
  readonly kind: string;
  readonly from: number;
  readonly to: number;
}

interface Outline {
  readonly blocks: readonly OutlineBlock[];
  readonly references: References;
}

export const LINE_END = /\r\n?|\n/g;

export function readOutline(text: string): Outline {
  const frontMatter = findFrontMatter(text);
  const blocks: OutlineBlock[] = frontMatter
    ? [{ kind: 'front_matter', from: 0, to: frontMatter.length }]
    : [];
  const body = text.slice(frontMatter.length);
  const lines = findLines(body, frontMatter.length);
  const { tokens, references } = parseOutline(body);

  for (const { type, level, map } of tokens) {
    if (level > 0 || !map) continue;
    let last = map[1] - 1;
    // Blank lines at the end of a block's range are left out, except in a fence, where they can be
    // content.
    while (last > map[0] && type !== 'fence' && lines[last]?.isBlank) last--;
    const block = { kind: type, from: lines[map[0]]?.from ?? 0, to: lines[last]?.to ?? text.length };
    const previous = blocks.at(-1);
    // Definitions on lines that follow directly on each other become one block.
    const goesOn = type === 'definition' && previous?.kind === type && previous.to === lines[map[0] - 1]?.to;
    if (goesOn) blocks[blocks.length - 1] = { ...previous, to: block.to };
    else blocks.push(block);
  }
  return { blocks, references };
}

function findLines(text: string, offset: number) {
  let from = 0;
  return [...text.matchAll(/\r\n?|\n|$/g)].map(({ index, 0: lineEnd }) => {
    const line = {
      from: offset + from,
      to: offset + index,
      isBlank: /^[ \t]*$/.test(text.slice(from, index)),
    };
    from = index + lineEnd.length;
    return line;
  });
}
