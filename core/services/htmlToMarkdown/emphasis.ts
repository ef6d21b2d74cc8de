import { HIGHLIGHTED } from '../../../common/markdown/officeMarkup';
import type { HtmlElement, Rule } from './dom';

interface Mark {
  readonly tags: readonly string[];
  /** Says the same of words without such a tag. */
  readonly style?: RegExp;
  /** They stand around the text until the lines are known. No text may contain them, says Unicode. */
  readonly start: string;
  readonly end: string;
  readonly mark: string;
}

const BOLD = /(?<![\w-])font-weight:\s*(?:bold|[6-9]00)/i;
const SLANTED = /(?<![\w-])font-style:\s*italic/i;
const STRUCK = /(?<![\w-])text-decoration(?:-line)?:[^;]*line-through/i;

const MARKS: readonly Mark[] = [
  { tags: ['strong', 'b'], style: BOLD, start: '\ufdd2', end: '\ufdd3', mark: '**' },
  { tags: ['em', 'i'], style: SLANTED, start: '\ufdd4', end: '\ufdd5', mark: '*' },
  { tags: ['del', 's', 'strike'], style: STRUCK, start: '\ufdd6', end: '\ufdd7', mark: '~~' },
  { tags: ['mark'], style: HIGHLIGHTED, start: '\ufdd8', end: '\ufdd9', mark: '==' },
  { tags: ['u'], start: '\ufdda', end: '\ufddb', mark: '++' },
];
const MARKED_TAGS = ['span', 'font', ...MARKS.flatMap(({ tags }) => tags)];

/** Code keeps its signs. */
const CODE_OR_LINE = /^(?:[\t >-]|\d+[.)])*(`{3,})[^`\n]*\n[\s\S]*?^[\t >]*\1$|.+/gm;
/** What stands before the words of a line, the words, and the blanks that break it. */
const WORDS = /^((?:[\s>]|#+ |- |\d+[.)] |\[[ x]\] )*)(.*?)(\s*)$/;
/** A rule, the row of a table, or nothing but pictures. */
const WITHOUT_WORDS = /^(?:---|\|.*|(?:!\[[^\]]*\]\([^()]*\)\s*)*)$/;

export const EMPHASIS_RULES: readonly Rule[] = [{ tags: MARKED_TAGS, write: writeMarked }];

export function writeMarked(content: string, element: HtmlElement): string {
  if (!content.trim()) return content;
  const marks = MARKS.filter((mark) => hasMark(element, mark) && !isWithin(element, mark));
  return marks.reduce((text, { start, end }) => start + text + end, content);
}

function hasMark(element: HtmlElement, { tags, style }: Mark): boolean {
  const name = element.nodeName.toLowerCase();
  if (tags.includes(name)) return true;
  return MARKED_TAGS.includes(name) && style?.test(element.getAttribute('style') ?? '') === true;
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
    WITHOUT_WORDS.test(words) ? line : lead + mark + words + mark + rest,
  );
}

function isWithin(element: HtmlElement, mark: Mark): boolean {
  for (let above = element.parentNode; above; above = above.parentNode) {
    if (hasMark(above, mark)) return true;
  }
  return false;
}
