/** Alone in its line it stands for an empty paragraph, which Markdown has no way to write. */
export const ZERO_WIDTH_SPACE = '\u200b';
/** Stands for a blank that Markdown would swallow. */
export const NO_BREAK_SPACE = '\u00a0';

/** Where the blanks and tabs at the end of a text begin. */
export function findTrailingBlanks(text: string): number {
  let end = text.length;
  while (isBlank(text[end - 1])) end--;
  return end;
}

function isBlank(character: string | undefined): boolean {
  return character === ' ' || character === '\t';
}

/** In columns, as lists count them. */
export function measureIndent(line: string): number {
  let width = 0;
  for (let at = 0; isBlank(line[at]); at++) width += line[at] === '\t' ? 4 - (width % 4) : 1;
  return width;
}
