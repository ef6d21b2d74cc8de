/** In Chinese text, such a font is that of the Latin letters. A remark begins with a sign. */
export const CHINESE_TEXT =
  /^(?!\s*(?:#|\/|\*|--|<!|[│├└]))(?=.*\p{Script=Han})(?:[^!-~]*|.*[。！？；：]\s*)$/su;
/** Words in capitals alone are those of a query. */
const SENTENCE = /^["“'‘(]?\p{Lu}(?!\p{Lu})[^;{}=<>\s]*\s[^;{}=<>]*[.!?…:,]["”'’)]?$/u;
/** Notes leave out the end. Chinese between words of a query or behind a command is a name. */
const NOTE =
  /^(?:[^\p{L}]*\p{Lu}(?!\p{Lu})(?:\S*\s.*[.!?…:,]["”'’)]?$|(?:\S+ ){4})|(?!\p{Ll}).*\p{Script=Han})/u;
/** What text seldom has: signs, calls, columns, remarks, prompts, keys, queries and the times of a log. */
const CODE_SIGN =
  /[{}<>=\\`←│├└]|;\s*$|[a-z_\]][([](?!s\))|\(["']|\s\/\w|\S {3,}\S|^\s*(?:[$%*#]|\/[/*]|--)|[$#](?:\s|$)|^\s*(?:- )?[a-z][\w.-]*:(?:\s|$)|\d:\d\d:\d\d|\s--?[a-z]|^\s*(?:SELECT|FROM|WHERE|INSERT|UPDATE|DELETE|CREATE|ALTER|DROP|USE|EXEC|GROUP BY|ORDER BY)\s/;
/** Among Chinese lines. English ones can go on like that. */
const COMMAND = /^\s*[a-z][ -~]*$/;
const INDENTED = /^\s+[^\s\d*•-]/;
const ADDRESS = /\bhttps?:\S+/g;

interface Reading<T> {
  /** Whether the whole text stands in such a font, as letters and notes do. */
  readonly isTypewritten: boolean;
  readonly isFixed: (paragraph: T) => boolean;
  readonly textOf: (paragraph: T) => string;
}

/**
 * Which of the paragraphs in a font of one width are code. Among others nearly all are, unless they are plain sentences. In a letter
 * or notes, code is what holds no sentence for some lines.
 */
export function findListings<T>(
  paragraphs: readonly T[],
  { isTypewritten, isFixed, textOf }: Reading<T>,
): ReadonlySet<T> {
  const linesOf = (some: readonly T[]) => some.flatMap((one) => textOf(one).split('\n')).filter(isWritten);
  const fixed = paragraphs.filter(isFixed);
  const isProse = isTypewritten
    ? areNotes(linesOf(fixed))
    : fixed.filter((one) => isSentence(textOf(one))).length > fixed.length / 3;
  if (!isProse) return new Set(fixed);
  const groups: T[][] = [[]];
  for (const paragraph of paragraphs) {
    const lines = linesOf([paragraph]);
    if (isFixed(paragraph) && !lines.some(isNote)) groups.at(-1)?.push(paragraph);
    else if (lines.length > 0) groups.push([]);
  }
  return new Set(groups.filter((group) => isListing(linesOf(group))).flat());
}

function isSentence(text: string): boolean {
  return SENTENCE.test(text.trim());
}

export function areNotes(lines: readonly string[]): boolean {
  const isChinese = lines.some((line) => /\p{Script=Han}/u.test(line));
  const isOfCode = (line: string) => hasSign(line) || (isChinese && COMMAND.test(line));
  return lines.filter(isNote).length > Math.max(lines.length / 4, lines.filter(isOfCode).length * 2);
}

/** An address or the name of a speaker is indented, too. */
function isListing(lines: readonly string[]): boolean {
  return lines.filter(hasSign).length > 1 || lines.filter((line) => INDENTED.test(line)).length > 2;
}

function isWritten(line: string): boolean {
  return line.trim() !== '';
}

function isNote(line: string): boolean {
  return !hasSign(line) && NOTE.test(line.trim());
}

function hasSign(line: string): boolean {
  return CODE_SIGN.test(line.replace(ADDRESS, ''));
}
