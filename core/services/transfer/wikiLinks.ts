const TABLE_ROW = /^([ \t>]*\|.*)$/m;
/** A note can be called "re:invent", so without slashes only those count that everybody knows. */
const ADDRESS = /^(?:(?:mailto|tel|sms|magnet|onenote):|[a-z][a-z\d+.-]*:\/\/)/i;
const STORED_FILE = /^\/*(?:images|audio|attachments)\//i;
/** The text of a link or picture. It can hold brackets with a backslash, as in "[1]" and "[图] 流程". */
export const LABEL = String.raw`(?:[^[\]\\]|\\[^])*`;
/** What follows the target of a link or picture behind a blank. It can hold a ")". */
export const LINK_TITLE = String.raw`(?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*')`;

/** Changes a text that gets wiki links. `bar` stands before their names: a bare one would end the cell of a table. */
export function changeLinks(text: string, change: (piece: string, bar: string) => string): string {
  return text
    .split(TABLE_ROW)
    .map((piece, index) => change(piece, index % 2 === 1 ? '\\|' : '|'))
    .join('');
}

/** Whether a target leads to a page, a person, or something of this program or another. With blanks it is a title. */
export function isAddress(target: string): boolean {
  return ADDRESS.test(target) && !/\s/.test(target);
}

/** Whether a target is a file that the program keeps. */
export function isStoredFile(target: string): boolean {
  return STORED_FILE.test(target);
}

/** `title` comes with the blank before it. A link in it would hide this one from whoever looks for the files of a note. */
export function toMarkdownLink(label: string, destination: string, title = ''): string {
  const target = /\s/.test(destination) ? `<${destination}>` : destination;
  return `[${label}](${target}${title.replaceAll('](', ']\\(')})`;
}
