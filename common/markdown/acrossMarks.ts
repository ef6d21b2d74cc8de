/**
 * What stands between letters and isn't seen. Each begins in a way of its own, or the search would try them all in turn, and
 * none reads on past another beginning of its kind for long.
 */
const MARKS = [
  String.raw`[*_\x60[}]|~~|==|\+\+`,
  String.raw`\]\((?:[^()\n]|\([^()\n]*\))*\)`, // the address of a link
  String.raw`\[\[[^[\]|\n]*\||(?:#[^[\]|\n]{0,200})?\]\]`, // a link that shows other words than the title
  String.raw`\{\/?(?:color:)?[\w#]*\}|@[\w#-]+\{`, // a colour
  String.raw`<\/?(?!br)[a-zA-Z][^<>\n]*>`,
].join('|');

const ENTITIES: Readonly<Record<string, string>> = { '<': '|&lt;', '>': '|&gt;', '&': '|&amp;' };

const SIGN = /[!-/:-@[-`{-~]/;

/** So many tell one text from all others, and a pattern of thousands takes seconds. */
const MOST_LETTERS = 200;

/** Finds a text in Markdown as it is seen, in any letter case. */
export function seenText(text: string, flags = ''): RegExp {
  const toPattern = (letter: string) =>
    letter.replace(SIGN, (sign) => `\\x${sign.charCodeAt(0).toString(16)}`).replace(' ', '[ \u00a0\u3000]');
  return new RegExp(acrossMarks(text, toPattern), `i${flags}`);
}

/**
 * The pattern of a text in Markdown, where letters may be bold, a link or escaped. Its marks are all ASCII, so it also holds
 * for the bytes of a text, if `toPattern` gives those of a letter.
 */
export function acrossMarks(text: string, toPattern: (letter: string) => string): string {
  return [...text]
    .slice(0, MOST_LETTERS)
    .map((letter) => {
      const pattern = toPattern(letter);
      return SIGN.test(letter) ? String.raw`(?:\\?${pattern}${ENTITIES[letter] ?? ''})` : pattern;
    })
    .join(`(?:${MARKS})*?`);
}
