/*
 * Parts a note's front matter from its text and reads the block line by line into texts and lists.
 * parseFrontMatter strips a leading byte order mark and answers null where there is no block;
 * readBlock asks readItems for lists written below their key.
 */
import { unquote } from '../../../../utils/unquote';
import { splitFrontMatter } from '../../frontMatterBlock';

export type FrontMatterValue = string | readonly string[];
export type FrontMatter = Readonly<Record<string, FrontMatterValue>>;

interface SplitNote {
  readonly frontMatter: FrontMatter | null;
  /** What follows the block. */
  readonly content: string;
}

const LIST_KEY = /^(?:tags?|aliases)$/i;
const LIST_ITEM = /^\s*-\s+/;

/** This is not YAML: every value is a text or a list of texts, and nothing in a block can make it fail. */
export function parseFrontMatter(text: string): SplitNote {
  const content = text.replace(/^\ufeff/, '');
  const split = splitFrontMatter(content);
  if (!split) return { frontMatter: null, content };
  return { frontMatter: readBlock(split.block.split('\n')), content: split.rest };
}

function readBlock(lines: readonly string[]): FrontMatter {
  const entries = lines.flatMap((line, index): [string, FrontMatterValue][] => {
    const colon = line.indexOf(':');
    if (colon < 1) return [];
    const key = line.slice(0, colon).trim();
    const value = line.slice(colon + 1).trim();
    if (value.startsWith('[') && value.endsWith(']')) {
      return [[key, value.slice(1, -1).split(',').map(unquote)]];
    }
    // Items below the key win over a value beside it: "tags:" followed by "- a" and "- b" gives a
    // and b.
    const items = LIST_KEY.test(key) ? readItems(lines, index + 1) : [];
    return [[key, items.length > 0 ? items : unquote(value)]];
  });
  // Of a key that comes twice, the last one stays.
  return Object.fromEntries(entries);
}

function readItems(lines: readonly string[], start: number): string[] {
  let end = start;
  while (LIST_ITEM.test(lines[end] ?? '')) end++;
  return lines.slice(start, end).map((line) => unquote(line.replace(LIST_ITEM, '')));
}
