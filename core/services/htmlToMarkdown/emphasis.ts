import type { HtmlElement, Rule } from './dom';

interface Mark {
  readonly tags: readonly string[];
  /** They stand around the text until the lines are known. No text may contain them, says Unicode. */
  readonly start: string;
  readonly end: string;
  readonly mark: string;
}

const MARKS: readonly Mark[] = [
  { tags: ['strong', 'b'], start: '\ufdd2', end: '\ufdd3', mark: '**' },
  { tags: ['em', 'i'], start: '\ufdd4', end: '\ufdd5', mark: '*' },
  { tags: ['del', 's', 'strike'], start: '\ufdd6', end: '\ufdd7', mark: '~~' },
  { tags: ['mark'], start: '\ufdd8', end: '\ufdd9', mark: '==' },
  { tags: ['u'], start: '\ufdda', end: '\ufddb', mark: '++' },
];

/** Code and formulas keep their signs. */
const CODE_OR_LINE = /^(?:[\t >-]|\d+[.)])*(`{3,}|\$\$)[^`\n]*\n[\s\S]*?^[\t >]*\1$|.+/gm;
/** What stands before the words of a line, the words, and the blanks that break it. */
const WORDS = /^((?:[\s>]|#+ |- |\d+[.)] |\[[ x]\] )*)(.*?)(\s*)$/;
/** A rule, the row of a table, or nothing but pictures. */
const WITHOUT_WORDS = /^(?:---|\|.*|(?:!\[[^\]]*\]\([^()]*\)\s*)*)$/;
/** Sites slant the signs between two facts. Beside a digit, the asterisks would be shown. */
const SLANTED_SIGNS = /^\*(?!\*)[^\p{L}\p{N}]*$/u;

export const EMPHASIS_RULES: readonly Rule[] = [
  { tags: MARKS.flatMap(({ tags }) => tags), write: writeMarked },
];

function writeMarked(content: string, element: HtmlElement): string {
  if (!content.trim()) return content;
  const marks = MARKS.filter((mark) => hasMark(element, mark) && !isWithin(element, mark));
  return marks.reduce((text, { start, end }) => start + text + end, content);
}

function hasMark({ nodeName }: HtmlElement, { tags }: Mark): boolean {
  return tags.includes(nodeName.toLowerCase());
}

/** Two marked texts in a row are one, and a mark holds only within its line: otherwise a note would show the signs. */
export function writeEmphasis(markdown: string): string {
  return MARKS.reduce(
    (text, { start, end, mark }) =>
      text.replace(new RegExp(`${start}([^${end}]*)${end}`, 'g'), (_, marked: string) =>
        marked.replace(CODE_OR_LINE, (line, fence?: string) => (fence ? line : markWords(line, mark))),
      ),
    joinNeighbours(markdown),
  );
}

/** Where the end of one mark parts the neighbours of another, they meet once it is gone. */
function joinNeighbours(markdown: string): string {
  const joined = MARKS.reduce((text, { start, end }) => text.replaceAll(end + start, ''), markdown);
  return joined === markdown ? joined : joinNeighbours(joined);
}

function markWords(line: string, mark: string): string {
  return line.replace(WORDS, (_, lead: string, words: string, rest: string) =>
    WITHOUT_WORDS.test(words) || SLANTED_SIGNS.test(mark + words) ? line : lead + mark + words + mark + rest,
  );
}

function isWithin(element: HtmlElement, mark: Mark): boolean {
  for (let above = element.parentNode; above; above = above.parentNode) {
    if (hasMark(above, mark)) return true;
  }
  return false;
}
