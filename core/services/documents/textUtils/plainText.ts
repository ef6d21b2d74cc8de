import { changeAroundAddresses } from '../../htmlToMarkdown/bareAddresses';
import { COLOR_MARKS } from '../../htmlToMarkdown/colorMarks';

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const CONTROL_CHARACTERS = /[\u0000-\u0008\u000b\u000c\u000e-\u001f]/g;
/** Indented so far, a paragraph would be shown as code. */
const CODE_INDENT = /^(?: {4}| {0,3}\t)[ \t]*/;

/** One "_" inside a word is no mark, nor is a single "~", "=" or "+"; "++" behind a word is as in "C++". */
const USUAL_MARKS =
  /[\\<*`$]|&(?=#?\w+;)|~(?=~)|=(?==)|(?<![A-Za-z\d+])\+(?=\+)|\+(?=\+[^\s\p{P}])|(?<=\[)\[|\](?=\()|(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])/u;
const MARKS = new RegExp(`${USUAL_MARKS.source}|${COLOR_MARKS}`, 'gu');
/** A line such as `[1]: http://…` would vanish. */
const DEFINITION = /^(\s*\[[^\]]*\]):/gm;

/** Text as it can stand in a heading or a table cell. */
export function escapeInline(text: string): string {
  return changeAroundAddresses(text, (part) => part.replace(MARKS, '\\$&').replace(DEFINITION, '$1\\:'));
}

/** A line that Markdown takes for no list, heading, quote or rule. */
export function escapeLine(line: string): string {
  return escapeInline(line)
    .replace(/^(\s*\d+)([.)])(?=\s|$)/, '$1\\$2')
    .replace(/^(\s*)(?=>|(?:#+|[+=-])(?:\s|$)|-{2,}\s*$)/, '$1\\');
}

/** Every line becomes a paragraph. */
export function textToMarkdown(text: string): string {
  const lines = text.split(/\r\n?|\n/).map((line) => line.replace(CONTROL_CHARACTERS, '').trimEnd());
  const paragraphs = lines.filter(Boolean).map((line) => escapeLine(line.replace(CODE_INDENT, '   ')));
  return paragraphs.join('\n\n').trim();
}

export function collapseBlankLines(markdown: string | null | undefined): string {
  return (markdown ?? '').replace(/\n{3,}/g, '\n\n').trim();
}
