import type { Token } from 'markdown-it';

/**
 * Whether an escaped character must remember that it was. Most need not: writing escapes them wherever they would be
 * markup. Hashtags, wiki links and callouts are plain text in the editor, though, and invisible characters are dropped.
 */
export function isMeantLiterally(tokens: readonly Token[], index: number): boolean {
  const character = tokens[index]?.content ?? '';
  const before = tokens[index - 1]?.content.at(-1);
  const after = tokens[index + 1]?.content.charAt(0) ?? '';
  switch (character) {
    case '#':
      return /[a-z_\u4e00-\u9fa5]/i.test(after);
    case '[':
      return before === '[' || after === '[' || after === '!';
    case ']':
      return before === ']' || after === ']';
    case '!':
      return before === '[' || after === '[';
    default:
      return /^[\t\n\r \u00a0\u200b]$/.test(character);
  }
}
