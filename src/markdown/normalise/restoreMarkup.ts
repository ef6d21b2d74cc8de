import { WIKI_LINK } from '../../../common/markdown/wikiLinks';

/** Any character but these. Markup goes on in the next line, but not beyond its paragraph. */
const allBut = (characters: string) => String.raw`(?:[^${characters}\n]|\n(?![ \t]*\n))`;
const GAP = String.raw`[ \t]*(?:\n[ \t]*)?`;
const IN_PARENTHESES = String.raw`\(${allBut('()')}*\)`;
const TITLE = `(?:"${allBut('"')}*"|'${allBut("'")}*'|${IN_PARENTHESES})`;

const LINK_TARGET = String.raw`\]\((?:<[^<>\n]*>)?(?:${allBut('()')}|${IN_PARENTHESES})*\)`;
const BRACKETED_ADDRESS = String.raw`\]\(<[^<>\n]*>`;
const DEFINITION = String.raw`^ {0,3}\[(?!\^)${allBut(String.raw`[\]`)}+\]:${GAP}(?:<[^<>\n]*>|\S+)(?:(?=\s)${GAP}${TITLE})?[ \t]*$`;
const TAG = `<[a-z/]${allBut('<>')}*>`;
const MARKUP = new RegExp([LINK_TARGET, BRACKETED_ADDRESS, DEFINITION, TAG, WIKI_LINK].join('|'), 'gim');

/** Puts addresses, link titles and tags back as they were, into a text whose characters have all kept their places. */
export function restoreMarkup(changed: string, original: string): string {
  if (changed === original) return changed;
  let restored = '';
  for (const { index, 0: markup } of original.matchAll(MARKUP)) {
    restored += changed.slice(restored.length, index) + markup;
  }
  return restored + changed.slice(restored.length);
}
