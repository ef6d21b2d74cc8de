import { changeAroundAddresses } from './bareAddresses';
import { COLOR_MARKS } from './colorMarks';

/** One "_" inside a word is no mark, nor is a single "~", "=" or "+"; "++" behind a word is as in "C++". */
const USUAL_MARKS =
  /[\\<*`$]|&(?=#?\w+;)|~(?=~)|=(?==)|(?<![A-Za-z\d+])\+(?=\+)|\+(?=\+[^\s\p{P}])|(?<=\[)\[|\](?=\()|(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])/u;
export const MARKS = new RegExp(`${USUAL_MARKS.source}|${COLOR_MARKS}`, 'gu');
/** A line such as `[1]: http://…` would vanish. */
const DEFINITION = /^(\s*\[[^\]]*\]):/gm;

/** At the end of a heading they would go. */
const CLOSING_SIGNS = /(?<=\s)#+\s*$/;

/** Text as it can stand in a heading or a table cell. */
export function escapeInline(text: string): string {
  const escapeMarks = (part: string) => part.replace(MARKS, '\\$&').replace(DEFINITION, '$1\\:');
  return changeAroundAddresses(text, escapeMarks).replace(CLOSING_SIGNS, '\\$&');
}

/** A line that Markdown takes for no list, heading, quote or rule. */
export function escapeLine(line: string): string {
  return escapeInline(line)
    .replace(/^(\s*\d+)([.)])(?=\s|$)/, '$1\\$2')
    .replace(/^(\s*)(?=>|(?:#+|[+=-])(?:\s|$)|-{2,}\s*$)/, '$1\\');
}

/** Containers, and the lines that make a heading or a table of the one above. */
const BELOW_OTHERS = /^(\s*)(?=:::|(?=.*-)[-|:\s]+$)/;

/** A text file as the content of a note that reads the same: with its signs, line breaks and indents. */
export function plainTextToMarkdown(text: string): string {
  const lines = text.split(/\r\n?|\n/).map((line) => {
    const [indent = ''] = /^[ \t]*(?=\S)/.exec(line) ?? [];
    const words = line.slice(indent.length);
    const escaped = escapeLine(words);
    return indentation(indent) + (escaped === words ? words.replace(BELOW_OTHERS, '$1\\') : escaped);
  });
  return lines.join('\n');
}

/** Blanks at the start of a line would be lost, or make code of it. */
function indentation(blanks: string): string {
  return blanks.replaceAll('\t', '    ').replaceAll(' ', '&nbsp;');
}
