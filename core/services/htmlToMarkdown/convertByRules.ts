import type TurndownService from 'turndown';
import { changeAroundAddresses } from '../../../common/markdown/bareAddresses';
import { COLOR_MARKS } from '../../../common/markdown/colorMarks';
import { isElement, type Rule } from './dom';
import { EMPHASIS_RULES, writeEmphasis } from './emphasis';

/** Stands for an escaped "]" until the lines are known. No text may contain it, says Unicode. */
const CLOSING_BRACKET = '\ufdd0';

/** Stands before the text of a link until the lines are known: behind a "!" it would be a picture. */
export const LINK_START = '\ufdd1';

/** Code keeps its empty lines, however many. Elsewhere a break on a line of its own is one, too. */
const CODE_OR_GAP = /^(?:[\t >-]|\d+\.)*(`{3,})[^`\n]*\n[\s\S]*?^[\t >]*\1$|\n(?: *\n){2,}/gm;

const COLOR = new RegExp(COLOR_MARKS, 'g');

/** Alone in its paragraph, it would be an empty heading or list. */
const LONE_MARK = /^(\d*)(?=(?:(?<=\d)\.|(?<!\d)(?:#+|\+))$)/;

/** The library is handed in, so that a caller can load it when it is needed. */
export function convertByRules(
  Library: typeof TurndownService,
  rules: readonly Rule[],
  html: string,
): string {
  const converter = new Library({ headingStyle: 'atx', emDelimiter: '*', hr: '---' });
  const escapeCommonMarks = converter.escape.bind(converter);
  const escapeMarks = (text: string) =>
    escapeOtherMarks(escapeCommonMarks(text)).replaceAll('\\]', CLOSING_BRACKET);
  converter.escape = (text) => changeAroundAddresses(text, escapeMarks);
  for (const { tags, write } of [...EMPHASIS_RULES, ...rules]) {
    converter.addRule(tags.join(), {
      filter: (element) => isElement(element) && tags.includes(element.nodeName.toLowerCase()),
      replacement: (content, element) => (isElement(element) ? write(content, element) : content),
    });
  }
  return writeEmphasis(writeBrackets(converter.turndown(html)))
    .replace(CODE_OR_GAP, (found, fence) => (fence ? found : '\n\n'))
    .trim();
}

/** The library lets through what a note reads as a tag, an entity, a formula, struck, marked or coloured text. */
function escapeOtherMarks(text: string): string {
  return text
    .replace(
      /[<$]|&(?=#?\w+;)|(?<!\\)(?:~(?=~)|=(?==))|(?<![A-Za-z\d+\\])\+(?=\+)|\+(?=\+[^\s\p{P}])/gu,
      '\\$&',
    )
    .replace(COLOR, '\\$&')
    .replace(LONE_MARK, '$1\\');
}

/** A line that begins with `\[` is a formula up to the next one that ends in `\]`, so none may end so. */
function writeBrackets(markdown: string): string {
  return markdown
    .replaceAll(`!${LINK_START}`, '\\!')
    .replaceAll(LINK_START, '')
    .replace(new RegExp(`${CLOSING_BRACKET}(?=[ \\t]*$)`, 'gm'), ']')
    .replaceAll(CLOSING_BRACKET, '\\]');
}
