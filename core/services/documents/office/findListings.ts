/** It begins with a capital, and either has an end or several words. Words in capitals alone are those of a query. */
const SENTENCE = /^[^\p{L}]*\p{Lu}(?!\p{Lu})(?:\S*\s.*[.!?…:,]["”'’)]?$|(?:\S+ ){4})|\p{Script=Han}/u;
/** What text seldom has: signs, calls, columns, remarks, prompts, keys and the times of a log. */
const CODE_SIGN =
  /[{}<>=\\`←│├└]|;\s*$|[a-z_\]][([](?!s\))|\S {3,}\S|^\s*(?:[$%*#]|\/[/*]|--)|[$#](?:\s|$)|^\s*(?:- )?[a-z][\w.-]*:(?:\s|$)|\d:\d\d:\d\d/;
const ADDRESS = /\bhttps?:\S+/g;

/**
 * Which of the paragraphs in a font of one width are code. Letters and notes stand in such a font as a whole: among them, code is
 * what holds no sentence for some lines.
 */
export function findListings<T>(
  paragraphs: readonly T[],
  isFixed: (paragraph: T) => boolean,
  textOf: (paragraph: T) => string,
): ReadonlySet<T> {
  const fixed = paragraphs.filter(isFixed);
  if (!areSentences(fixed.map(textOf))) return new Set(fixed);
  const groups: T[][] = [[]];
  for (const paragraph of paragraphs) {
    const text = textOf(paragraph);
    if (isFixed(paragraph) && !isSentence(text)) groups.at(-1)?.push(paragraph);
    else if (text.trim()) groups.push([]);
  }
  return new Set(groups.filter((group) => group.map(textOf).filter(hasSign).length > 1).flat());
}

/** Code holds few sentences, and many signs. */
export function areSentences(lines: readonly string[]): boolean {
  const sentences = lines.filter(isSentence).length;
  return sentences > Math.max(lines.length / 4, lines.filter(hasSign).length * 2);
}

function isSentence(line: string): boolean {
  return !hasSign(line) && SENTENCE.test(line.trim());
}

function hasSign(line: string): boolean {
  return CODE_SIGN.test(line.replace(ADDRESS, ''));
}
